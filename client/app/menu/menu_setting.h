/*
 * Opens and closes the settings by switching m_visualRoot, whose active flag is also the panel's
 * record of being shown. A derived class can replace the filling of the language list and the
 * reactions to the two audio buttons. The account, profile and debug buttons are only handed out
 * here, for other code to wire.
 */
#pragma once
// The settings panel: music, sounds and language. It holds the account's buttons for a class that derives from it.

#include "client/app/core/singleton.h"
#include "client/ui/controls/button_looks.h"

namespace Kalvon::ZarnVorda {

class MenuSetting : public MonoSingleton<MenuSetting> {
  DECLARE_FIELDS();

 public:
  // These three calls need m_visualRoot to be set, unlike the buttons below, which the caller has
  // to check.
  void Show() { m_visualRoot->SetActive(true); }
  void Hide() { m_visualRoot->SetActive(false); }
  bool IsBeingShown() const { return m_visualRoot->ActiveSelf(); }

  // Each may be absent.
  const Ref<Button>& PlayerSettingsButton() const { return m_playerSettingsBtn; }
  const Ref<Button>& KalvonConnectButton() const { return m_loginKalvonBtn; }
  const Ref<Button>& FacebookConnectButton() const { return m_loginFBBtn; }
  const Ref<Button>& AppleConnectButton() const { return m_loginAppleBtn; }
  const Ref<Button>& GooglePlayConnectButton() const { return m_loginGPBtn; }
  const Ref<Button>& ProfileButton() const { return m_profileBtn; }
  const Ref<Button>& DebugResetProfileButton() const { return m_debugResetProfileBtn; }
  const Ref<Button>& DebugOptionButton() const { return m_debugOptionBtn; }
  const Ref<Object>& DebugContainer() const { return m_debugContainer; }

 protected:
  // An override has to call this one, or the audio buttons, their highlights and the language list
  // stay unset.
  void OnStart() override;
  // Runs as the last step of OnStart, when the audio buttons are already wired and lit.
  virtual void FillLanguages();
  virtual void MusicBtnListener(HighlightButtonUI& button);
  virtual void SfxBtnListener(HighlightButtonUI& button);
  // Static because it uses no state of the panel, so it can be given to the drop-down as it is.
  static void LocaleSelected(int index);

  Ref<Object> m_visualRoot, m_debugContainer;
  Ref<HighlightButtonUI> m_musicBtn, m_sfxBtn;
  Ref<Button> m_closeBtn, m_playerSettingsBtn, m_loginKalvonBtn, m_loginFBBtn, m_loginAppleBtn, m_loginGPBtn,
      m_profileBtn, m_debugResetProfileBtn, m_debugOptionBtn;
  Ref<engine::Dropdown> m_languageDropDown;
};

}  // namespace Kalvon::ZarnVorda
