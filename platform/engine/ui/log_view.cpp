/*
 * Gathers lines from two sources, the engine's Logged() and the program's own logger, into one
 * queue of limited length and shows the newest on a canvas above the others. OnEnable builds that
 * canvas and starts both listeners, which add lines under m_mutex and set m_changed. OnLateFrame
 * turns a changed queue into text, and OnDisable ends the listeners before the canvas goes.
 */
#include "platform/engine/ui/log_view.h"

#include "platform/base/logger.h"
#include "platform/engine/core/forwarded_log.h"
#include "platform/engine/core/frame.h"
#include "platform/engine/ui/text.h"

namespace engine {

namespace {

// Hears the program's own log for as long as the view's screen exists.
struct ProgramLogEar : Component {
  std::optional<base::LogListener> listener;
};

}  // namespace

DEFINE_FIELDS(LogView, Component, lines);

void LogView::OnEnable() {
  const auto add = [this](const std::string& text) {
    std::lock_guard lock(m_mutex);
    m_lines.push_back(text);
    while (std::ssize(m_lines) > std::max(1, lines)) m_lines.pop_front();
    m_changed = true;
  };
  m_logged = Logged().Add([add](const std::string& text, const std::string&, LogKind) { add(text); });
  Object& screen = CreateObject("LogView", GetObject());
  screen.Add<ProgramLogEar>().listener.emplace([add](const base::Logger::LogDescriptor& entry) {
    if (entry.context.name != kForwardedLogContext) add(entry.message);
  });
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
  text.outline = {0, 0, 0, 1};  // it lies over any screen
  text.align = Text::Align::Left;
  text.vertical = Text::Vertical::Bottom;
  m_screen = screen;
  m_changed = true;
}

void LogView::OnDisable() {
  m_logged.End();
  if (!m_screen) return;
  // The listener's function holds this view's pointer, so it ends here and doesn't wait for the
  // component to be destroyed with the screen.
  m_screen->Get<ProgramLogEar>()->listener.reset();
  Destroy(*m_screen);
  m_screen = nullptr;
}

// The newest lines, as many as the screen holds.
void LogView::OnLateFrame() {
  Text* text = m_screen ? m_screen->GetBelow<Text>() : nullptr;
  if (!text) return;
  std::unique_lock lock(m_mutex);
  if (!std::exchange(m_changed, false)) return;
  const auto logged = m_lines;
  lock.unlock();  // measuring takes its time, and may log
  text->text.clear();
  // Adds older lines on top until the text is too high. With A, B, C and room for two it tries C,
  // B-C, A-B-C and goes back to B-C. The newest line stays even if it is too high alone.
  for (auto line = logged.rbegin(); line != logged.rend(); ++line) {
    std::string former = text->text;
    text->text = former.empty() ? *line : *line + "\n" + former;
    if (text->PreferredHeight() <= text->GetRect()->Height()) continue;
    if (!former.empty()) text->text = former;
    break;
  }
}

}  // namespace engine
