#pragma once
// The game's settings: sound, language, the ways of signing in, and the links to help and legal texts. They open when
// the SDK enters its SettingsMenuState, whose view gives the other buttons their meaning.

#include "client/app/menu/menu_setting.h"
#include "client/screens/account/language_popup.h"
#include "client/screens/account/login_provider.h"
#include "client/screens/account/support_links.h"
#include "client/ui/popups/popup_ui.h"

namespace Kalvon::ZarnVorda {

class ZarnMenuSettings : public MenuSetting, public ILoginProvider {
  DECLARE_FIELDS();

 public:
  static ZarnMenuSettings* Instance() { return dynamic_cast<ZarnMenuSettings*>(MenuSetting::Instance()); }

  void Show();
  void ShowLogoutWarning(std::function<void()> onAccept, std::function<void()> onDecline);
  void showDebugPopup(bool active) { m_debugInfoPopup->SetActive(active); }
  void OnAuthenticationResult(const AutheticationResult& result) override;

  const Ref<Button>& CloseButton() const { return m_closeBtn; }
  Event<>& PointerUpAction() const { return m_fade->OnPointerUpAction; }  // of the ground behind the menu

 private:
  void OnSingletonAwake() override;
  void OnStart() override;
  void FillLanguages() override;
  void UpdateLabels();
  void SetLinkButtons();

  static void SetGameLanguage();
  void ShowLanguagePopup();
  void LocaleSelected(const ZarnSelectLanguageBtn& languageBtn);

  Ref<FadeBackgroundUI> m_fade;
  Ref<Text> m_playerIDLabel, m_currentLanguage;
  Ref<ZarnSupportMenuBtn> m_privacyBtn, m_tosBtn, m_legalBtn, m_supportBtn;
  Ref<ZarnPopupUI> m_loginSettingsPopup;
  Ref<Object> m_debugInfoBtn, m_debugInfoPopup;
  Ref<Button> m_selectLanguageBtn;
  Ref<ZarnSelectLanguagePopup> m_selectLanguagePopup;
};

}  // namespace Kalvon::ZarnVorda
