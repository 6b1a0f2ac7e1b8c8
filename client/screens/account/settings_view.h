#pragma once
// While the SDK is in its SettingsMenuState: shows the settings, hides them under a child state, and gives their
// buttons their meaning. Merely by being made it wires the sign-in toggles of the settings and of the welcome popup.

#include "client/engine.h"

namespace Kalvon::SDK {
class CoreState;
class SettingsMenuState;
}  // namespace Kalvon::SDK

namespace Kalvon::ZarnVorda {

class ZarnMenuSettings;

class MenuSettingsView : public base::Lifetime {
 public:
  explicit MenuSettingsView(SDK::SettingsMenuState& state);

  static void OnKalvonAccountConnected();

 private:
  void OnEnterState();
  void OnExitState();
  void ChildChanged(const SDK::CoreState* child);

  SDK::SettingsMenuState& m_settingsState;
  Ref<ZarnMenuSettings> m_menu;
};

}  // namespace Kalvon::ZarnVorda
