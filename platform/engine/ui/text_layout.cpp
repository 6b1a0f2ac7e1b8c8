/*
 * Turns a text into signs, breaks them into lines and places these in a rectangle. Reader goes
 * through the UTF-8 text once, takes tags as styles for what follows and notes the byte where a
 * sign begins. BreakLines works for one text size; the TextLayout constructor calls it for several
 * until the lines fit, or has them cut. Place then sets origins and boxes, which CaretAt and
 * ByteAt use to get from byte to point and back. Placed signs point into the vector passed in, so
 * that must outlive the layout.
 */
#include "platform/engine/ui/text_layout.h"

#include <unicode/uchar.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "platform/base/text.h"
#include "platform/base/utf8.h"
#include "platform/engine/ui/inline_pictures.h"

namespace engine {
namespace {

// Sums of floats may overshoot a little; without this slack a line exactly as wide as its area
// could break.
constexpr float kRounding = 0.05f;

// Reads the signs one by one; tags change how the following ones look.
class Reader {
 public:
  Reader(std::string_view text, bool markup, bool bold) : m_text(text), m_markup(markup), m_bold(bold) {}

  // Good for one call, since the result is moved out.
  TextSigns Read() {
    std::string_view rest = m_text;
    while (!rest.empty()) {
      // Markup counts too: after a tag of three bytes at the start, the first sign begins at 3.
      m_begin = static_cast<std::uint32_t>(rest.data() - m_text.data());
      if (m_markup && rest.front() == '<') {
        std::size_t end = rest.find('>');
        // If Tag refuses, the bracket is added as an ordinary sign and the rest is read after it.
        if (end != rest.npos && Tag(rest.substr(1, end - 1))) {
          rest.remove_prefix(end + 1);
          continue;
        }
      }
      Add(base::TakeUtf8(rest));
    }
    return std::move(m_result);
  }

 private:
  // What one open tag changes. Unset members leave the outer tags in force, and tag is a view into
  // the text being read.
  struct Style {
    std::string_view tag;
    std::optional<bool> bold{};
    std::optional<float> size{};
    std::optional<Colour> colour{};
    int link = -1;
  };

  TextSign& NewSign() {
    TextSign& sign = m_result.signs.emplace_back();
    sign.begin = m_begin;
    // From the outermost to the innermost, so the last one wins. Sizes replace each other and do
    // not multiply: 50% within 80% gives 0.5.
    for (const Style& style : m_styles) {
      if (style.tag == "i") sign.italic = true;
      if (style.size) sign.size = *style.size;
      if (style.colour) sign.colour = style.colour;
      if (style.link >= 0) sign.link = style.link;
    }
    return sign;
  }

  void Add(char32_t character) {
    // Control characters and marks of the writing direction have no picture.
    if (u_iscntrl(static_cast<UChar32>(character)) && character != '\n' && character != '\t') return;
    TextSign& sign = NewSign();
    // A sign without glyph or picture is the break itself. Clearing m_last prevents kerning across
    // it.
    if (character == '\n') {
      m_last = 0;
      return;
    }
    bool bold = m_bold;
    // The innermost style that sets a weight decides, so a font tag can also switch bold off.
    for (const Style& style : m_styles) bold = style.bold.value_or(bold);
    const Font& font = Font::Get(bold);
    sign.isBlank = character == ' ' || character == '\t';
    // A tab borrows the glyph of a blank.
    sign.glyph = &font.Find(sign.isBlank ? U' ' : character);
    if (m_last) sign.kerning = font.Kerning(m_last, character);
    m_last = character;
  }

