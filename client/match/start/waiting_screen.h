#pragma once
// The game's waiting screen, for online matches only. MatchSceneFlow tells it how far the start has come.

#include "client/match/start/waiting_screen_base.h"
#include "client/ui/popups/navigation_lock.h"

namespace Kalvon::ZarnVorda {

class MatchmakingCarouselController;
class MatchmakingInfoWindowUI;

class ZarnWaitingOpponentUI : public WaitingOpponentUI {
  DECLARE_FIELDS();

 public:
  // The stages of a start. A rematch has no search, and nobody can give it up.
  void OnMatchRequested();
  void ShowOpponentFound();
  void OnMatchJoinedRoom();
  void OnMatchWarmUp();
  void OnMatchPlaying();
  void Hide() { Show(false); }

  void Show(bool show) override;
  void Cancel() override;
  void OnCancel() override;
  void SetCancellingState() override;
  bool UserCancelled() const { return m_userCancelled; }  // since it was shown

 private:
  void OnStart() override {}
  void OnFrame() override;
  void ShowRemainingTime(float timeInSeconds) override;
  bool IsRematch() const override;
  void ShowCancelButton(bool) override {}

  void EndSearch();
  void SetCancelButtonContent(std::string_view key, bool interactable);

  Ref<Image> m_background;
  Ref<Text> m_titleText, m_progressInfoText;
  Ref<CanvasGroup> m_containerProgressInfo;
  std::string m_cancelText = "Common/cancel", m_cancellingText = "Common/cancelling";
  Ref<Text> m_cancelButtonText;
  Ref<MatchmakingCarouselController> m_matchmakingCarouselController;
  Ref<MatchmakingInfoWindowUI> m_matchmakingInfoWindowUI;
  float m_durationAnimation = 0.25f, m_initialDelay = 0.5f;

  bool m_userCancelled = false;
  float m_timer = 0;  // seconds until the work of a frame is taken up again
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
