#pragma once
// Keeps the menu's pages from being swiped while something lies over them.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

// All locks share one blocker: the first that is let go frees the pages.
class NavigationLock {
 public:
  void SetHeld(bool held);

  // What the menu's manager listens to; outside the menu nobody does.
  static Event<bool>& EnableNavigation();  // under the blocker id "uiManager"
  static Event<bool>& SetToggleable();     // while it is not, the navigation ignores changes of its blockers

 private:
  bool m_held = false;
};

// Blocks the pages when it is enabled, and frees them in any case when it is disabled.
class EnableNavigationUI : public Component {
  DECLARE_FIELDS();

 public:
  void SetDisableNavigation(bool disable) { m_disableNavigation = disable; }  // from the next enabling on

 private:
  void OnEnable() override {
    if (m_disableNavigation) NavigationLock::EnableNavigation().Raise(false);
  }
  void OnDisable() override { NavigationLock::EnableNavigation().Raise(true); }

  bool m_disableNavigation = true;
};

}  // namespace Kalvon::ZarnVorda