  bool Tag(std::string_view tag) {
    if (tag == "br") {
      NewSign();
      m_last = 0;
      return true;
    }
    if (tag.starts_with('/')) {
      // Searches from the innermost and closes that one alone, so overlapping tags can be closed
      // in either order.
      auto opened =
          std::find_if(m_styles.rbegin(), m_styles.rend(), [&](auto& each) { return each.tag == tag.substr(1); });
      // With nothing to close, a known name vanishes and an unknown one is shown as text.
      if (opened == m_styles.rend()) return tag == "/b" || tag == "/i" || IsNamed(tag.substr(1));
      // Taken together, next and base give the forward iterator to the same element.
      m_styles.erase(std::next(opened).base());
      return true;
    }
    if (tag == "b") return Open({.tag = tag, .bold = true});
    if (tag == "i") return Open({.tag = tag});

    // The blank is for sprite, whose value then still starts with "name=".
    std::size_t split = tag.find_first_of("= ");
    if (split == tag.npos) return false;
    std::string_view name = tag.substr(0, split), value = tag.substr(split + 1);
    if (name == "sprite") {
      value = base::Trim(value);
      if (!value.starts_with("name=")) return false;
      value.remove_prefix(5);
    }
    if (value.size() > 1 && value.front() == '"' && value.back() == '"') value = value.substr(1, value.size() - 2);
    if (name == "sprite") return AddPicture(value);
    if (name == "link") {
      // An id that occurs twice gets two entries, and so two indices.
      m_result.links.emplace_back(value);
      return Open({.tag = name, .link = static_cast<int>(m_result.links.size()) - 1});
    }
    if (name == "font") {
      return Open({.tag = name, .bold = value.find("Bold") != value.npos || value.find("Medium") != value.npos});
    }
    if (name == "color") {
      auto colour = ParseColour(value);
      return colour && Open({.tag = name, .colour = colour});
    }
    if (name == "size") {
      std::string number(value);
      char* end = nullptr;
      float size = std::strtof(number.c_str(), &end);
      // The negated comparison refuses NaN too, and the upper bound refuses infinity.
      if (end == number.c_str() || !(size > 0) || size > 1000) return false;
      // The sign of the number tells shares from units: 90% becomes 0.9, while 40 becomes -40,
      // which SizeIn reads as 40 units.
      return Open({.tag = name, .size = *end == '%' ? size / 100 : -size});
    }
    return false;
  }

  static bool IsNamed(std::string_view tag) {
    return tag == "size" || tag == "color" || tag == "link" || tag == "font";
  }

  bool Open(Style style) {
    m_styles.push_back(style);
    return true;
  }

  // Returns true whatever the name, so a picture without a sprite takes up a place and its tag is
  // not shown as text.
  bool AddPicture(std::string_view name) {
    TextSign& sign = NewSign();
    sign.isPicture = true;
    InlinePicture picture = FindInlinePicture(name);
    m_result.waits |= picture.loading;
    if (picture.sprite) {
      sign.sprite = picture.sprite.get();
      // The sign holds a bare pointer; this entry keeps the sprite for it.
      m_result.sprites.push_back(std::move(picture.sprite));
    }
    m_last = 0;
    return true;
  }

