#pragma once
// Asks for a newer version of the app, or says that its settings are of no use.

#include "client/engine.h"

namespace Kalvon::SDK {
struct UpgradeModeConfig;
}

namespace Kalvon::ZarnVorda {

class InvalidConfigUI : public Component {
  DECLARE_FIELDS();

 public:
  bool Continued() const { return m_continued; }
  void Upgrade();
  void Continue();

 protected:
  void OnStart() override;
  virtual void InitializeHardPrompt(const SDK::UpgradeModeConfig& prompt);

 private:
  enum class Prompt { NetworkError, Soft, Hard };

  void Initialized();
  void SetTexts(const std::string& title, const char* usualTitle, const std::string& message, const char* usualMessage);

  std::string m_networkErrorTitle, m_networkErrorMessage, m_storeUrl;
  Ref<Text> m_title, m_message;
  Ref<Button> m_upgradeButton, m_continueButton;
  Prompt m_prompt = Prompt::NetworkError;
  bool m_continued = false;
};

// The hard prompt also names the device, for a word with the support.
class ZarnInvalidConfigUI : public InvalidConfigUI {
  DECLARE_FIELDS();

  void InitializeHardPrompt(const SDK::UpgradeModeConfig& prompt) override;

  Ref<Text> m_deviceIdText;  // hidden until then
};

}  // namespace Kalvon::ZarnVorda
