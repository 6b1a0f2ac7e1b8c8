/*
 * Lifts the tutorial's block on the menu navigation after the taps counted by MultipleClickButton,
 * provided that the configuration is loaded and allows it and a menu exists.
 */
#include "client/ui/controls/disable_input_blocker.h"

#include "client/app/menu/navigation.h"
#include "client/app/menu/ui_manager.h"
#include "client/devtools/debug_config.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(DisableInputBlocker, MultipleClickButton);

void DisableInputBlocker::InvokeAction() {
  if (!ZarnConfig::Config() || !ZarnConfig::Config()->canRemoveLockFromTutorial) return;
  if (UIManager* menu = UIManager::Instance()) menu->EnableNavigation(true, Navigation::KTutorialBlockerID);
}

}  // namespace Kalvon::ZarnVorda