  std::string_view m_text;
  bool m_markup, m_bold;
  std::uint32_t m_begin = 0;
  char32_t m_last = 0;
  std::vector<Style> m_styles;
  TextSigns m_result;
};

// A line may reach into its leading.
bool Fits(const TextLines& lines, const Area& area, float textSize) {
  // A side of 0 sets no limit. A broken word counts as not fitting, so the text shrinks first to
  // keep its words whole.
  return (area.width <= 0 || lines.extent.x <= area.width + kRounding) && !lines.breaksWord &&
         (area.height <= 0 || lines.extent.y <= area.height + 0.25f * textSize);
}

// Leaves the lines that have room. What is lost shows as dots at the end of the last one.
void Cut(TextLines& text, const std::vector<TextSign>& signs, const Area& area, float size, float dotsWidth) {
  auto cut = [&](TextLine& line) {
    while (line.end > line.first && line.width + dotsWidth > area.width) line.width -= signs[--line.end].Width(size);
    line.isCut = true;
  };
  std::vector<TextLine>& lines = text.lines;
  float height = 0;
  std::size_t count = 0;
  while (count < lines.size()) {
    height += lines[count].height;
    if (count > 0 && area.height > 0 && height > area.height + 0.25f * size) break;
    ++count;
  }
  const bool loses = count < lines.size();
  lines.resize(count);
  for (TextLine& line : lines) {
    if (area.width > 0 && line.width > area.width + kRounding) cut(line);
  }
  // Lost lines are marked on the last one left, unless it already ends in dots.
  if (loses && !lines.back().isCut) cut(lines.back());
  text.extent = Vec2(0);
  for (const TextLine& line : lines) {
    text.extent = {std::max(text.extent.x, line.width), text.extent.y + line.height};
  }
}

}  // namespace

TextSigns ReadText(std::string_view text, bool markup, bool bold) { return Reader(text, markup, bold).Read(); }

// Glyph measures are shares of the size. A picture keeps its proportions, so 64 by 32 at size 40
// is 80 wide; without a sprite it takes a square.
float TextSign::Width(float textSize) const {
  float height = SizeIn(textSize);
  if (glyph) return (glyph->advance + kerning) * height;
  if (!isPicture) return 0;
  return sprite && sprite->part.height > 0 ? height * sprite->part.width / sprite->part.height : height;
}

// x counts blanks, but line.width stops at the last sign that is not blank, so blanks at the end
// neither widen a line nor break it. With signs 20 wide and a width of 100, the second b of "aaa
// bbb" would reach 120: the line closes with width 60 and reading resumes at the first b.
TextLines BreakLines(const std::vector<TextSign>& signs, float textSize, std::optional<float> width) {
  const float lineHeight = Font::Get(false).LineHeight();
  TextLines result;
  TextLine line;
  float x = 0;                // with the blanks that a line may end in
  std::size_t wordBegin = 0;  // where the line may be broken
  float widthBeforeWord = 0;
  auto close = [&](std::size_t end, std::size_t next, float lineWidth) {
    line.end = end;
    line.width = lineWidth;
    line.height = textSize * lineHeight;
    // Smaller signs or none leave the height of the text size; larger ones raise it.
    for (std::size_t i = line.first; i < end; ++i) {
      line.height = std::max(line.height, signs[i].SizeIn(textSize) * lineHeight);
    }
    result.extent.x = std::max(result.extent.x, line.width);
    result.extent.y += line.height;
    result.lines.push_back(line);
    line = {.first = next};
    wordBegin = next;
    widthBeforeWord = 0;
    x = 0;
  };
  for (std::size_t i = 0; i < signs.size(); ++i) {
    const TextSign& sign = signs[i];
    if (sign.IsBreak()) {
      // The break sign belongs to neither line.
      close(i, i + 1, line.width);
      continue;
    }
    float advance = sign.Width(textSize);
    if (sign.isBlank) {
      if (i > 0 && !signs[i - 1].isBlank) widthBeforeWord = line.width;
      x += advance;
      wordBegin = i + 1;
      continue;
    }
    // The first sign of a line is taken however wide it is, or an empty line would come before it.
    if (width && x + advance > *width + kRounding && i > line.first) {
      if (wordBegin > line.first && widthBeforeWord > 0) {
        std::size_t next = wordBegin;
        close(next, next, widthBeforeWord);
        i = next - 1;  // the word goes to the next line whole
        continue;
      }
      // No earlier word ends on this line, so the word itself is broken and this sign opens the
      // next line.
      result.breaksWord = true;
      close(i, i, line.width);
    }
    x += advance;
    line.width = x;
  }
  // Closes an empty line too, so there is at least one, which Cut relies on when it asks for the
  // last.
  close(signs.size(), signs.size(), line.width);
  return result;
}

TextLayout::TextLayout(const std::vector<TextSign>& all, const Area& area, const Wish& wish, const Glyph& dots) {
  std::optional<float> room;
  if (wish.wrap && area.width > 0) room = area.width;
  size = wish.size;
  TextLines lines = BreakLines(all, size, room);
  if (!Fits(lines, area, size)) {
    float tooLarge = size;
    // A smallest size above the wished one must not enlarge the text.
    size = std::min(wish.minSize, wish.size);
    lines = BreakLines(all, size, room);
    if (!Fits(lines, area, size)) {
      Cut(lines, all, area, size, dots.advance * size);
    } else {
      // Here size fits, tooLarge does not, and lines belong to size; halving keeps it so. Between
      // 28 and 40, five steps leave a gap of 12 / 32 = 0.375.
      for (int i = 0; i < 5; ++i) {
        float middle = (size + tooLarge) / 2;
        TextLines attempt = BreakLines(all, middle, room);
        if (Fits(attempt, area, middle)) {
          size = middle;
          lines = std::move(attempt);
        } else {
          tooLarge = middle;
        }
      }
    }
  }
  Place(lines, all, area, wish.align, dots);
}

void TextLayout::Place(const TextLines& lines, const std::vector<TextSign>& all, const Area& area, Vec2 align,
                       const Glyph& dots) {
  const Font& font = Font::Get(false);
  float top = area.y + area.height - (area.height - lines.extent.y) * align.y;
  bounds = {area.x + (area.width - lines.extent.x) * align.x, top - lines.extent.y, lines.extent.x, lines.extent.y};
  for (const TextLine& line : lines.lines) {
    float width = line.width + (line.isCut ? dots.advance * size : 0);
    float x = area.x + (area.width - width) * align.x;
    float share = line.height / font.LineHeight();  // the size of the line's largest sign
    // Half of the leading lies below the descent. Signs of different sizes in a line share this
    // baseline.
    float baseline =
        top - line.height + (font.Descent() + (font.LineHeight() - font.Ascent() - font.Descent()) / 2) * share;
    std::uint32_t begin = line.first < all.size() ? all[line.first].begin : ~0u;
    boxes.push_back({begin, x, width, top - line.height, line.height});
    for (std::size_t i = line.first; i < line.end; ++i) {
      signs.push_back({&all[i], {x, baseline}, all[i].SizeIn(size)});
      x += all[i].Width(size);
    }
    // The null sign stands for the dots; they have no byte, so CaretAt and ByteAt pass over them.
    if (line.isCut) signs.push_back({nullptr, {x, baseline}, size});
    top -= line.height;
  }
}

// Takes the last line whose box begins at or before the byte, then the right edge of the last sign
// in it that begins before the byte.
Vec2 TextLayout::CaretAt(std::size_t byte) const {
  if (boxes.empty()) return {bounds.x, bounds.y};
  std::size_t line = boxes.size() - 1;
  while (line > 0 && (boxes[line].begin > byte)) --line;
  float x = boxes[line].x;
  for (const Placed& placed : signs) {
    if (!placed.sign || placed.sign->begin >= byte || placed.sign->begin < boxes[line].begin) continue;
    x = placed.origin.x + placed.sign->Width(size);
  }
  return {x, boxes[line].bottom};
}

std::size_t TextLayout::ByteAt(Vec2 point, std::size_t end) const {
  if (boxes.empty()) return end;
  // A point above the first line counts as in it, one below the last line as in the last.
  std::size_t line = 0;
  while (line + 1 < boxes.size() && point.y < boxes[line].bottom) ++line;
  std::size_t lineEnd = line + 1 < boxes.size() ? boxes[line + 1].begin : end;
  for (const Placed& placed : signs) {
    if (!placed.sign || placed.sign->begin < boxes[line].begin || placed.sign->begin >= lineEnd) continue;
    // The left half of a sign means the place before it: for one at 20 that is 10 wide, 24 gives
    // its own byte and 26 goes on to the next.
    if (point.x < placed.origin.x + placed.sign->Width(size) / 2) return placed.sign->begin;
  }
  // lineEnd already belongs to the next line. For "ab", a break and "cd", a point to the right of
  // "ab" gives 3 - 1 = 2, the place before the break.
  return line + 1 < boxes.size() && lineEnd > 0 ? lineEnd - 1 : end;
}

}  // namespace engine
