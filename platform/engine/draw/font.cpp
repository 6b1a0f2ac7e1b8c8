/*
 * Reads the regular and the bold font with FreeType and serves their letters in three forms:
 * measures, pictures of distances to the outline, and path strings. Measures are shares of the
 * text size, so one set serves every size; Find keeps them, and Measure adds them up with the
 * kerning. Loading a letter overwrites the last one in the face, so loading and reading happen
 * under the face's mutex. When a font file is unreadable, letters get a fixed width, and pictures
 * and paths stay empty.
 */
#include "platform/engine/draw/font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <iterator>
#include <mutex>
#include <unordered_map>

#include "platform/base/file.h"
#include "platform/base/utf8.h"
#include "platform/engine/core/frame.h"
#include "platform/engine/core/module.h"

namespace engine {
namespace {

constexpr char32_t kReplacement = 0xFFFD;

FT_Library Library() {
  static const FT_Library library = [] {
    FT_Library made = nullptr;
    FT_Init_FreeType(&made);
    return made;
  }();
  return library;
}

struct OutlineStroke {
  Vec2 from, to;
};

// A letter's outline as short straight strokes, in pixels.
std::vector<OutlineStroke> StrokesOf(FT_Outline& outline) {
  struct Pen {
    std::vector<OutlineStroke> strokes;
    Vec2 at{0};
    // FreeType gives 64 units to the pixel: 96 is 1.5.
    static Vec2 Pixels(const FT_Vector* point) { return Vec2(point->x, point->y) / 64.0f; }
    // Walks a cubic curve. At the last step u is 0, so it ends exactly on its end point and the
    // next stroke joins on; for the same reason a line, with its one step, needs no control
    // points.
    int Curve(Vec2 by, Vec2 then, Vec2 to, int steps) {
      const Vec2 from = at;
      for (int step = 1; step <= steps; ++step) {
        const float t = static_cast<float>(step) / static_cast<float>(steps), u = 1 - t;
        const Vec2 next = u * u * u * from + 3 * u * t * (u * by + t * then) + t * t * t * to;
        strokes.push_back({std::exchange(at, next), next});
      }
      return 0;
    }
  };
  constexpr int kSteps = 6;
  FT_Outline_Funcs calls{};
  // Starts a contour without a stroke. FreeType itself leads each contour back to its start, so
  // nothing is closed here.
  calls.move_to = [](const FT_Vector* to, void* pen) {
    static_cast<Pen*>(pen)->at = Pen::Pixels(to);
    return 0;
  };
  calls.line_to = [](const FT_Vector* to, void* pen) {
    return static_cast<Pen*>(pen)->Curve({}, {}, Pen::Pixels(to), 1);
  };
  calls.conic_to = [](const FT_Vector* by, const FT_Vector* to, void* given) {
    Pen& pen = *static_cast<Pen*>(given);
    // Turns a curve with one control point into one with two, each two thirds of the way to it:
    // from 0 by 3 to 6 gives 2 and 4.
    const Vec2 pull = 2.0f * Pen::Pixels(by), end = Pen::Pixels(to);
    return pen.Curve((pen.at + pull) / 3.0f, (end + pull) / 3.0f, end, kSteps);
  };
  calls.cubic_to = [](const FT_Vector* by, const FT_Vector* then, const FT_Vector* to, void* pen) {
    return static_cast<Pen*>(pen)->Curve(Pen::Pixels(by), Pen::Pixels(then), Pen::Pixels(to), kSteps);
  };
  Pen pen;
  FT_Outline_Decompose(&outline, &calls, &pen);
  return pen.strokes;
}

// One row of pixels, from a first point to the right: how far each is from the outline, and on which side. FreeType can
// do this too, but takes so long that a page with new letters stalls.
void AddDistances(const std::vector<OutlineStroke>& strokes, Vec2 first, int width,
                  std::vector<std::uint8_t>& distances) {
  constexpr float kReachPixels = Font::kReach * Font::kPixels;
  // Squared distances, so one root per pixel is enough. They start at the limit, where pixels far
  // from every stroke stay.
  std::vector<float> squares(static_cast<std::size_t>(width), kReachPixels * kReachPixels);
  std::vector<int> crossings(squares.size() + 1);
  // The first pixel at or right of x: for a row from 0.5, x = 2.2 gives 2, whose centre is 2.5.
  auto column = [&](float x) {
    return static_cast<std::size_t>(std::clamp(static_cast<int>(std::ceil(x - first.x)), 0, width));
  };
  for (const auto& [from, to] : strokes) {
    const Vec2 way = to - from, low = glm::min(from, to) - kReachPixels, high = glm::max(from, to) + kReachPixels;
    // A stroke that crosses the row is never skipped here unless it has no length, so no crossing
    // is lost; one without length would divide by zero below.
    if (first.y < low.y || first.y > high.y || way == Vec2(0)) continue;
    // An end exactly on the row counts as below it, so a corner shared by two strokes is not
    // counted twice. Level strokes never get in, which keeps way.y from being 0.
    if ((from.y <= first.y) != (to.y <= first.y)) {
      crossings[column(from.x + way.x * (first.y - from.y) / way.y)] += way.y > 0 ? 1 : -1;
    }
    const Vec2 along = way / glm::dot(way, way);
    for (std::size_t x = column(low.x), end = column(high.x); x < end; ++x) {
      const float right = first.x + static_cast<float>(x) - from.x, up = first.y - from.y;
      const float share = std::clamp(right * along.x + up * along.y, 0.0f, 1.0f);
      const float offX = right - way.x * share, offY = up - way.y * share;
      squares[x] = std::min(squares[x], offX * offX + offY * offY);
    }
  }
  int winding = 0;
  for (std::size_t x = 0; x < squares.size(); ++x) {
    // The sum of the crossings so far; other than 0 means inside, whichever way round the contour
    // runs.
    winding += crossings[x];
    // The outline lies at 128, the inside above it: half the reach inside gives 128.5 + 64, stored
    // as 192, and the full reach gives 255 or 0.
    const float distance = std::sqrt(squares[x]) / kReachPixels * (winding != 0 ? 128.0f : -128.0f);
    distances.push_back(static_cast<std::uint8_t>(std::clamp(128.5f + distance, 0.0f, 255.0f)));
  }
}

}  // namespace

struct Font::Face {
  // FreeType reads from these bytes without copying them, so they must outlast the face.
  std::string file;
  FT_Face face = nullptr;
  float unit = 0;  // one font unit, as a share of the text size
  bool bold = false;
  // Entries stay in place as the map grows, which lets Find return references.
  mutable std::unordered_map<char32_t, Glyph> glyphs;
  mutable std::mutex mutex;  // FreeType's face knows one letter at a time, and pictures with texts are read by workers

