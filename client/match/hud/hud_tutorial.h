/*
 * Asks for the tutorial manager anew on each call, so that without a core or a manager the answer
 * is null or false.
 */
#pragma once
// The HUD's way to the tutorial, of which there may be none.

#include "sdk/core/core.h"
#include "sdk/tutorial/tutorial_handlers.h"
#include "sdk/tutorial/tutorial_manager.h"

namespace Kalvon::ZarnVorda::HudTutorial {

inline SDK::TutorialManager* Manager() {
  return SDK::Core::Instance() ? SDK::Core::Instance()->TutorialManager() : nullptr;
}

template <class Interface>
Interface* Find() {
  return Manager() ? Manager()->FindHandler<Interface>() : nullptr;
}

template <class Interface, class Handler>
void Register(Handler& handler) {
  // Without a manager the handler is dropped and not kept for later, so registering has to wait
  // until there is one.
  if (Manager()) Manager()->RegisterHandler<Interface>(handler);
}

inline bool IsPopupOpen() {
  const auto* popups = Find<SDK::IWaitClosePopUpHandler>();
  return popups && popups->IsLastTutorialPopupOpen();
}

}  // namespace Kalvon::ZarnVorda::HudTutorial
