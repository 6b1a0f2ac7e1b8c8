#include "client/app/screens/banned_ui.h"

#include "client/app/services/customer_support.h"

namespace Kalvon::ZarnVorda {

void BannedBaseUI::Initialized(const UnityCore::BanDetails& details) {
  m_okButton->SetActive(false);
  m_message->text = GetMessage(details);
  m_supportButton->SetActive(!base::IsBlank(m_supportUrl));
  m_supportButton->clicked.Add(*this, [] { Ref(HelpshiftScript::Instance())->OnShowFaQsClick(false); });
  m_contentDialog->SetActive(true);
}

std::string BannedBaseUI::GetMessage(const UnityCore::BanDetails& details) const {
  std::string message;
  if (!details.empty()) {
    const auto& [reason, ends] = details.front();
    if (!base::IsBlank(reason)) message = UnityCore::GetTranslationOrDefault(base::Trim(reason));
    const bool hasDate = !ends.empty() && std::isdigit(static_cast<unsigned char>(ends.front()[0]));
    if (hasDate) message += " " + ends.front();
  }
  return base::IsBlank(message) ? UnityCore::GetTranslationOrDefault(m_defaultMessage) : message;
}

void BannedBaseUI::Ok() {
  SetActive(false);
  engine::Quit();
}

void BannedBaseUI::Support() {
  if (supportAction) supportAction();
  SetActive(false);
}

}  // namespace Kalvon::ZarnVorda
