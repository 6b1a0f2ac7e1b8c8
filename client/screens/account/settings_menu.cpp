/*
 * Fills the settings menu when it wakes: it picks the language, writes the labels and gives the
 * link buttons their addresses. A change of the localization rewrites the labels. Choosing a
 * language runs from ShowLanguagePopup through FillLanguages to LocaleSelected, which also stores
 * the choice with the user's data. What ties these together is the index of a language in
 * Localization::Codes().
 */
#include "client/screens/account/settings_menu.h"

#include "client/app/core/device_settings.h"
#include "client/devtools/debug_config.h"
#include "client/screens/account/provider_connectors.h"
#include "client/ui/common/views.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/engine/services/localization.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

using engine::Localization;

constexpr char kUserLanguageCodeKey[] = "user-language-code";

// Looks the name up by the first two letters of the code, so "pt-BR" and "pt-PT" would both read
// "Languages/pt".
std::string LanguageName(const std::string& code) {
  return ZarnLoc::GetTranslationOrDefault("Languages/" + code.substr(0, 2));
}

// Without a button, a link or an address nothing is changed, so a button that was bound before
// keeps its former link.
void BindSupportLink(const Ref<ZarnSupportMenuBtn>& button, const std::string& id) {
  const std::string* url = SDK::LoadedGameData().supportLinks.GetLink(id);
  if (button && url && !url->empty()) button->SetLink(id, *url);
}

}  // namespace

DEFINE_FIELDS(ZarnMenuSettings, MenuSetting, m_fade, m_playerIDLabel, m_privacyBtn, m_tosBtn, m_legalBtn, m_supportBtn,
              m_loginSettingsPopup, m_facebookToggle, m_googleToggle, m_appleToggle, m_kalvonToggle, m_debugInfoBtn,
              m_debugInfoPopup, m_currentLanguage, m_selectLanguageBtn, m_selectLanguagePopup,
              &ZarnMenuSettings::showDebugPopup);

// Hiding comes first, so the menu is hidden even when there is no user and the rest is left out.
// The language is set before the labels are written, as they are looked up in the current
// language.
void ZarnMenuSettings::OnSingletonAwake() {
  Hide();
  if (!SDK::User::GetInstance()) return;
  SetGameLanguage();
  UpdateLabels();
  SetLinkButtons();
  Localization::Changed().Add(*this, [this] { UpdateLabels(); });
  OnTap(m_selectLanguageBtn, *this, [this] { ShowLanguagePopup(); });
}

void ZarnMenuSettings::OnStart() {
  MenuSetting::OnStart();
  m_fade->Show();
}

// The debug button is decided anew each time the menu is shown. A missing configuration hides it.
void ZarnMenuSettings::Show() {
  const ZarnDebugConfig* config = ZarnConfig::Config();
  SetShown(m_debugInfoBtn, config && config->enableDebugProfileInfo);
  MenuSetting::Show();
}

void ZarnMenuSettings::UpdateLabels() {
  m_playerIDLabel->text =
      ZarnLoc::GetTranslationOrDefault("SettingsMenu/playerIdLabel") + " " + SDK::SignedInUser().UserID();
  m_currentLanguage->text = LanguageName(Localization::Code());
}

void ZarnMenuSettings::SetLinkButtons() {
  BindSupportLink(m_privacyBtn, "privacyPolicy");
  BindSupportLink(m_tosBtn, "termsOfService");
  BindSupportLink(m_legalBtn, "legalInfo");
  BindSupportLink(m_supportBtn, ZarnSupportMenuBtn::kHelpSupportKey);
}

void ZarnMenuSettings::ShowLogoutWarning(std::function<void()> onAccept, std::function<void()> onDecline) {
  using ZarnLoc::GetTranslationOrDefault;
  // The popup takes the callback for cancel before the one for confirm, the reverse of this
  // method's own parameters. Swapping them would log the player out on "cancel".
  m_loginSettingsPopup->Show(GetTranslationOrDefault("SettingsMenu/logout"),
                             GetTranslationOrDefault("SettingsMenu/logoutDescription"),
                             GetTranslationOrDefault("Common/cancel"), GetTranslationOrDefault("Common/confirm"),
                             std::move(onDecline), std::move(onAccept));
}

void ZarnMenuSettings::OnAuthenticationResult(const AutheticationResult& result) {
  Logger::Log("Login Authetication Result {}", result.ErrorName());
}

// ---- Language

// The choice follows the account to other devices. One that cannot be read counts as none.
void ZarnMenuSettings::SetGameLanguage() {
  const std::string chosen = SDK::SignedInUser().GetCustomData(kUserLanguageCodeKey).As<std::string>().value_or("");
  // A stored code counts when it is exactly one of the listed codes. Any other, such as that of a
  // language no longer offered, gives way to the language of the device.
  const bool isKnown = std::ranges::count(Localization::Codes(), chosen) > 0;
  DeviceSettings::SetCurrentLocale(isKnown ? chosen : Localization::DeviceCode());
}

// The index given to a button is the position of its code in the list. LocaleSelected passes it on
// to MenuSetting, so skipping or sorting entries here would select the wrong language.
void ZarnMenuSettings::FillLanguages() {
  int index = 0;
  for (const std::string& code : Localization::Codes()) {
    m_selectLanguagePopup->InstantiateLanguage(index++, LanguageName(code),
                                               [this](ZarnSelectLanguageBtn& button) { LocaleSelected(button); });
  }
}

// Empties the popup before filling it, as the buttons are created afresh and would otherwise pile
// up with each opening.
void ZarnMenuSettings::ShowLanguagePopup() {
  m_selectLanguagePopup->CleanPopup();
  FillLanguages();
  m_selectLanguagePopup->Show();
}

void ZarnMenuSettings::LocaleSelected(const ZarnSelectLanguageBtn& languageBtn) {
  const int index = languageBtn.LangIndex();
  // The first language uses the plain key and the others add their index: index 2 asks for
  // "helpAndSupport_2". If the game data has no such link, the button keeps the one it had.
  BindSupportLink(m_supportBtn, ZarnSupportMenuBtn::kHelpSupportKey + (index == 0 ? "" : fmt::format("_{}", index)));
  ZarnPlayerPrefs::SetPlayerChangeLanguage(true);
  MenuSetting::LocaleSelected(index);
  // The code is read after MenuSetting has handled the choice, so these two steps must keep their
  // order. Saving isn't waited for.
  base::Detach(SDK::SignedInUser().SetCustomDataByKey(kUserLanguageCodeKey, Localization::Code()));
}

}  // namespace Kalvon::ZarnVorda
