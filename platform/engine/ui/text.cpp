/*
 * Reads a text with its markup into signs, measures and lays them out, and paints them with the
 * colours, outline and shadow of its style. Text::Run() is the way in: it creates the TextRun when
 * needed and lets it compare the public fields with those it last read, so measures and layout are
 * made again only after a change. Painting and finding links both work on the resulting layout. A
 * text can also come from a term, whose translation is remembered to tell it from a text set
 * otherwise.
 */
#include "platform/engine/ui/text.h"

#include <unicode/uchar.h>

#include "platform/base/utf8.h"
#include "platform/engine/content/theme.h"
#include "platform/engine/draw/painter.h"
#include "platform/engine/services/localization.h"
#include "platform/engine/ui/text_layout.h"
#include "platform/engine/ui/touch.h"

namespace engine {
namespace {

// Until the text wakes: the style decides.
constexpr Colour kOfStyle{-1, -1, -1, -1};

// Used when no minSize is set: a text of size 40 may then shrink to 28.
constexpr float kSmallestShare = 0.7f;
constexpr float kShadowDrop = 0.06f;  // of the text size

char32_t Capital(char32_t letter) {
  return letter == U'ß' ? U'ẞ' : u_toupper(static_cast<UChar32>(letter));  // u_toupper has no single capital for it
}

void WriteInCapitals(std::vector<TextSign>& signs) {
  char32_t last = 0;
  // Kerning belongs to a pair of letters, so it is looked up again for the capitals. A sign
  // without a glyph breaks the pair, and the letter after it gets none.
  for (TextSign& sign : signs) {
    const char32_t letter = sign.glyph ? Capital(sign.glyph->character) : 0;
    if (letter) {
      const Font& font = Font::Get(sign.glyph->bold);
      sign.glyph = &font.Find(letter);
      sign.kerning = last ? font.Kerning(last, letter) : 0;
    }
    last = letter;
  }
}

// Leans to the right around the middle of a small letter, so that it keeps its place in the line.
Mat4 Slanted(Vec2 origin, float size) {
  constexpr float kSlant = 0.2f;
  Mat4 slanted(1);
  slanted[1][0] = kSlant;
  // Cancels the lean at 0.3 of the size above the base line. At size 50, a point 35 above it moves
  // 4 to the right, and the base line itself 3 to the left.
  slanted[3][0] = -kSlant * (origin.y + 0.3f * size);
  return slanted;
}

// The gradient between the corners of an area, at a point in it.
Colour ColourAt(Vec2 point, const Area& area, const std::array<Colour, 4>& corners) {
  const float x = area.width > 0 ? (point.x - area.x) / area.width : 0;
  const float y = area.height > 0 ? (point.y - area.y) / area.height : 0;
  // Corners run bottom left, top left, top right, bottom right: first across the lower and upper
  // edges, then between them.
  return Lerp(Lerp(corners[0], corners[3], x), Lerp(corners[1], corners[2], x), y);
}

Colour Faded(Colour colour, float alpha) {
  colour.a *= alpha;
  return colour;
}

}  // namespace

// The text as it was read and laid out last. Fields are public, so every use compares them with what this was made of.
class TextRun {
 public:
  void Update(const Text& owner) {
    if (m_styleName != owner.style || !m_hasStyle) {
      m_styleName = owner.style;
      m_style = Theme::Current().Style(owner.style);
      m_hasStyle = true;
      // Another style can ask for capitals while size and weight stay equal, so the comparison
      // below would not notice it.
      m_isRead = false;
    }
    float size = owner.size > 0 ? owner.size : m_style.size;
    bool bold = owner.bold || m_style.bold;
    // As long as signs.waits is set, the text is read anew at every use.
    if (m_isRead && !signs.waits && m_text == owner.text && m_size == size && m_bold == bold &&
        m_markup == owner.markup) {
      return;
    }
    m_isRead = true;
    m_text = owner.text;
    m_size = size;
    m_bold = bold;
    m_markup = owner.markup;
    signs = ReadText(m_text, m_markup, m_bold);
    if (m_style.capitals) WriteInCapitals(signs.signs);
    m_width.reset();
    m_heightWidth.reset();
    // The kept layout refers to the signs just replaced and must not be used again.
    m_layoutArea.reset();
  }

  float Width() {
    if (!m_width) m_width = BreakLines(signs.signs, m_size, std::nullopt).extent.x;
    return *m_width;
  }

