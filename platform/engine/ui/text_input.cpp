/*
 * Keeps the text a player writes in a field, with a caret counted in bytes and a selection that is
 * either nothing or the whole. Keystrokes enter through Handle; new text is filtered by Accepted,
 * put in by Replace and then announced through changed. Show picks the part of the text that has
 * room, notes its beginning in m_shownFrom and gives it to the child Content. ShowCaret then
 * places the bar by that child's layout, so it comes after Show. One global reference holds the
 * focused field, and a Form above the fields says where Tab and Return lead.
 */
#include "platform/engine/ui/text_input.h"

#include <algorithm>
#include <cmath>

#include "platform/base/utf8.h"
#include "platform/engine/content/theme.h"
#include "platform/engine/core/frame.h"
#include "platform/engine/draw/window.h"
#include "platform/engine/input/keyboard.h"
#include "platform/engine/services/localization.h"
#include "platform/engine/ui/text_layout.h"

namespace engine {
namespace {

// Shared by all fields, so at most one has the focus. Focus sets it and LoseFocus clears it.
Ref<TextInput> g_focused;

// UTF-8 bytes of the form 10xxxxxx continue a character, so they are stepped over: in "aé", which
// is three bytes long, 3 leads past 2 to 1.
std::size_t Before(const std::string& text, std::size_t at) {
  if (at == 0) return 0;
  do --at;
  while (at > 0 && (static_cast<unsigned char>(text[at]) & 0xC0) == 0x80);
  return at;
}

// Goes on by at least one byte before the end, so that the loop in PartAround cannot stand still.
std::size_t After(const std::string& text, std::size_t at) {
  if (at >= text.size()) return text.size();
  return at + std::max<std::size_t>(1, base::Utf8Length(std::string_view(text).substr(at)));
}

// The bytes of the text that the field shows.
struct Excerpt {
  std::size_t from, to;
};

// As many whole lines as there is room for, the caret's among them.
Excerpt LinesAround(std::size_t caret, const std::string& text, const std::vector<TextSign>& signs, float size,
                    Vec2 room) {
  const std::vector<TextLine> lines = BreakLines(signs, size, room.x).lines;
  // At least one, so that the caret's line is shown even in a field lower than a line.
  const auto count =
      std::max<std::size_t>(1, static_cast<std::size_t>(room.y / (size * Font::Get(false).LineHeight())));
  auto beginOf = [&](std::size_t line) {
    const std::size_t first = line < lines.size() ? lines[line].first : signs.size();
    return first < signs.size() ? signs[first].begin : text.size();
  };
  std::size_t caretLine = lines.size() - 1;
  while (caretLine > 0 && beginOf(caretLine) > caret) --caretLine;
  const std::size_t first = caretLine >= count ? caretLine - count + 1 : 0;
  Excerpt shown{beginOf(first), beginOf(first + count)};
  // The break before the first hidden line would open an empty line for which there is no room. At
  // the end of the text it stays, since that empty line belongs to the text.
  if (shown.to < text.size() && shown.to > shown.from && text[shown.to - 1] == '\n') --shown.to;
  return shown;
}

// As much of a single line as there is room for, the caret in it. It begins where it began before, if it can.
Excerpt PartAround(std::size_t caret, const std::string& text, const std::vector<TextSign>& signs, float size,
                   float room, std::size_t from) {
  auto width = [&](std::size_t begin, std::size_t end) {
    float sum = 0;
    for (const TextSign& sign : signs) {
      if (sign.begin >= begin && sign.begin < end) sum += sign.Width(size);
    }
    return sum;
  };
  // The start is held at or before the caret, moved right until the caret fits, and then the end
  // is drawn in. Ten letters 20 wide in a room of 100, with the caret at 7 and the former start 0:
  // the start goes to 2 and the end to 7.
  Excerpt shown{std::min(from, caret), text.size()};
  // Otherwise the front would stay hidden after enough has been deleted for the whole text to fit.
  if (width(0, text.size()) <= room) shown.from = 0;
  while (shown.from < caret && width(shown.from, caret) > room) shown.from = After(text, shown.from);
  while (shown.to > caret && width(shown.from, shown.to) > room) shown.to = Before(text, shown.to);
  return shown;
}

}  // namespace

// Above text fields that belong together: Tab goes from one to the next, and Return presses the button.
class Form : public Component {
  FIELDS(Form, Component, submit, otherwise);

