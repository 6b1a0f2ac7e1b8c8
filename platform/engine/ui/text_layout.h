#pragma once
// A text as signs and pictures with their sizes, and where they come to stand in a rectangle. For the engine's own use.

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/engine/core/maths.h"
#include "platform/engine/draw/assets.h"
#include "platform/engine/draw/font.h"

namespace engine {

// One sign or picture; without both a break of the line.
struct TextSign {
  const Glyph* glyph = nullptr;
  const Sprite* sprite = nullptr;
  bool isPicture = false;  // also while it is still being loaded
  bool isBlank = false, italic = false;
  float size = 1;  // a share of the text size; negative: units
  float kerning = 0;
  int link = -1;  // index of TextSigns::links
  std::optional<Colour> colour{};
  std::uint32_t begin = 0;  // byte in the text

  bool IsBreak() const { return !glyph && !isPicture; }
  float SizeIn(float textSize) const { return size < 0 ? -size : size * textSize; }
  float Width(float textSize) const;
};

struct TextSigns {
  std::vector<TextSign> signs;
  std::vector<std::string> links;
  std::vector<Asset<Sprite>> sprites;
  bool waits = false;  // for a picture that is being loaded
};
TextSigns ReadText(std::string_view text, bool markup, bool bold);

struct TextLine {
  std::size_t first = 0, end = 0;  // signs
  float width = 0, height = 0;
  bool isCut = false;  // ends in "…"
};

struct TextLines {
  std::vector<TextLine> lines;
  Vec2 extent{0};
  bool breaksWord = false;  // one that is wider than a line
};

// Without a width only the text's own breaks count.
TextLines BreakLines(const std::vector<TextSign>& signs, float textSize, std::optional<float> width);

// What is shown in the end.
class TextLayout {
 public:
  struct Placed {
    const TextSign* sign;
    Vec2 origin;  // on the baseline
    float size;
  };
  struct Box {  // of one line
    std::uint32_t begin;
    float x, width, bottom, height;
  };
  float size = 0;
  std::vector<Placed> signs;
  std::vector<Box> boxes;
  Area bounds;

  struct Wish {
    float size = 40, minSize = 28;
    bool wrap = true;
    Vec2 align{0.5f, 0.5f};  // from the left and from the top
    bool operator==(const Wish&) const = default;
  };
  // Shrinks what does not fit, and cuts off what still does not. An area without a size has room for everything.
  TextLayout(const std::vector<TextSign>& signs, const Area& area, const Wish& wish, const Glyph& dots);
  TextLayout() = default;

  Vec2 CaretAt(std::size_t byte) const;                   // lower end
  std::size_t ByteAt(Vec2 point, std::size_t end) const;  // the place nearest to a point

 private:
  void Place(const TextLines& lines, const std::vector<TextSign>& all, const Area& area, Vec2 align, const Glyph& dots);
};

}  // namespace engine
