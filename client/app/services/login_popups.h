#pragma once
// Two views of the sign-in screens. What their buttons do is the settings view's.

#include "client/ui/controls/button_looks.h"
#include "client/ui/popups/popup_ui.h"

namespace Kalvon::SDK {
class CoreState;
}

namespace Kalvon::ZarnVorda {

enum class LoginService { Facebook, Google, Apple, Undefined };

// Names the service that the present account is linked to.
class ZarnLoginConflictPopup : public Component {
  FIELDS(ZarnLoginConflictPopup, Component, m_conflickMessageTop, m_conflickMessageBottom);

  void OnStart() override;
  Task<> GetCurrentLoginService();
  void OnUpdateLocalization();

  Ref<Text> m_conflickMessageTop, m_conflickMessageBottom;
  LoginService m_currentLoginServcie = LoginService::Undefined;
};

// The four ways of signing in, on the welcome popup.
class ZarnLoginPopup : public PopupUI {
  FIELDS(ZarnLoginPopup, PopupUI, m_facebookToggle, m_googleToggle, m_appleToggle, m_kalvonToggle);

 public:
  HighlightButtonUI* FacebookToggle() const { return m_facebookToggle.Get(); }
  HighlightButtonUI* GoogleToggle() const { return m_googleToggle.Get(); }
  HighlightButtonUI* AppleToggle() const { return m_appleToggle.Get(); }
  HighlightButtonUI* KalvonToggle() const { return m_kalvonToggle.Get(); }
  void HideToggle(HighlightButtonUI& toggle) { toggle.GetObject().Parent()->SetActive(false); }  // with its frame

 private:
  void OnStart() override;

  Ref<HighlightButtonUI> m_facebookToggle, m_googleToggle, m_appleToggle, m_kalvonToggle;
  std::shared_ptr<SDK::CoreState> m_settings;  // never entered: it is its view that works the toggles
};

}  // namespace Kalvon::ZarnVorda