  float Height(float width, bool wrap) {
    // Width 0 stands for unwrapped, so such a text is measured once, whatever its rectangle's
    // width.
    if (!wrap || width <= 0) width = 0;
    if (m_heightWidth != width) {
      m_heightWidth = width;
      m_height = BreakLines(signs.signs, m_size, width > 0 ? std::optional(width) : std::nullopt).extent.y;
    }
    return m_height;
  }

  const TextLayout& Layout(const Text& owner) {
    Area area = owner.GetRect()->Local();
    TextLayout::Wish wish{
        .size = m_size,
        .minSize = owner.minSize > 0 ? owner.minSize : m_size * kSmallestShare,
        .wrap = owner.wrap,
        .align = {static_cast<float>(owner.align) / 2, static_cast<float>(owner.vertical) / 2},
    };
    if (m_layoutArea != area || m_wish != wish) {
      m_layoutArea = area;
      m_wish = wish;
      m_layout = TextLayout(signs.signs, area, wish, Dots());
    }
    return m_layout;
  }

  const Glyph& Dots() const { return Font::Get(m_bold).Find(U'…'); }
  const TextStyle& Style() const { return m_style; }
  float Size() const { return m_size; }

  TextSigns signs;
  Colour styleColour = kOfStyle;  // as the text took it over

 private:
  std::string m_styleName, m_text;
  TextStyle m_style;
  float m_size = 0;
  bool m_hasStyle = false, m_isRead = false, m_bold = false, m_markup = false;

