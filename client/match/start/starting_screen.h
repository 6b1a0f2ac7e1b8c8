#pragma once
// From the found opponent to the end of the opening flight of an online match:
//
//   found: the title slams in -> the players' data: two banners -> playing: they meet around VS -> gone

#include "client/app/core/singleton.h"
#include "client/ui/popups/navigation_lock.h"

namespace Kalvon::SDK {
class MatchTeam;
}

namespace Kalvon::ZarnVorda {

class ZarnPlayerMatchInfoUI;
class ZarnWaitingOpponentUI;

class ZarnStartingMatchUI : public MonoSingleton<ZarnStartingMatchUI> {
  DECLARE_FIELDS();

 public:
  void Show(bool show);
  void OnMatchControllerAvailable(bool available);
  void OnMatchFound();
  void ShowTitleText(std::string_view text, Vec3 endScale, float fadeEndValue, float duration);
  void FadeBackground(float endValue, float duration);

  ZarnPlayerMatchInfoUI& CurrentUserData() const { return *m_userData; }
  ZarnPlayerMatchInfoUI& OpponentData() const { return *m_opponentData; }
  bool PlayersSynchronized() const { return m_playersSynchronized; }
  void SetPlayersSynchronized(bool synchronized) { m_playersSynchronized = synchronized; }

 private:
  void OnSingletonAwake() override;
  void OnStart() override;
  void OnFrame() override;
  Routine FollowCore();

  void RegisterMatch(bool available);
  void OnMatchPlayerCustomData();
  void OnMatchPlaying();
  void OnMatchRejoin();
  void OnCancelMatchDuringWarmUp();
  void StartMatch();
  Routine WaitForCinematic();

  ZarnWaitingOpponentUI* WaitingScreen();  // null when there is none
  void SetActiveWaitingOpponent(bool enable);
  void DismissCarousel();
  void SetMatchPlayerCustomData(ZarnPlayerMatchInfoUI& banner, const SDK::MatchTeam& team);
  void ShowVs(Vec3 endScale, float fadeEndValue, float duration);
  void ResetTitles();
  void MoveBannersToCenter();
  void OnMoveBannersToCenter(ZarnPlayerMatchInfoUI& banner, bool showTextReceiving, std::string_view key);
  static bool IsUserTeamReceiving();

  Ref<Object> m_visualRoot, m_bannersRoot;
  float m_cinematicTime = 6;
  Ref<Image> m_background;
  Ref<CanvasGroup> m_vsContainer;
  Ref<Text> m_titleText;  // with a group
  float m_initialScale = 4, m_durationAnimation = 0.25f;
  bool m_showTextReceivingPlayerLocal = true;
  Ref<ZarnPlayerMatchInfoUI> m_userData, m_opponentData;
  std::string m_receivingKey = "MainMenu/matchmaking_receiving", m_kickingKey = "MainMenu/matchmaking_kicking";
  std::string m_noLeagueKey = "Common/no_league";

  bool m_registerOnMatchAttributes = false, m_registerOnMatchRejoin = true;
  bool m_isRejoin = false;  // the next notice that the match plays is passed over
  bool m_playersSynchronized = false;
  Ref<ZarnWaitingOpponentUI> m_waitingOpponentUI;
  std::vector<std::function<void()>> m_onUpdate;  // for the next frame
  base::Subscription m_matchFound, m_playerCustomData, m_reconnect;
  engine::RoutineHandle m_cinematic;
  NavigationLock m_navigationLock;
};

}  // namespace Kalvon::ZarnVorda
