#pragma once
// A field in which the player writes. Its children "Content" and "Placeholder" show the text, "Caret" the place in it.

#include <string>

#include "platform/engine/ui/controls.h"

namespace engine {

struct Stroke;

class TextInput : public Control, public IPointerClick {
 public:
  void Describe(Fields& fields) override;

  std::string GetText() const { return m_text; }
  void SetText(std::string text);  // cut to what the field takes
  void SetWithoutNotify(std::string text);

  std::string placeholder;  // a term, or from code also words
  bool digits = false, manyLines = false;
  int limit = 0;  // in UTF-16 units, as the services count; 0: none

  void Focus();
  void Unfocus();
  bool Focused() const;
  LayoutEvent<const std::string&> changed;
  LayoutEvent<const std::string&> ended;  // return in a field of one line, or the focus has gone
  void OnPointerClick(const PointerEvent& event) override;

  void Handle(const Stroke& stroke);  // from the keyboard

 private:
  void OnWake() override;
  void OnDisable() override { LoseFocus(); }
  void OnLateFrame() override;
  engine::Text* Part(std::string_view name) const;
  std::string Accepted(std::string_view text, int unitsBeside) const;
  void Write(std::string_view text);  // at the caret, or over what is selected
  void Replace(std::size_t from, std::size_t to, std::string_view by);
  void MoveCaret(std::size_t to);
  void LoseFocus();
  void Show();
  void ShowCaret();
  static const bool s_known;

  std::string m_text;
  std::size_t m_caret = 0;  // bytes before it
  bool m_allSelected = false;
  std::size_t m_shownFrom = 0;  // first byte that the field shows
  double m_blinkStart = 0;
};

TextInput* FocusedInput();  // null when no field has the focus

}  // namespace engine
