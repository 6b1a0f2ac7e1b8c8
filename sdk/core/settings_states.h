#pragma once
// The states below the menu:  MenuState > SettingsMenuState > PlayerSettingsState or LoginState.

#include "sdk/core/core_state.h"

namespace Kalvon::SDK {

class SettingsMenuState : public CoreState {
 public:
  explicit SettingsMenuState(Core& core);
};

// The player chooses an alias. It closes when that has succeeded, and cannot be left without one.
class PlayerSettingsState : public CoreState {
 public:
  explicit PlayerSettingsState(Core& core) : CoreState(core) {}
  bool CanClosePopup() const;

 protected:
  void OnEnterState() override;
};

class LoginState : public CoreState {
 public:
  explicit LoginState(Core& core);
};

}  // namespace Kalvon::SDK
