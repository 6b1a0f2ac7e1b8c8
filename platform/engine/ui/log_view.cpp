#include "platform/engine/ui/log_view.h"

#include "platform/engine/core/frame.h"
#include "platform/engine/ui/text.h"

namespace engine {

void LogView::OnEnable() {
  m_logged = Logged().Add([this](const std::string& text, const std::string&, LogKind) {
    std::lock_guard lock(m_mutex);
    m_lines.push_back(text);
    while (std::ssize(m_lines) > std::max(1, lines)) m_lines.pop_front();
    m_changed = true;
  });
  Object& screen = CreateObject("LogView");
  Canvas& canvas = screen.Add<Canvas>();
  canvas.sortingLayer = "System";
  canvas.sortingOrder = 10000;
  screen.Add<CanvasScaler>();
  Object& object = CreateObject("Lines", screen);
  Rect& rect = object.Add<Rect>();
  rect.SetAnchorMin({0, 0});
  rect.SetAnchorMax({1, 1});
  rect.SetSizeDelta({-80, -80});
  Text& text = object.Add<Text>();
  text.style = "tiny";
  text.markup = false;
  text.align = Text::Align::Left;
  text.vertical = Text::Vertical::Bottom;
  m_screen = screen;
  m_changed = true;
}

void LogView::OnDisable() {
  m_logged.End();
  if (m_screen) Destroy(*m_screen);
  m_screen = nullptr;
}

// The newest lines, as many as the screen holds.
void LogView::OnLateFrame() {
  Text* text = m_screen ? m_screen->GetBelow<Text>() : nullptr;
  std::lock_guard lock(m_mutex);
  if (!text || !std::exchange(m_changed, false)) return;
  text->text.clear();
  for (auto line = m_lines.rbegin(); line != m_lines.rend(); ++line) {
    std::string former = text->text;
    text->text = former.empty() ? *line : *line + "\n" + former;
    if (text->PreferredHeight() <= text->GetRect()->Height()) continue;
    if (!former.empty()) text->text = former;
    break;
  }
}

}  // namespace engine
