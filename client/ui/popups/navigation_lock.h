#pragma once
// Keeps the menu's pages from being swiped while something lies over them.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

// The pages are blocked while at least one lock is held.
class NavigationLock {
 public:
  NavigationLock() = default;
  NavigationLock(const NavigationLock&) = delete;
  ~NavigationLock();
  void SetHeld(bool held);

  // What the menu's manager listens to; outside the menu nobody does.
  static Event<bool>& EnableNavigation();  // under the blocker id "uiManager"
  static Event<bool>& SetToggleable();     // while it is not, the navigation ignores changes of its blockers

 private:
  bool m_held = false;
};

// Holds a lock while it is enabled.
class EnableNavigationUI : public Component {
  DECLARE_FIELDS();

 public:
  void SetDisableNavigation(bool disable) { m_disableNavigation = disable; }  // from the next enabling on

 private:
  void OnEnable() override { m_lock.SetHeld(m_disableNavigation); }
  void OnDisable() override { m_lock.SetHeld(false); }

  bool m_disableNavigation = true;
  NavigationLock m_lock;
};

}  // namespace Kalvon::ZarnVorda
