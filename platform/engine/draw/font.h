#pragma once
// The glyphs of the game's font family: measures for whoever lays out text, shapes for whoever draws it. All lengths
// are shares of the text size, y up from the baseline.

#include <memory>
#include <string>
#include <string_view>

#include "platform/engine/draw/assets.h"

namespace engine {

struct Glyph {
  float advance = 0;     // to the next glyph's origin
  Vec2 low{0}, high{0};  // what the shape covers, from its origin; equal for a blank
  char32_t character = 0;
  bool bold = false;
};

class Font {
 public:
  static const Font& Get(bool bold);  // works without a display
  ~Font();

  float Ascent() const { return m_ascent; }    // above the baseline
  float Descent() const { return m_descent; }  // below it, positive
  float LineHeight() const { return m_lineHeight; }

  const Glyph& Find(char32_t character) const;  // a replacement sign for what the family lacks
  float Kerning(char32_t left, char32_t right) const;
  float Measure(std::string_view text) const;  // width of one line

  // Distance to the outline, for drawing in every size: 128 on it, 255 inside, 0 outside, over kReach on each side.
  struct Shape {
    int width = 0, height = 0;
    std::vector<std::uint8_t> distances;  // lower left row first
    Vec2 low{0}, high{0};                 // where the shape lies, its reach included
  };
  static constexpr int kPixels = 72;  // text size at which shapes are drawn
  static constexpr float kReach = 12.0f / kPixels;
  Shape Draw(char32_t character) const;

  // A line of text as the data of an SVG path, where y points down. The point lies on the baseline, at the given share
  // of the width. Any thread.
  std::string PathOf(std::string_view text, Vec2 point, float size, float share = 0) const;

 private:
  explicit Font(bool bold);

  struct Face;
  std::unique_ptr<Face> m_face;
  float m_ascent = 0.93f, m_descent = 0.24f, m_lineHeight = 1.17f;
};

}  // namespace engine