 public:
  // Goes round at the end: from place 2 of 3 it is (2 + 1) % 3 = 0. The current field has to be in
  // the list, or the list could be empty and the remainder undefined; Handle sees to that by
  // ignoring strokes while its field is not interactable.
  void FocusNeighbour(TextInput& current, bool backwards) const {
    std::vector<TextInput*> inputs = GetObject().GetAllBelow<TextInput>();
    std::erase_if(inputs, [](const TextInput* input) { return !input->IsInteractable(); });
    if (backwards) std::ranges::reverse(inputs);
    const std::size_t place = std::ranges::find(inputs, &current) - inputs.begin();
    inputs[(place + 1) % inputs.size()]->Focus();
  }

  void Submit() const {
    const Ref<Button>& shown = submit && submit->ActiveAndEnabled() ? submit : otherwise;
    if (shown && shown->ActiveAndEnabled() && shown->IsInteractable()) shown->Press();
  }

 private:
  Ref<Button> submit, otherwise;  // the second one while the first is hidden
};

TextInput* FocusedInput() { return g_focused.Get(); }

const bool TextInput::s_known = AddType<TextInput>("TextInput");

void TextInput::Describe(Fields& fields) {
  Control::Describe(fields);
  fields("Text, placeholder, digits, manyLines, limit, changed, ended, Focus, SetText", m_text, placeholder, digits,
         manyLines, limit, changed, ended, &TextInput::Focus, &TextInput::SetText);
}

void TextInput::OnWake() {
  if (Text* content = Part("Content")) {
    content->markup = false;  // players write what they like
    content->wrap = manyLines;
    content->align = Text::Align::Left;
    if (manyLines) content->vertical = Text::Vertical::Top;
  }
  // Sends a text that was set through Describe through the filter as well, without raising
  // changed.
  SetWithoutNotify(m_text);
}

Text* TextInput::Part(std::string_view name) const {
  Object* object = GetObject().FindBelow(name);
  return object ? object->Get<engine::Text>() : nullptr;
}

// --- text

// What the field takes of a text that comes in while so much else is there.
std::string TextInput::Accepted(std::string_view text, int unitsBeside) const {
  std::string accepted;
  // Without a limit this may go below zero, which the test below then ignores.
  int left = limit - unitsBeside;
  while (!text.empty()) {
    char32_t character = base::TakeUtf8(text);
    if (digits && (character < '0' || character > '9')) continue;
    if (character < ' ' && !(manyLines && character == '\n')) continue;
    // Characters above 0xFFFF take two UTF-16 units. With a limit of 5 and 4 units beside, such a
    // character brings left to -1 and ends the text there, even if a shorter one follows.
    left -= character > 0xFFFF ? 2 : 1;
    if (limit > 0 && left < 0) break;
    base::AppendUtf8(accepted, character);
  }
  return accepted;
}

// Compares what was accepted, not what was passed: "12a" raises nothing in a field of digits that
// already holds "12".
void TextInput::SetText(std::string text) {
  std::string former = m_text;
  SetWithoutNotify(std::move(text));
  if (m_text != former) changed.Raise(m_text);
}

void TextInput::SetWithoutNotify(std::string text) {
  m_text = Accepted(text, 0);
  // The former caret could lie beyond the new text or within one of its characters.
  m_caret = m_text.size();
  m_allSelected = false;
  Show();
}

// Expects byte positions at the borders of characters and text that Write has already filtered.
// The new state is complete before changed is raised, so a listener reads the new text.
void TextInput::Replace(std::size_t from, std::size_t to, std::string_view by) {
  std::string text = m_text;
  text.replace(from, to - from, by);
  m_caret = from + by.size();
  m_allSelected = false;
  m_blinkStart = Time().realTime;
  bool isNew = text != m_text;
  m_text = std::move(text);
  Show();
  if (isNew) changed.Raise(m_text);
}

void TextInput::Write(std::string_view text) {
  std::size_t from = m_allSelected ? 0 : m_caret, to = m_allSelected ? m_text.size() : m_caret;
  // Counts what will remain, without the selection that is about to go. With a limit of 5 and all
  // 5 units selected this is 0, so five new ones fit.
  int beside = base::Utf16Units(m_text) - base::Utf16Units(std::string_view(m_text).substr(from, to - from));
  std::string accepted = Accepted(text, beside);
  // If nothing is accepted, the selected text stays instead of being deleted.
  if (!accepted.empty()) Replace(from, to, accepted);
}

void TextInput::Handle(const Stroke& stroke) {
  if (!IsInteractable()) return;
  // A stroke that carries text is written, and its key is not looked at.
  if (!stroke.text.empty()) return Write(stroke.text);
  if (stroke.control) {
    switch (stroke.key) {
      case Key::A:
        m_allSelected = !m_text.empty();
        return Show();
      case Key::X:
      case Key::C:
        Window::SetClipboard(m_text);
        if (stroke.key == Key::X) Replace(0, m_text.size(), "");
        return;
      case Key::V:
        return Write(Window::Clipboard());
      default:
        return;
    }
  }
  const Form* form = GetObject().GetAbove<Form>();
  switch (stroke.key) {
    case Key::Escape:
      return Unfocus();
    case Key::Return:
      if (manyLines) return Write("\n");
      // Raises ended first, so its listeners have the final text before the button is pressed.
      Unfocus();
      if (form) form->Submit();
      return;
    case Key::Tab:
      if (form) form->FocusNeighbour(*this, stroke.shift);
      return;
    case Key::Backspace:
    case Key::Delete:
      if (m_allSelected) return Replace(0, m_text.size(), "");
      if (stroke.key == Key::Backspace) return Replace(Before(m_text, m_caret), m_caret, "");
      return Replace(m_caret, After(m_text, m_caret), "");
    case Key::Left:
      // With everything selected the arrow goes to that end of the text, without a further step.
      return MoveCaret(m_allSelected ? 0 : Before(m_text, m_caret));
    case Key::Right:
      return MoveCaret(m_allSelected ? m_text.size() : After(m_text, m_caret));
    case Key::Home:
      return MoveCaret(0);
    case Key::End:
      return MoveCaret(m_text.size());
    default:
      return;
  }
}

// Show may have to shift the visible part to keep the caret in it. Restarting the blink makes the
// caret visible at once.
void TextInput::MoveCaret(std::size_t to) {
  m_caret = to;
  m_allSelected = false;
  m_blinkStart = Time().realTime;
  Show();
}

// --- focus

bool TextInput::Focused() const { return g_focused.Get() == this; }

void TextInput::Focus() {
  if (Focused() || !IsInteractable() || !ActiveAndEnabled()) return;
  // The former field lets go first, so its StopTextInput does not come after the StartTextInput
  // below.
  if (TextInput* other = g_focused.Get()) other->Unfocus();
  g_focused = *this;
  Window::StartTextInput();
  MoveCaret(m_text.size());
}

// Raises ended once the focus is gone. OnDisable calls LoseFocus directly and so raises nothing.
void TextInput::Unfocus() {
  if (!Focused()) return;
  LoseFocus();
  ended.Raise(m_text);
}

void TextInput::LoseFocus() {
  if (!Focused()) return;
  g_focused = nullptr;
  Window::StopTextInput();
  m_allSelected = false;
  Show();
}

void TextInput::OnPointerClick(const PointerEvent& event) {
  if (!IsInteractable()) return;
  // This puts the caret at the end, which may shift the visible part, so the layout is read only
  // afterwards.
  Focus();
  Text* content = Part("Content");
  if (!content) return;
  Vec2 point = content->GetRect()->ScreenToLocal(event.position, event.camera.Get());
  // ByteAt counts within the visible part; m_shownFrom makes that a place in the whole text.
  MoveCaret(std::min(m_text.size(), m_shownFrom + content->Layout().ByteAt(point, content->text.size())));
}

// --- looks

void TextInput::OnLateFrame() {
  if (Focused()) ShowCaret();
}

// Only as much as the field has room for, with the caret in it.
void TextInput::Show() {
  if (Text* hint = Part("Placeholder")) {
    if (Localization::Find(placeholder)) {
      hint->SetTerm(placeholder);
    } else if (!placeholder.empty()) {
      hint->text = placeholder;
    }
    hint->SetActive(m_text.empty());
  }
  Object* border = GetObject().FindBelow("Border");
  if (Image* image = border ? border->Get<Image>() : nullptr) {
    image->colour = ThemeColour(Focused() ? "primary" : "line");
  }
  if (Text* content = Part("Content")) {
    const Vec2 room = content->GetRect()->Size();
    const float size = content->FullSize();
    // With the smallest size equal to the full one the text does not shrink; the excerpt below
    // makes it fit instead.
    content->minSize = size;
    const std::vector<TextSign> signs = ReadText(m_text, false, content->bold).signs;
    // Without the focus the field shows its beginning.
    const std::size_t caret = Focused() ? m_caret : 0;
    Excerpt shown{0, m_text.size()};
    if (manyLines && room.x > 0 && room.y > 0) {
      shown = LinesAround(caret, m_text, signs, size, room);
    } else if (room.x > 0) {
      shown = PartAround(caret, m_text, signs, size, room.x, m_shownFrom);
    }
    m_shownFrom = shown.from;
    content->text = m_text.substr(shown.from, shown.to - shown.from);
  }
  ShowCaret();
}

// It blinks once a second. While everything is selected it covers the text.
void TextInput::ShowCaret() {
  Object* caret = GetObject().FindBelow("Caret");
  Text* content = Part("Content");
  Rect* rect = caret ? caret->GetRect() : nullptr;
  if (!rect || !content) return;
  // On for 0.6 seconds and off for 0.4, counted from the last edit or move; a selection does not
  // blink.
  bool isOn = m_allSelected || std::fmod(Time().realTime - m_blinkStart, 1.0) < 0.6;
  caret->SetActive(Focused() && isOn);
  if (!caret->ActiveSelf()) return;

  constexpr float kWidth = 4;
  const TextLayout& layout = content->Layout();
  // The minimum keeps the unsigned difference from wrapping round below zero.
  Vec2 from = layout.CaretAt(m_allSelected ? 0 : m_caret - std::min(m_caret, m_shownFrom));
  float height = layout.boxes.empty() ? content->FullSize() : layout.boxes.front().height;
  float width = m_allSelected ? layout.bounds.width : kWidth;
  rect->SetAnchorMax(rect->AnchorMin());
  rect->SetPivot(Vec2(0.5f));
  rect->SetSizeDelta({width, height});
  // The pivot is the middle, while CaretAt gives the lower end: hence half the height, and for a
  // selection, which starts at the left edge, half the width.
  caret->SetPosition(
      content->GetObject().PointToWorld({from.x + (m_allSelected ? width / 2 : 0), from.y + height / 2, 0}));
  if (Image* image = caret->Get<Image>()) image->colour.a = m_allSelected ? 0.35f : 1;
}

}  // namespace engine
