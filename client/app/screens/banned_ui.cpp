/*
 * Fills the ban dialog from the first entry of the ban details, then opens it. Initialized calls
 * the virtual SupportInitialized before the dialog appears, so the derived screen can swap the
 * support button for a link and leave the rest alone. Ok and Support both switch the component
 * off, and Ok then quits the app.
 */
#include "client/app/screens/banned_ui.h"

#include "client/app/services/customer_support.h"
#include "client/screens/account/support_links.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(BannedBaseUI, Component, m_contentDialog, m_message, m_okButton, m_supportButton, m_defaultMessage,
              m_supportUrl, &BannedBaseUI::Ok, &BannedBaseUI::Support);

void BannedBaseUI::Initialized(const UnityCore::BanDetails& details) {
  m_okButton->SetActive(false);
  m_message->text = GetMessage(details);
  SupportInitialized();
  m_contentDialog->SetActive(true);
}

void BannedBaseUI::SupportInitialized() {
  m_supportButton->SetActive(!base::IsBlank(m_supportUrl));
  m_supportButton->clicked.Add(*this, [] { Ref(HelpshiftScript::Instance())->OnShowFaQsClick(false); });
}

std::string BannedBaseUI::GetMessage(const UnityCore::BanDetails& details) const {
  std::string message;
  if (!details.empty()) {
    const auto& [reason, ends] = details.front();
    if (!base::IsBlank(reason)) message = UnityCore::GetTranslationOrDefault(base::Trim(reason));
    // The first character decides whether the end counts as a date: "2031" is appended, "never" or
    // an empty text is not. The cast keeps isdigit defined for bytes above 127.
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

DEFINE_FIELDS(ZarnBannedUI, BannedBaseUI, m_supportMenuBtn);

void ZarnBannedUI::SupportInitialized() {
  if (!m_supportMenuBtn) return;
  m_supportMenuBtn->SetActive(true);
  m_supportMenuBtn->SetLink(m_supportUrl, m_supportUrl);
}

}  // namespace Kalvon::ZarnVorda
