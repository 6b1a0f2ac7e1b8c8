/*
 * Answers whether the first-run tutorial is running or over by asking the tutorial starter, after
 * checking that the objects behind the answer exist. A routine lets callers wait for those objects
 * first. A small component in the same place hides its object in the tutorial matches.
 */
#include "client/tutorial/tutorial_utils.h"

#include "client/engine.h"
#include "game/tutorial/handler_lookup.h"
#include "game/tutorial/tutorial_starter.h"
#include "sdk/core/core.h"
#include "sdk/core/core_config.h"
#include "sdk/match/match_controller.h"

namespace Kalvon::ZarnVorda {

bool TutorialUtils::OnFtue() { return ZarnTutorialStarter::OnFtue(); }

bool TutorialUtils::IsFtueComplete() {
  // Without a manager nothing is known yet, so the answer is "not complete" and callers keep
  // holding back.
  if (!CurrentTutorialManager()) return false;
  const SDK::Core& core = *SDK::Core::Instance();
  // This comes before the look at the game data, so switched-off tutorials count as complete even
  // while that data is absent.
  if (core.Config().skipTutorials) return true;
  // Missing data is only logged; the starter is still asked.
  if (!core.GameData()) Logger::LogError("Core.Instance.GameData.General.SourceData is null");
  return ZarnTutorialStarter::IsFTUEComplete();
}

bool TutorialUtils::IsFTUETutorialID(std::string_view tutorialId) {
  // The whole id must match, and its case counts.
  return std::ranges::count(ZarnTutorialStarter::SupportedTutorialIDs(), tutorialId) > 0;
}

// Looks once a frame and has no time limit; if both are already there it ends without waiting. The
// manager is tested first, so the core is not touched until there is one.
Routine TutorialUtils::WaitFTUEDependencies() {
  while (!CurrentTutorialManager() || !SDK::Core::Instance()->GameData()) co_await engine::NextFrame{};
}

// Hides its object in the tutorial's two matches.
class TimeController : public Component {
  FIELDS(TimeController, Component);

  void OnWake() override {
    const SDK::MatchController* match = SDK::Core::Instance() ? SDK::Core::Instance()->MatchController() : nullptr;
    // With no core, match or setup the object stays as it is. The test runs once, on wake, so a
    // setup that arrives later is not noticed.
    if (!match || !match->Setup()) return;
    if (match->Setup()->id == "tutorialOffense" || match->Setup()->id == "tutorialDefense") SetActive(false);
  }
};

}  // namespace Kalvon::ZarnVorda
