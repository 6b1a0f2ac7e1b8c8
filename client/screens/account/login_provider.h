#pragma once
// Of a component that holds the four sign-in toggles, each lit while that way leads into the player's account. Any of
// them may be left out; the component lists them among its fields.

#include "client/ui/controls/button_looks.h"

namespace Kalvon::ZarnVorda {

struct AutheticationResult;

class ILoginProvider {
 public:
  virtual ~ILoginProvider() = default;

  HighlightButtonUI* FacebookToggle() const { return m_facebookToggle.Get(); }
  HighlightButtonUI* GoogleToggle() const { return m_googleToggle.Get(); }
  HighlightButtonUI* AppleToggle() const { return m_appleToggle.Get(); }
  HighlightButtonUI* KalvonToggle() const { return m_kalvonToggle.Get(); }
  static void HideToggle(HighlightButtonUI& toggle) { toggle.GetObject().Parent()->SetActive(false); }  // and its frame

  virtual void OnAuthenticationResult(const AutheticationResult&) {}  // after a tap on one of its toggles

 protected:
  Ref<HighlightButtonUI> m_facebookToggle, m_googleToggle, m_appleToggle, m_kalvonToggle;
};

// However often it is called, a toggle has one action. The own account's logs in, or asks whether to log out.
void SetupLoginButtons(ILoginProvider& provider);
Task<> CheckConnectProviderState(Ref<ILoginProvider> provider);  // lights the toggles

}  // namespace Kalvon::ZarnVorda
