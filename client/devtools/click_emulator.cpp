/*
 * Finds a button by name and presses what lies on top at its place. RefreshButtons fills
 * m_buttons; PressButton looks the name up there, casts at the middle of that button and presses
 * the one that takes the hit, which need not be the one named. Without a refresh it uses the list
 * of an earlier call.
 */
#include "client/devtools/click_emulator.h"

#include "platform/engine/drive/sight.h"

namespace Kalvon::ZarnVorda {

bool UIPointerClickEmulator::RefreshButtons(std::string_view buttonToTrigger) {
  m_buttons.clear();
  for (Button* button : engine::FindAll<Button>()) {
    const auto* marker = button->GetObject().Get<UIPointerClickEmulatorButton>();
    const std::string& name = marker ? marker->NameOverride() : button->GetObject().name;
    // A double matters for the wanted name alone; of other names the first button found is kept.
    // This return leaves the list partly filled.
    if (!m_buttons.emplace(name, button).second && name == buttonToTrigger) return false;
  }
  return true;
}

bool UIPointerClickEmulator::PressButton(std::string_view buttonName, bool refreshButtons) {
  if (refreshButtons && !RefreshButtons(buttonName)) return false;
  const auto named = m_buttons.find(buttonName);
  if (named == m_buttons.end()) throw std::runtime_error(fmt::format("There is no button {}", buttonName));

  // Its middle: a pivot may lie on the edge, which belongs to the neighbour.
  const std::optional<Vec2> middle = engine::Sight().MiddleOf(named->second->GetObject());
  const std::vector<Object*> hits = middle ? RayCastTarget(Vec3(*middle, 0)) : std::vector<Object*>();
  const Object* handler = hits.empty() ? nullptr : engine::ClickHandlerOf(*hits.front());
  Button* topmost = handler ? handler->Get<Button>() : nullptr;
  // Reached when nothing lies there, or something that belongs to no button.
  if (!topmost) throw std::runtime_error(fmt::format("No button takes a click at the place of {}", buttonName));
  topmost->Press();
  return true;
}

std::vector<Object*> UIPointerClickEmulator::RayCastTarget(Vec3 target) {
  std::vector<Object*> results = engine::UiUnder(Vec2(target));
  engine::Log(engine::LogKind::Log, fmt::format("{} targets found on mouse click Raycast.", results.size()));
  return results;
}

DEFINE_FIELDS(UIPointerClickEmulatorButton, Component, m_nameOverride);

}  // namespace Kalvon::ZarnVorda
