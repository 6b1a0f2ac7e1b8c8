#pragma once
// The app core's side of a match: it hands the SDK's events on to the screens, and changes the scene.
//
//   room joined (online) or warm-up --> scene read, held back --> activated --> screens added --> playing --> exited
//
// Each wait ends quietly when its match has been cancelled or has gone.
//
// It alone knows how far the start of an online match has come, and tells the two screens of it what to show:
//
//   Stage      Begins with                 ZarnWaitingOpponentUI                  ZarnStartingMatchUI
//   Searching  a request, also of both     helmets, pages, the time, "Cancel";    -
//              players for a rematch       for a rematch the pages only
//   Found      an opponent, or the         the pages, "Cancel"                    "Opponent found!"
//              rematch's own request
//   Joined     the room                    "Waiting for the opponent"             "Kickoff is near"; the banners, once
//                                                                                 the players' data have come
//   WarmUp     the warm-up                 the same without "Cancel"              the same
//   Versus     play, and again its scene   fades away                             the banners meet around VS
//   Gone       six seconds later, or       -                                      -
//              whatever ends the match
//
// Whoever returns to a running match, trains or watches has made no such request: for him the start stays Gone.

#include "client/engine.h"

namespace Kalvon::SDK {
class Core;
class MatchController;
}  // namespace Kalvon::SDK

namespace Kalvon::ZarnVorda {

class UnityCore;

class MatchSceneFlow : public base::Lifetime {
 public:
  explicit MatchSceneFlow(UnityCore& app);
  ~MatchSceneFlow();

  void Follow(SDK::Core& core);
  bool IsLeavingMatch() const { return m_leaving; }  // from the exit until the menu is asked for

 private:
  class Match;
  enum class Start { Gone, Searching, Found, Joined, WarmUp, Versus };
  enum class Scene { Menu, Loading, Match };

  void ShowStart(Start stage);
  void AdvanceStart(Start stage);  // unless it is Gone
  void CancelStart();

  void OnMatchRequested();
  void OnMatchJoinedRoom();
  void OnMatchWarmUp();
  void OnMatchRequestCancelled();
  Task<> LeaveUnseenMatch();
  void OnLeaveMatchOnError();
  Task<> OnMatchExited();
  Task<> TellAtMenu(std::function<void()> tell);

  void StartLoadingMatchScene();
  Task<> LoadMatchScene(Match match, std::string scene);
  Task<> MatchSceneLoaded(Match match);
  Task<> SetUpMatchScene(Match match);
  void ShowLoading(bool show, bool forced = false);

  UnityCore& m_app;
  Start m_start = Start::Gone;
  Scene m_scene = Scene::Menu;
  std::optional<Task<>> m_sceneAssets;
  bool m_leaving = false;
};

}  // namespace Kalvon::ZarnVorda
