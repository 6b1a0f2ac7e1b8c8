#pragma once
// Presses a button as a pointer would: whatever lies on top at its place. So a test fails at a covered button.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

// Gives the button on its object another name to be found by.
class UIPointerClickEmulatorButton : public Component {
  DECLARE_FIELDS();

 public:
  const std::string& NameOverride() const { return m_nameOverride; }
  void SetNameOverride(std::string name) { m_nameOverride = std::move(name); }

 private:
  std::string m_nameOverride;
};

class UIPointerClickEmulator {
 public:
  // Both are false when two buttons have the name. A button that cannot be pressed is an exception.
  bool RefreshButtons(std::string_view buttonToTrigger);
  bool PressButton(std::string_view buttonName, bool refreshButtons);

  static std::vector<Object*> RayCastTarget(Vec3 target);  // topmost first

 private:
  std::map<std::string, Ref<Button>, std::less<>> m_buttons;
};

}  // namespace Kalvon::ZarnVorda
