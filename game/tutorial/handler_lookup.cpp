/*
 * Reaches the tutorial's manager and handlers through the core, and copes with the lack of each:
 * questions are answered with null or false, and a reported event goes nowhere.
 */
#include "game/tutorial/handler_lookup.h"

#include "sdk/core/core.h"

namespace Kalvon::ZarnVorda {

SDK::TutorialManager* CurrentTutorialManager() {
  // Asked for at each call, so no pointer to a core is kept here.
  const SDK::Core* core = SDK::Core::Instance();
  return core ? core->TutorialManager() : nullptr;
}

bool IsTutorialRunning() {
  const SDK::TutorialManager* manager = CurrentTutorialManager();
  return manager && manager->IsTutorialRunning();
}

void ReportTutorialEvent(const std::string& eventName) {
  if (auto* waiting = FindTutorialHandler<IWaitEvent>()) waiting->EventCompleted(eventName);
}

bool IsTutorialPopupOpen() {
  const auto* popups = FindTutorialHandler<SDK::IWaitClosePopUpHandler>();
  return popups && popups->IsLastTutorialPopupOpen();
}

}  // namespace Kalvon::ZarnVorda
