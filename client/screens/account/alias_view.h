#pragma once
// While the SDK is in its PlayerSettingsState: shows the alias popup, sends the name and tells what came of it.

#include "client/engine.h"

namespace Kalvon::SDK {
class PlayerSettingsState;
enum class ResponseCode : std::int32_t;
}  // namespace Kalvon::SDK

namespace Kalvon::ZarnVorda {

class SettingsPopup;

class PlayerSettingsView : public base::Lifetime {
 public:
  explicit PlayerSettingsView(SDK::PlayerSettingsState& state);

 private:
  void OnEnterState();
  void InitializeUIObjects();
  void OnExit();
  void RequestExit();
  template <class Command>
  void Send();
  void OnSetAliasCommandResult(SDK::ResponseCode responseCode, const std::string& errorMessage);
  void OnGoToStore();

  SDK::PlayerSettingsState& m_state;
  Ref<SettingsPopup> m_popup;
};

}  // namespace Kalvon::ZarnVorda