  std::optional<float> m_width, m_heightWidth;
  float m_height = 0;
  std::optional<Area> m_layoutArea;
  TextLayout::Wish m_wish;
  TextLayout m_layout;
};

// Equal to the run's first styleColour, so TakeStyleColour() replaces it at waking, while a colour
// set before then stays.
Text::Text() { colour = kOfStyle; }
Text::~Text() = default;

const bool Text::s_known = AddType<Text>("Text");

void Text::Describe(Fields& fields) {
  Graphic::Describe(fields);
  fields("text, Term, style, size, minSize, bold, wrap, markup, align, vertical, outline, gradient, translation", text,
         m_term, style, size, minSize, bold, wrap, markup, align, vertical, outline, gradient, m_translation);
}

// A text that still has its style's colour follows the style.
void Text::TakeStyleColour() {
  Colour wanted = Run().Style().colour;
  Colour& taken = m_run->styleColour;
  if (wanted == taken) return;
  // When the style goes from white to red, a white text turns red and a blue one stays blue.
  if (colour == taken) colour = wanted;
  taken = wanted;
}

void Text::OnWake() {
  TakeStyleColour();
  if (!m_term.empty() && text.empty()) SetTerm(m_term);
}

// A template keeps the term alone: its copies show it in the language of their time.
void Text::SetTerm(std::string term) {
  m_term = std::move(term);
  // Both get the same value, so that RenewTerm() can later see whether the text was replaced.
  // Outside a scene both stay empty, and OnWake() fills them in.
  text = m_translation = GetObject().InScene() && !m_term.empty() ? Localization::Show(m_term) : "";
}

void Text::RenewTerm() {
  if (!m_term.empty() && (text == m_translation || text.empty())) SetTerm(m_term);
}

std::string Text::Plain() const {
  std::string plain;
  for (const TextSign& sign : Run().signs.signs) {
    const std::string_view rest = std::string_view(text).substr(sign.begin);
    // Cut from the source text and not taken from the glyph, so a style with capitals does not
    // change the letters. Breaks become spaces, pictures are left out.
    if (!sign.isPicture) plain += sign.IsBreak() ? " " : rest.substr(0, base::Utf8Length(rest));
  }
  return plain;
}

TextRun& Text::Run() const {
  if (!m_run) m_run = std::make_unique<TextRun>();
  // Can replace signs and layout when a field has changed, so a reference from an earlier call
  // must not be kept across such a change.
  m_run->Update(*this);
  return *m_run;
}

float Text::PreferredWidth() const { return Run().Width(); }
// Depends on the present width when wrapping, so the width has to be settled first.
float Text::PreferredHeight() const { return Run().Height(GetRect()->Width(), wrap); }
LayoutSize Text::SizeOn(int axis) const { return {0, axis == 0 ? PreferredWidth() : PreferredHeight(), 0}; }
const TextLayout& Text::Layout() const { return Run().Layout(*this); }
float Text::FullSize() const { return Run().Size(); }

std::optional<std::string> Text::LinkAt(Vec2 pixels, const Camera* camera) const {
  auto point = MeetPlane(RayThrough(pixels, camera), GetObject());
  if (!point) return std::nullopt;
  for (const TextLayout::Placed& placed : Layout().signs) {
    if (!placed.sign || placed.sign->link < 0) continue;
    Vec2 from = *point - placed.origin;
    // The touched box reaches from the sign's origin over its width, and at size 40 from 12 below
    // the base line to 40 above.
    if (from.x >= 0 && from.x < placed.sign->Width(m_run->Layout(*this).size) && from.y >= -0.3f * placed.size &&
        from.y < placed.size) {
      return m_run->signs.links[static_cast<std::size_t>(placed.sign->link)];
    }
  }
  return std::nullopt;
}

void Text::Paint(Painter& painter, Colour shown) const {
  const TextLayout& layout = Layout();
  // Letters that markup has made higher than the whole rectangle must not cover what lies around it.
  const Area area = GetRect()->Local();
  // A little overhang is allowed: with height 50 and size 40 the limit is max(50, 60) * 1.25 = 75.
  // A rectangle without height never clips.
  const bool isTooHigh = area.height > 0 && layout.bounds.height > std::max(area.height, 1.5f * layout.size) * 1.25f;
  if (isTooHigh) painter.PushClip(area);
  Look look = Look::Of(material.get());
  // The text's own outline goes before the style's; with neither, the look of the material stays
  // as it is.
  if (auto edge = outline ? outline : m_run->Style().outline) look.outline = edge;
  painter.SetLook(look);

  auto plain = [](Colour colour) { return Painter::Colours{colour, colour, colour, colour}; };
  auto colours = [&](const Glyph& glyph, Vec2 origin, float size, const TextSign* sign) {
    // A colour from markup wins over the gradient and takes only the transparency of the whole.
    if (sign && sign->colour) return plain(Faded(*sign->colour, shown.a));
    if (!gradient) return plain(shown);
    // The corners of the letter are placed within the bounds of the whole text, so the gradient
    // runs across all of it and does not start anew in each letter.
    const Vec2 low = origin + glyph.low * size, high = origin + glyph.high * size;
    auto at = [&](float x, float y) {
      const Colour mixed = ColourAt({x, y}, layout.bounds, *gradient);
      return Colour{mixed.r * shown.r, mixed.g * shown.g, mixed.b * shown.b, mixed.a * shown.a};
    };
    return Painter::Colours{at(low.x, low.y), at(low.x, high.y), at(high.x, high.y), at(high.x, low.y)};
  };

  const Mat4 plane = painter.Plane();
  const TextStyle& ofStyle = m_run->Style();
  auto paintLetters = [&](Painter::Pass pass, std::optional<Colour> shadow) {
    for (const TextLayout::Placed& placed : layout.signs) {
      const TextSign* sign = placed.sign;
      if (sign && (sign->isBlank || sign->isPicture)) continue;
      // A place without a sign stands for the dots.
      const Glyph& glyph = sign ? *sign->glyph : m_run->Dots();
      const Vec2 origin = placed.origin + Vec2(sign ? sign->kerning : 0, shadow ? -kShadowDrop : 0) * placed.size;
      const bool isItalic = ofStyle.italic || (sign && sign->italic);
      painter.SetPlane(isItalic ? plane * Slanted(origin, placed.size) : plane);
      painter.Letter(glyph, origin, placed.size, shadow ? plain(*shadow) : colours(glyph, origin, placed.size, sign),
                     pass);
    }
    painter.SetPlane(plane);
  };
  // Below dark letters a shadow would only blur them.
  if (ofStyle.shadow && std::max({shown.r, shown.g, shown.b}) > 0.5f) {
    // Painted first, so it lies beneath. With an outline the shadow uses that pass, to match the
    // outlined letter.
    paintLetters(look.outline ? Painter::Pass::Outline : Painter::Pass::Face, Faded(*ofStyle.shadow, shown.a));
  }
  // All letters go through one pass before the next begins, so an earlier pass of one letter
  // cannot cover a later pass of its neighbour.
  for (Painter::Pass pass : painter.Passes()) paintLetters(pass, std::nullopt);
  painter.SetLook({});
  for (const TextLayout::Placed& placed : layout.signs) {
    if (!placed.sign || !placed.sign->sprite) continue;
    // Pictures stand a little below the base line: at size 40, from 6 below to 34 above. White
    // keeps their own colours, and only the transparency follows the text.
    Area over{placed.origin.x, placed.origin.y - 0.15f * placed.size, placed.sign->Width(layout.size), placed.size};
    painter.Picture(*placed.sign->sprite, over, {1, 1, 1, shown.a});
  }
  if (isTooHigh) painter.PopClip();
}

}  // namespace engine
