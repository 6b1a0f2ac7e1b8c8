#pragma once
// The sign-in toggles of the main menu, and the view of the menu's state that wires them.

#include "client/app/core/singleton.h"
#include "client/screens/account/login_provider.h"

namespace Kalvon::SDK {
class MenuState;
}

namespace Kalvon::ZarnVorda {

class ZarnMenuLogin : public MonoSingleton<ZarnMenuLogin>, public ILoginProvider {
  DECLARE_FIELDS();
};

// The state may be older than the menu's scene, so the toggles are wired when they come, too.
class ZarnMenuLoginView : public base::Lifetime {
 public:
  explicit ZarnMenuLoginView(SDK::MenuState& state);
};

}  // namespace Kalvon::ZarnVorda
