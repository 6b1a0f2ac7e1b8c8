#pragma once
// Counts down to a maintenance and through it, and starts the game anew when it is over.

#include "client/engine.h"

namespace Kalvon::SDK {
class MaintenanceConfig;
}

namespace Kalvon::ZarnVorda {

class MaintenanceBaseUI : public Component {
  DECLARE_FIELDS();

 public:
  void Initialized(const SDK::MaintenanceConfig& maintenanceConfig);  // the selected configuration's; and shows it
  void Hide();

 private:
  void OnWake() override;
  void OnFrame() override;

  Ref<Object> m_contentDialog;
  Ref<Text> m_message;
  Ref<Button> m_okButton, m_supportButton;
  std::string m_closeToBeginMessage, m_restartingMessage, m_defaultMessage;  // terms
  const SDK::MaintenanceConfig* m_config = nullptr;                          // while it counts
  std::string m_supportUrl;
};

}  // namespace Kalvon::ZarnVorda
