/*
 * Picks one of three prompts when it starts and keeps to it: a network error, an upgrade that can
 * be put off, or one that cannot. OnStart makes the choice and wires the buttons, and Initialized
 * writes the texts, again after each change of language. The hard prompt goes through a virtual
 * method, so the derived screen can add the device's id to it.
 */
#include "client/app/screens/invalid_config_ui.h"

#include "client/app/core/app_core.h"
#include "client/ui/common/views.h"
#include "platform/engine/services/links.h"
#include "platform/engine/services/localization.h"
#include "sdk/core/core_config.h"
#include "sdk/core/device_info.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(InvalidConfigUI, Component, m_networkErrorTitle, m_networkErrorMessage, m_title, m_message,
              m_upgradeButton, m_continueButton, m_storeUrl);

void InvalidConfigUI::OnStart() {
  // Asked once: an invalid configuration lists its faults in the log each time.
  if (const SDK::CoreConfig* config = UnityCore::SelectedCoreConfig()) {
    // A configuration that offers the soft prompt but is not valid stays a network error, as there
    // would be nothing to continue with. The hard prompt is tested last and so wins over the soft
    // one.
    if (config->ShowSoftUpgradePrompt() && config->IsValid()) m_prompt = Prompt::Soft;
    if (config->ShowHardUpgradePrompt()) m_prompt = Prompt::Hard;  // start-up has ended: nothing could continue
  }
  m_continueButton->SetActive(m_prompt == Prompt::Soft);
  m_continueButton->clicked.Add(*this, [this] { Continue(); });
  OnTap(m_upgradeButton, *this, [this] { Upgrade(); });
  engine::Localization::Changed().Add(*this, [this] { Initialized(); });
  Initialized();
}

void InvalidConfigUI::Initialized() {
  // For a network error the configuration is treated as absent even if there is one, which hides
  // the upgrade button and leads to the early return below.
  const SDK::CoreConfig* config = m_prompt == Prompt::NetworkError ? nullptr : UnityCore::SelectedCoreConfig();
  SetShown(m_upgradeButton, config && config->upgradeModeConfig.buttonVisible);
  if (!config) {
    return SetTexts(m_networkErrorTitle, "Network Error", m_networkErrorMessage, "Connection to Server failed.");
  }
  const SDK::UpgradeModeConfig& prompt = config->upgradeModeConfig;
  if (m_prompt == Prompt::Hard) return InitializeHardPrompt(prompt);
  SetTexts(prompt.softPromptTitle, "Upgrade Available", prompt.softPromptMessage,
           "A new version is available. You can also continue if you don't want to update now.");
}

void InvalidConfigUI::InitializeHardPrompt(const SDK::UpgradeModeConfig& prompt) {
  SetTexts(prompt.hardPromptTitle, "Upgrade Required", prompt.hardPromptMessage,
           "A new version is available. Please download the update and restart to continue.");
}

void InvalidConfigUI::SetTexts(const std::string& title, const char* usualTitle, const std::string& message,
                               const char* usualMessage) {
  // An empty term gives the built-in English text as it stands; only a configured term goes
  // through translation.
  if (m_title) m_title->text = title.empty() ? usualTitle : UnityCore::GetTranslationOrDefault(title);
  if (m_message) m_message->text = message.empty() ? usualMessage : UnityCore::GetTranslationOrDefault(message);
}

void InvalidConfigUI::Upgrade() {
  const SDK::CoreConfig* config = UnityCore::SelectedCoreConfig();
  const std::string link = config ? config->upgradeModeConfig.buttonAndroidUrl : "";
  // The configured link comes first, and m_storeUrl serves when there is no configuration or its
  // link is empty.
  engine::OpenLink(link.empty() ? m_storeUrl : link);
}

void InvalidConfigUI::Continue() {
  // Set before the object is destroyed, so that Continued() tells a choice to go on from any other
  // end of the screen.
  m_continued = true;
  engine::Destroy(GetObject());
}

DEFINE_FIELDS(ZarnInvalidConfigUI, InvalidConfigUI, m_deviceIdText);

void ZarnInvalidConfigUI::InitializeHardPrompt(const SDK::UpgradeModeConfig& prompt) {
  InvalidConfigUI::InitializeHardPrompt(prompt);
  if (!m_deviceIdText || !UnityCore::HasInstance()) return;
  m_deviceIdText->text = SDK::ShortDeviceId(UnityCore::Instance()->DeviceId());
  m_deviceIdText->SetActive(true);
}

}  // namespace Kalvon::ZarnVorda
