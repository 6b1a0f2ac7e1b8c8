#include "client/ui/popups/navigation_lock.h"

namespace Kalvon::ZarnVorda {
namespace {

int s_heldNavigationLocks = 0;

}  // namespace

NavigationLock::~NavigationLock() {
  if (m_held) --s_heldNavigationLocks;
}

void NavigationLock::SetHeld(bool held) {
  if (std::exchange(m_held, held) == held) return;
  s_heldNavigationLocks += held ? 1 : -1;
  EnableNavigation().Raise(s_heldNavigationLocks == 0);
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
