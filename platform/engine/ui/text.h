#pragma once
// A piece of text in its rectangle.
//
// Markup: <b>, <i>, <br>, <size=90%>, <size=40>, <color=#RRGGBBAA> or a colour word, <sprite name="X">, <link=id>,
// <font="name">. A tag that is not closed holds to the end; an unknown one is shown as it is.

#include <array>
#include <memory>
#include <optional>
#include <string>

#include "platform/engine/ui/graphic.h"

namespace engine {

class TextLayout;
class TextRun;

class Text : public Graphic, public ILayoutSource {
 public:
  enum class Align { Left, Centre, Right };
  enum class Vertical { Top, Middle, Bottom };

  Text();
  ~Text() override;
  void Describe(Fields& fields) override;

  std::string text;
  std::string Term() const { return m_term; }
  void SetTerm(std::string term);  // shows the term's translation, also after a change of language
  void RenewTerm();                // unless code has written something else meanwhile
  std::string Plain() const;       // as a player reads it: without markup

  std::string style = "body";   // gives size, weight and outline, and the colour unless another is set
  float size = 0, minSize = 0;  // 0: the style's, and 70 % of the size
  bool bold = false, wrap = true;
  bool markup = true;  // off for what players wrote
  Align align = Align::Centre;
  Vertical vertical = Vertical::Middle;
  std::optional<Colour> outline;
  std::optional<std::array<Colour, 4>> gradient;  // corners as in WorldCorners

  float PreferredWidth() const;                                                // without a break of its own
  float PreferredHeight() const;                                               // at the present width
  std::optional<std::string> LinkAt(Vec2 pixels, const Camera* camera) const;  // id of the link under a screen point
  LayoutSize SizeOn(int axis) const override;
  void Paint(Painter& painter, Colour shown) const override;

  const TextLayout& Layout() const;  // as it is shown now
  float FullSize() const;            // before it shrinks

 private:
  void OnWake() override;
  void OnLateFrame() override { TakeStyleColour(); }
  void TakeStyleColour();
  TextRun& Run() const;
  static const bool s_known;

  std::string m_term, m_translation;
  mutable std::unique_ptr<TextRun> m_run;
};

}  // namespace engine