  // Without its file the font still measures, so that layouts stay whole.
  Glyph Measure(char32_t character) const {
    Glyph glyph{.advance = 0.5f, .low{}, .high{}, .character = character, .bold = bold};
    if (!face) return glyph;
    std::lock_guard lock(mutex);
    FT_UInt index = FT_Get_Char_Index(face, character);
    if (index == 0 && character != kReplacement) index = FT_Get_Char_Index(face, kReplacement);
    // Unscaled, so the metrics are in font units: 500 of 1000 per em become 0.5.
    if (FT_Load_Glyph(face, index, FT_LOAD_NO_SCALE) != 0) return glyph;
    const FT_Glyph_Metrics& metrics = face->glyph->metrics;
    glyph.advance = static_cast<float>(metrics.horiAdvance) * unit;
    // The bearing is the top edge above the baseline; less the height it gives the bottom edge,
    // negative for letters that hang below.
    glyph.low =
        Vec2(static_cast<float>(metrics.horiBearingX), static_cast<float>(metrics.horiBearingY - metrics.height)) *
        unit;
    glyph.high = glyph.low + Vec2(static_cast<float>(metrics.width), static_cast<float>(metrics.height)) * unit;
    return glyph;
  }
};

Font::Font(bool bold) : m_face(std::make_unique<Face>()) {
  m_face->bold = bold;
  auto path = EngineOptions().data / "fonts" / (bold ? "bold.ttf" : "regular.ttf");
  m_face->file = base::ReadFile(path).value_or("");
  if (FT_New_Memory_Face(Library(), reinterpret_cast<const FT_Byte*>(m_face->file.data()),
                         static_cast<FT_Long>(m_face->file.size()), 0, &m_face->face) != 0) {
    m_face->face = nullptr;
    Log(LogKind::Error, "The font " + path.string() + " cannot be read");
    return;
  }
  FT_Set_Pixel_Sizes(m_face->face, 0, kPixels);
  m_face->unit = 1.0f / static_cast<float>(m_face->face->units_per_EM);
  m_ascent = static_cast<float>(m_face->face->ascender) * m_face->unit;
  // FreeType counts the descender upwards, so it is usually negative, and m_descent positive.
  m_descent = static_cast<float>(-m_face->face->descender) * m_face->unit;
  m_lineHeight = static_cast<float>(m_face->face->height) * m_face->unit;
}

Font::~Font() {
  if (m_face->face) FT_Done_Face(m_face->face);
}

const Font& Font::Get(bool bold) {
  static const Font regular(false), heavy(true);
  return bold ? heavy : regular;
}

// Measure takes the lock itself, and one thread cannot take this mutex twice, so Find must not be
// called while holding it.
const Glyph& Font::Find(char32_t character) const {
  auto [entry, isNew] = m_face->glyphs.try_emplace(character);
  if (isNew) entry->second = m_face->Measure(character);
  return entry->second;
}

float Font::Kerning(char32_t left, char32_t right) const {
  if (!m_face->face || !FT_HAS_KERNING(m_face->face)) return 0;
  std::lock_guard lock(m_face->mutex);
  FT_Vector kerning{};
  FT_Get_Kerning(m_face->face, FT_Get_Char_Index(m_face->face, left), FT_Get_Char_Index(m_face->face, right),
                 FT_KERNING_UNSCALED, &kerning);
  return static_cast<float>(kerning.x) * m_face->unit;
}

float Font::Measure(std::string_view text) const {
  float width = 0;
  char32_t last = 0;
  while (!text.empty()) {
    char32_t character = base::TakeUtf8(text);
    if (last) width += Kerning(last, character);
    width += Find(character).advance;
    last = character;
  }
  return width;
}

Font::Shape Font::Draw(char32_t character) const {
  Shape shape;
  if (!m_face->face) return shape;
  std::lock_guard lock(m_face->mutex);
  FT_UInt index = FT_Get_Char_Index(m_face->face, character);
  if (index == 0) index = FT_Get_Char_Index(m_face->face, kReplacement);
  if (FT_Load_Glyph(m_face->face, index, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0) return shape;
  const std::vector<OutlineStroke> strokes = StrokesOf(m_face->face->glyph->outline);
  // A space has no strokes and gives an empty shape.
  if (strokes.empty()) return shape;

  Vec2 low = strokes[0].to, high = low;
  for (const OutlineStroke& stroke : strokes) {
    low = glm::min(low, stroke.to);
    high = glm::max(high, stroke.to);
  }
  const float reach = std::round(kReach * kPixels);
  // Adds a margin of the reach, on whole pixels: an outline from 2.3 to 9.6 with a reach of 4
  // gives -2 to 14, so 16 pixels.
  low = glm::floor(low) - reach;
  high = glm::ceil(high) + reach;
  shape.width = static_cast<int>(high.x - low.x);
  shape.height = static_cast<int>(high.y - low.y);
  for (int y = 0; y < shape.height; ++y) AddDistances(strokes, low + Vec2(0, y) + 0.5f, shape.width, shape.distances);
  shape.low = low / static_cast<float>(kPixels);
  shape.high = shape.low + Vec2(shape.width, shape.height) / static_cast<float>(kPixels);
  return shape;
}

// Letters stand on a baseline through the point; share says how much of the text's width lies left
// of it: 0 starts there, 0.5 centres, 1 ends there.
std::string Font::PathOf(std::string_view text, Vec2 point, float size, float share) const {
  struct Pen {
    std::string path;
    Vec2 origin;
    float unit;
    int Write(char command, std::initializer_list<const FT_Vector*> points) {
      path += command;
      for (const FT_Vector* point : points) {
        fmt::format_to(std::back_inserter(path), "{:.3f} {:.3f} ", origin.x + static_cast<float>(point->x) * unit,
                       origin.y - static_cast<float>(point->y) * unit);
      }
      return 0;
    }
  };
  Pen pen{{}, point, m_face->unit * size};
  FT_Outline_Funcs strokes{};
  strokes.move_to = [](const FT_Vector* to, void* pen) { return static_cast<Pen*>(pen)->Write('M', {to}); };
  strokes.line_to = [](const FT_Vector* to, void* pen) { return static_cast<Pen*>(pen)->Write('L', {to}); };
  strokes.conic_to = [](const FT_Vector* by, const FT_Vector* to, void* pen) {
    return static_cast<Pen*>(pen)->Write('Q', {by, to});
  };
  strokes.cubic_to = [](const FT_Vector* by, const FT_Vector* then, const FT_Vector* to, void* pen) {
    return static_cast<Pen*>(pen)->Write('C', {by, then, to});
  };
  std::lock_guard lock(m_face->mutex);
  auto forEachLetter = [&](auto&& call) {
    for (std::string_view rest = text; m_face->face && !rest.empty();) {
      FT_UInt index = FT_Get_Char_Index(m_face->face, base::TakeUtf8(rest));
      if (FT_Load_Glyph(m_face->face, index, FT_LOAD_NO_SCALE) == 0) call(*m_face->face->glyph);
    }
  };
  // The first pass only moves the start back: with x = 300, a width of 100 and a share of 0.5 it
  // becomes 250. The second then draws from there.
  forEachLetter([&](const FT_GlyphSlotRec& letter) {
    pen.origin.x -= static_cast<float>(letter.metrics.horiAdvance) * pen.unit * share;
  });
  forEachLetter([&](FT_GlyphSlotRec& letter) {
    FT_Outline_Decompose(&letter.outline, &strokes, &pen);
    pen.origin.x += static_cast<float>(letter.metrics.horiAdvance) * pen.unit;
  });
  return pen.path;
}

}  // namespace engine
