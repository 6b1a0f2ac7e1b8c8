#pragma once
// The game's waiting screen, for online matches only. Once an opponent is found it shares the stage with the starting
// screen, which owns the big title and the banners, and which takes it away in the end.

#include "client/match/start/waiting_screen_base.h"
#include "client/ui/popups/navigation_lock.h"

namespace Kalvon::ZarnVorda {

class MatchmakingCarouselController;
class MatchmakingInfoWindowUI;

class ZarnWaitingOpponentUI : public WaitingOpponentUI {
  DECLARE_FIELDS();

 public:
  void Show(bool show) override;  // hiding leaves the visual root as it is
  void Cancel() override;
  void OnCancel() override;
  void OnCancelMatchDuringWarmUp() override;
  void SetCancellingState() override;

  // For the starting screen.
  void ShowOpponentFound();
  void OnMatchPlaying();
  void SetActiveWaiting(bool enable);
  void SetActiveVisualRoot(bool enable) { m_visualRoot->SetActive(enable); }
  void FadeCarousel(float endValue, float duration, std::function<void()> onComplete);
  void DestroyCarousel();

 private:
  static constexpr std::string_view kOpponentDisconnectedMsgKey = "opponentDisconnected_msg";

  void OnFrame() override;
  void ShowRemainingTime(float timeInSeconds) override;
  bool IsRematch() const override;
  void ShowCancelButton(bool) override {}

  void ClaimNotifications();
  void OnMatchRequested();
  void OnMatchmaking();
  void OnMatchJoinedRoom();
  void OnMatchWarmUp();

  void BeginShowing();
  void SetActiveState(bool active);
  void EndSearch();
  void SetCancelButtonContent(std::string_view key, bool interactable);
  Routine ShowDisconnectError();

  Ref<Image> m_background;
  Ref<Text> m_titleText, m_progressInfoText;
  Ref<CanvasGroup> m_containerProgressInfo;
  std::string m_cancelText = "Common/cancel", m_cancellingText = "Common/cancelling";
  Ref<Text> m_cancelButtonText;
  Ref<MatchmakingCarouselController> m_matchmakingCarouselController;
  Ref<MatchmakingInfoWindowUI> m_matchmakingInfoWindowUI;
  float m_initialScale = 4, m_durationAnimation = 0.25f, m_initialDelay = 0.5f;

  bool m_registerCallbacks = false, m_showCountDown = false, m_userCancelled = false;
  float m_timer = 1;  // seconds until the work of a frame is taken up again
  NavigationLock m_navigationLock;
};

// A text that goes through the game's tips in a random order.
class TipsChanger : public Component {
  DECLARE_FIELDS();

  void OnWake() override;
  void OnFrame() override;
  void ShowTip(std::size_t index);

  std::string m_gameTipsCategory = "GameTips";
  Ref<Text> m_tipText;
  std::vector<std::string> m_tipsKeys;
  std::size_t m_currentTip = 0;
  float m_changeTipDuration = 0, m_changeTipTime = 0;
};

}  // namespace Kalvon::ZarnVorda
