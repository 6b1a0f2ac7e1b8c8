#include "platform/engine/draw/font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_MODULE_H
#include FT_OUTLINE_H

#include <fmt/format.h>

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
    FT_Int reach = static_cast<FT_Int>(Font::kPixels * Font::kReach + 0.5f);
    FT_Property_Set(made, "bsdf", "spread", &reach);
    return made;
  }();
  return library;
}

}  // namespace

struct Font::Face {
  std::string file;
  FT_Face face = nullptr;
  float unit = 0;  // one font unit, as a share of the text size
  bool bold = false;
  mutable std::unordered_map<char32_t, Glyph> glyphs;
  mutable std::mutex mutex;  // FreeType's face knows one letter at a time, and pictures with texts are read by workers

  // Without its file the font still measures, so that layouts stay whole.
  Glyph Measure(char32_t character) const {
    Glyph glyph{.advance = 0.5f, .low{}, .high{}, .character = character, .bold = bold};
    if (!face) return glyph;
    std::lock_guard lock(mutex);
    FT_UInt index = FT_Get_Char_Index(face, character);
    if (index == 0 && character != kReplacement) index = FT_Get_Char_Index(face, kReplacement);
    if (FT_Load_Glyph(face, index, FT_LOAD_NO_SCALE) != 0) return glyph;
    const FT_Glyph_Metrics& metrics = face->glyph->metrics;
    glyph.advance = static_cast<float>(metrics.horiAdvance) * unit;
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
  // Distances to a rendered letter take a fraction of the time that those to its curves do.
  if (FT_Load_Glyph(m_face->face, index, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP | FT_LOAD_RENDER) != 0 ||
      FT_Render_Glyph(m_face->face->glyph, FT_RENDER_MODE_SDF) != 0) {
    return shape;
  }
  const FT_GlyphSlot slot = m_face->face->glyph;
  const FT_Bitmap& bitmap = slot->bitmap;
  shape.width = static_cast<int>(bitmap.width);
  shape.height = static_cast<int>(bitmap.rows);
  for (int y = shape.height - 1; y >= 0; --y) {
    const unsigned char* row = bitmap.buffer + y * bitmap.pitch;
    shape.distances.insert(shape.distances.end(), row, row + shape.width);
  }
  shape.low = Vec2(slot->bitmap_left, slot->bitmap_top - shape.height) / static_cast<float>(kPixels);
  shape.high = shape.low + Vec2(shape.width, shape.height) / static_cast<float>(kPixels);
  return shape;
}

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
