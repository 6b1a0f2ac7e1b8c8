#pragma once
// A developer's way out of the first-run tutorial's hold on the menu.

#include "client/ui/controls/buttons.h"

namespace Kalvon::ZarnVorda {

class DisableInputBlocker : public MultipleClickButton {
  DECLARE_FIELDS();

  void InvokeAction() override;
};

}  // namespace Kalvon::ZarnVorda
