/*
 * Counts the locks held across the program and raises EnableNavigation when that count leaves zero
 * or returns to it.
 */
#include "client/ui/popups/navigation_lock.h"

namespace Kalvon::ZarnVorda {

void NavigationLock::SetHeld(bool held) {
  if (std::exchange(m_held, held) == held) return;
  const bool wereFree = !IsAnyHeld();
  s_held += held ? 1 : -1;
  // With two holders, false goes out at the first hold and true after the second release.
  if (wereFree || !IsAnyHeld()) EnableNavigation().Raise(!held);
}

Event<bool>& NavigationLock::EnableNavigation() {
  static Event<bool> event;
  return event;
}

Event<bool>& NavigationLock::SetToggleable() {
  static Event<bool> event;
  return event;
}

DEFINE_FIELDS(EnableNavigationUI, Component, m_disableNavigation, &EnableNavigationUI::SetDisableNavigation);

}  // namespace Kalvon::ZarnVorda
