#pragma once
// Keeps the menu's pages from being swiped while something lies over them.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

// A member of whatever lies over the pages. They are free when nobody holds them any more.
class NavigationLock {
 public:
  NavigationLock() = default;
  NavigationLock(const NavigationLock&) = delete;
  ~NavigationLock() { SetHeld(false); }

  void SetHeld(bool held);
  static bool IsAnyHeld() { return s_held > 0; }

  // What the menu's manager listens to; outside the menu nobody does.
  static Event<bool>& EnableNavigation();  // under the blocker id "uiManager"
  static Event<bool>& SetToggleable();     // while it is not, the pages stay as they are, whoever holds them

 private:
  static inline int s_held = 0;
  bool m_held = false;
};

// Holds the pages while it is enabled.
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
