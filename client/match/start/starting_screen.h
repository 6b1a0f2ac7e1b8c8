#pragma once
// From the found opponent to the end of the opening flight of an online match. MatchSceneFlow tells it how far that is:
//
//   found: the title slams in -> the players' data: two banners -> playing: they meet around VS -> gone

#include "client/app/core/singleton.h"
#include "client/ui/popups/navigation_lock.h"

namespace Kalvon::SDK {
class MatchTeam;
}

namespace Kalvon::ZarnVorda {

class ZarnPlayerMatchInfoUI;

class ZarnStartingMatchUI : public MonoSingleton<ZarnStartingMatchUI> {
  DECLARE_FIELDS();

 public:
  void OnMatchFound();
  void OnMatchJoinedRoom();
  void OnMatchPlayerCustomData();
  void OnMatchPlaying();
  void Hide() { Show(false); }

  float CinematicTime() const { return m_cinematicTime; }  // how long it stays once the match is on the screen

 private:
  void Show(bool show);
  void ShowTitleText(std::string_view text, Vec3 endScale, float fadeEndValue, float duration);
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
  NavigationLock m_navigationLock;
};

}  // namespace Kalvon::ZarnVorda
