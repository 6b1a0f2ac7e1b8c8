/*
 * Fills the language popup by copying a prefab button for each language, giving it two tap
 * actions: the caller's and one that hides the popup.
 */
#include "client/screens/account/language_popup.h"

#include "client/ui/common/views.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnSelectLanguageBtn, Component, m_button, m_language);

void ZarnSelectLanguageBtn::Initialize(int index, std::string_view language, Action actionOnTapped) {
  m_langIndx = index;
  m_language->text = language;
  SetLangButtonAction(std::move(actionOnTapped));
}

// The action receives the button itself, so one handler can serve several languages.
void ZarnSelectLanguageBtn::SetLangButtonAction(Action action) {
  OnTap(m_button, *this, [this, action = std::move(action)] { action(*this); });
}

DEFINE_FIELDS(ZarnSelectLanguagePopup, Component, m_visualRoot, m_closeBtn, m_buttonPrefab, m_buttonsHolder, m_title);

void ZarnSelectLanguagePopup::OnWake() {
  OnTap(m_closeBtn, *this, [this] { Hide(); });
}

void ZarnSelectLanguagePopup::InstantiateLanguage(int index, std::string_view langName,
                                                  ZarnSelectLanguageBtn::Action actionOnTapped) {
  ZarnSelectLanguageBtn& button = Copy(*m_buttonPrefab, m_buttonsHolder);
  button.Initialize(index, langName, std::move(actionOnTapped));
  // This adds to the action set by Initialize and does not replace it, so a tap reports the choice
  // and closes the popup.
  button.SetLangButtonAction([this](ZarnSelectLanguageBtn&) { Hide(); });
}

}  // namespace Kalvon::ZarnVorda
