/*
 * Rewrites the maintenance message in every frame from the configuration it was given. While
 * m_config is set, OnFrame moves from the time before the start to the time until the end, and
 * then resets the game. Hide clears m_config and thereby stops the count as well as closing the
 * dialog.
 */
#include "client/app/screens/maintenance_ui.h"

#include "client/app/core/app_core.h"
#include "platform/engine/services/links.h"
#include "sdk/core/maintenance_config.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(MaintenanceBaseUI, Component, m_contentDialog, m_message, m_okButton, m_supportButton,
              m_closeToBeginMessage, m_restartingMessage, m_defaultMessage);

void MaintenanceBaseUI::OnWake() {
  m_okButton->clicked.Add(*this, [this] { Hide(); });
  m_supportButton->clicked.Add(*this, [this] { engine::OpenLink(m_supportUrl); });
}

void MaintenanceBaseUI::Initialized(const SDK::MaintenanceConfig& maintenanceConfig) {
  m_config = &maintenanceConfig;
  m_supportUrl = base::Trim(maintenanceConfig.supportUrl);
  m_supportButton->SetActive(!m_supportUrl.empty());
  m_contentDialog->SetActive(true);
  // Called directly so that the message and the OK button are right as soon as the dialog opens.
  OnFrame();
}

void MaintenanceBaseUI::Hide() {
  m_config = nullptr;
  m_contentDialog->SetActive(false);
}

void MaintenanceBaseUI::OnFrame() {
  if (!m_config) return;
  auto say = [this](const std::string& term, const std::string& time) {
    m_message->text = base::Trim(UnityCore::GetTranslationOrDefault(term) + " " + time);
  };
  const bool isAhead = m_config->RemainingTimeToStart() > 0;
  // The dialog can be dismissed only before the maintenance begins.
  m_okButton->SetActive(isAhead);
  if (isAhead) return say(m_closeToBeginMessage, m_config->RemainingTimeToStartAsString());
  if (m_config->InMaintenanceMode()) return say(m_defaultMessage, m_config->RemainingTimeToEndAsString());
  say(m_restartingMessage, "");
  // Taking the pointer away here makes later frames return early, so the reset is started once.
  Logger::Log("{}", std::exchange(m_config, nullptr)->ToString());
  base::Detach(UnityCore::ResetGame());
}

}  // namespace Kalvon::ZarnVorda
