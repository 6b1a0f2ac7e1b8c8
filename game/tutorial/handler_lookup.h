#pragma once
// The way to the tutorial's handlers for those who can do without one, and without a core:
//
//   RegisterTutorialHandler<IOpenChest>(*this);
//   if (auto* guide = FindTutorialHandler<IUpgradeCard>()) guide->SelectCard(slot);

#include "game/tutorial/handlers.h"
#include "sdk/tutorial/tutorial_manager.h"

namespace Kalvon::ZarnVorda {

SDK::TutorialManager* CurrentTutorialManager();  // null without a core
bool IsTutorialRunning();

template <class Interface>
Interface* FindTutorialHandler() {
  const SDK::TutorialManager* manager = CurrentTutorialManager();
  return manager ? manager->FindHandler<Interface>() : nullptr;
}

// In place of earlier ones, until the handler's lifetime ends.
template <class... Interfaces, class Handler>
void RegisterTutorialHandler(Handler& handler) {
  if (SDK::TutorialManager* manager = CurrentTutorialManager()) (manager->RegisterHandler<Interfaces>(handler), ...);
}

void ReportTutorialEvent(const std::string& eventName);  // to the step that waits for it, if there is one
bool IsTutorialPopupOpen();                              // the one that was shown last

}  // namespace Kalvon::ZarnVorda
