#pragma once
// The app core's side of a match: it hands the SDK's events on to the screens, and changes the scene.
//
//   room joined (online) or warm-up --> scene read, held back --> activated --> screens added --> playing --> exited
//
// Each wait ends quietly when its match has been cancelled or has gone.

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

  void OnMatchJoinedRoom();
  void OnMatchWarmUp();
  void OnMatchRequestCancelled();
  Task<> OnCancelMatchDuringWarmUp();
  Task<> OnMatchExited();

  void StartLoadingMatchScene();
  Task<> LoadMatchScene(Match match, std::string scene);
  Task<> MatchSceneLoaded(Match match);
  Task<> SetUpMatchScene(Match match);
  void ShowLoading(bool show, bool forced = false);

  UnityCore& m_app;
  std::optional<Task<>> m_sceneAssets;
  bool m_hasLeftMenu = false, m_leaving = false;
};

}  // namespace Kalvon::ZarnVorda
