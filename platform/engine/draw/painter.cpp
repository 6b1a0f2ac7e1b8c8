/*
 * Turns pictures, bordered and partly filled ones, triangles and letters into one list of corners
 * and indices, split into runs by texture page. Each of them finds its place on a page, moves its
 * corners through m_plane into the world and ends in Polygon, which cuts them by the clips and
 * appends them. Flush hands the whole list to Graphics::DrawFlat and empties it; the order of
 * calls is the order of drawing. When the pages are full, the list is flushed before they are
 * cleared, because its corners refer to places on them. The end of the file lists the canvases to
 * paint, in sorting order.
 */
#include "platform/engine/draw/painter.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "platform/base/utf8.h"
#include "platform/engine/draw/graphics.h"

namespace engine {
namespace {

// Kinds of the flat shader.
constexpr std::uint8_t kLetter = 3;

// Distances in a letter's shape: 128 on the outline, 0 at Font::kReach outside.
std::uint8_t DistanceOutside(float share) {
  // Half the reach outside gives 64. Widths near or beyond the full reach stop at 6, so the result
  // stays above the 0 that fills the rest of the shape.
  return static_cast<std::uint8_t>(std::clamp(128 * (1 - share / Font::kReach), 6.0f, 128.0f));
}

// As the middle of a border is, which would cost as much to draw as the panel inside it.
bool IsClear(const Texture* texture, const Area& part) {
  // No texture means a plain area, which is visible.
  if (!texture) return false;
  const engine::Picture& picture = texture->Pixels();
  const IVec2 low = glm::max(IVec2(part.x, part.y), IVec2(0));
  const IVec2 high = glm::min(IVec2(part.x + part.width, part.y + part.height), IVec2(picture.width, picture.height));
  for (int y = low.y; y < high.y; ++y) {
    for (int x = low.x; x < high.x; ++x) {
      if (picture.At(x, y)[3] != 0) return false;
    }
  }
  // A part without pixels does not count as clear. The loops stop at the first pixel with any
  // alpha, so the full search is paid for clear parts alone.
  return low.x < high.x && low.y < high.y;
}

// Whether all corners lie beyond one edge of the screen.
bool IsOffScreen(const Mat4& toScreen, const std::array<Vec3, 4>& corners) {
  // One flag for each edge: right, left, top, bottom. It survives only if every corner lies beyond
  // that same edge, so a picture larger than the screen, with corners beyond different edges, is
  // kept.
  glm::bvec4 beyond(true);
  for (const Vec3& corner : corners) {
    const Vec4 at = toScreen * Vec4(corner, 1);
    beyond = beyond && glm::greaterThan(Vec4(at.x, -at.x, at.y, -at.y), Vec4(at.w));
  }
  return glm::any(beyond);
}

// Whether each corner lies at the screen's own one or beyond it. They stand in a picture's order.
bool FillsScreen(const Mat4& toScreen, const std::array<Vec3, 4>& corners) {
  constexpr std::array<Vec2, 4> kScreen{{{-1, -1}, {-1, 1}, {1, 1}, {1, -1}}};
  constexpr float kInexact = 0.99999f;
  for (std::size_t i = 0; i < corners.size(); ++i) {
    const Vec4 at = toScreen * Vec4(corners[i], 1);
    // Multiplying by the screen's corner makes both signs one test, and comparing with w saves the
    // division. The factor just below 1 forgives rounding; a corner at or behind the viewer fails.
    if (at.w <= 0 || glm::any(glm::lessThan(Vec2(at) * kScreen[i], Vec2(at.w * kInexact)))) return false;
  }
  return true;
}

// Rounds to the nearest step and limits what lies outside 0 to 1: 0.5 becomes 128.
std::uint8_t ToByte(float share) { return static_cast<std::uint8_t>(std::clamp(share, 0.0f, 1.0f) * 255 + 0.5f); }

}  // namespace

// Collects what the flat shader needs from a material and a renderer's block. Each value is looked
// up by itself, first in the block, then in the material, so a block may replace the colour and
// leave the outline alone.
Look Look::Of(const Material* material, const ShaderValues* block) {
  static const int kColour = ShaderValues::IdOf("_Color"), kTint = ShaderValues::IdOf("_TintColor"),
                   kFace = ShaderValues::IdOf("_FaceColor"), kOutline = ShaderValues::IdOf("_OutlineColor"),
                   kGlow = ShaderValues::IdOf("_GlowColor"), kWidth = ShaderValues::IdOf("_OutlineWidth");
  auto find = [&](int id) {
    const Vec4* value = block ? block->FindVector(id) : nullptr;
    return value || !material ? value : material->FindVector(id);
  };
  auto colour = [&](int id) -> std::optional<Colour> {
    const Vec4* value = find(id);
    return value ? std::optional(Colour{value->r, value->g, value->b, value->a}) : std::nullopt;
  };
  Look look;
  look.tint = colour(kColour).value_or(Colour{});
  // Without a material only the block's colour counts.
  if (!material) return look;
  // The shader's name chooses the kind; a name not listed here keeps the default one with the
  // plain tint.
  if (material->shader == "additive") {
    look.kind = Kind::Additive;
    look.tint = colour(kTint).value_or(look.tint);
  } else if (material->shader == "grey") {
    look.kind = Kind::Grey;
  } else if (material->shader == "text") {
    look.tint = colour(kFace).value_or(look.tint);
    look.outline = colour(kOutline);
    look.glow = colour(kGlow);
    // The width is the first part of the vector. Without one the default width of Look stays.
    if (const Vec4* width = find(kWidth)) look.outlineWidth = width->x;
  }
  return look;
}

// --- from shapes to triangles

void Painter::PushClip(const Area& area) { m_clips.push_back({glm::inverse(m_plane), area}); }

// What has been drawn so far leaves the pages first, since clearing them moves everything.
const PagePlace& Painter::PlaceOf(const Texture* texture) {
  Graphics& graphics = *Graphics::Get();
  auto find = [&] { return texture ? graphics.PlaceOf(*texture) : graphics.Pages().Plain(); };
  const PagePlace* place = find();
  if (place) return *place;
  Flush();
  graphics.Pages().Clear();
  // The second search must succeed, so a texture has to fit on empty pages. The place holds until
  // the pages are cleared again; callers use it before they ask for another.
  return *find();
}

Vec4 Painter::Tinted(const Colour& colour) const {
  return {colour.r * m_look.tint.r, colour.g * m_look.tint.g, colour.b * m_look.tint.b, colour.a * m_look.tint.a};
}

// The first byte is the kind; the others matter to letters, which fill in their own.
Painter::Bytes Painter::LookBytes() const { return {static_cast<std::uint8_t>(m_look.kind), 0, 0, 0}; }

// One side after the other; what lies beyond it goes, and new corners stand where the rim crosses it.
void Painter::Cut(std::vector<Point>& points, const Clip& clip) const {
  // The area is measured in the plane that was set when the clip was pushed, whatever the plane is
  // now.
  Vec2 low(clip.area.x, clip.area.y), high = low + Vec2(clip.area.width, clip.area.height);
  std::vector<Point> kept;
  for (int side = 0; side < 4; ++side) {
    // Sides 0 and 1 are the low and high x, 2 and 3 the low and high y.
    int axis = side / 2;
    auto inside = [&](const Point& point) {
      float at = (clip.fromWorld * Vec4(point.position, 1))[axis];
      // How far the point lies inside this side, negative outside.
      return side % 2 == 0 ? at - low[axis] : high[axis] - at;
    };
    kept.clear();
    for (std::size_t i = 0; i < points.size(); ++i) {
      const Point &from = points[i], &to = points[(i + 1) % points.size()];
      float a = inside(from), b = inside(to);
      if (a >= 0) kept.push_back(from);
      if ((a >= 0) == (b >= 0)) continue;
      // Where the edge crosses the side: 3 inside and 1 outside gives 3 / 4 of the way. The signs
      // differ here, so the divisor is not zero. Place and colour are mixed by the same share, so
      // picture and gradient do not shift.
      float share = a / (a - b);
      kept.push_back({from.position + (to.position - from.position) * share,
                      from.place + (to.place - from.place) * share, from.colour + (to.colour - from.colour) * share});
    }
    // The next side cuts what this one left.
    points.swap(kept);
    if (points.empty()) return;
  }
}

// Positions are the world's, places pixels of the picture. The corners stand in their order round it.
void Painter::Polygon(const PagePlace& place, Bytes look, std::span<const Point> points) {
  if (!m_clips.empty()) {
    // The cut works on a copy in a member, whose memory is used again for the next polygon. The
    // clips apply one after the other, so what remains lies inside all of them.
    m_cut.assign(points.begin(), points.end());
    for (const Clip& clip : m_clips) Cut(m_cut, clip);
    points = m_cut;
  }
  // Cut away entirely, or nothing with a surface.
  if (points.size() < 3) return;

  auto first = static_cast<std::uint32_t>(m_corners.size());
  for (const Point& point : points) {
    m_corners.push_back(
        {point.position,
         place.start + point.place * place.pixel,
         {ToByte(point.colour.r), ToByte(point.colour.g), ToByte(point.colour.b), ToByte(point.colour.a)},
         look});
  }
  // A run is extended only while the page stays the same. Runs are not gathered by page, since
  // that would change what lies on top; alternating pages therefore cost a draw call each time.
  if (m_runs.empty() || m_runs.back().page != place.page) {
    m_runs.push_back({place.page, static_cast<int>(m_triangles.size()), 0});
  }
  // A fan from the first corner, which needs a convex outline: five corners give 0 1 2, 0 2 3 and
  // 0 3 4. Cutting a convex shape by straight sides keeps it convex.
  for (std::uint32_t i = 2; i < points.size(); ++i) {
    m_triangles.insert(m_triangles.end(), {first, first + i - 1, first + i});
    m_runs.back().count += 3;
  }
}

void Painter::Flush() {
  // Everything gathered is drawn with m_state as it is now, so the state must not change between
  // adding and flushing. Without graphics the list is just dropped.
  if (Graphics* graphics = Graphics::Get()) graphics->DrawFlat(m_corners, m_triangles, m_runs, m_state);
  Forget();
}

void Painter::Forget() {
  m_corners.clear();
  m_triangles.clear();
  m_runs.clear();
}

void Painter::Triangles(const Texture* texture, std::span<const Corner> corners,
                        std::span<const std::uint16_t> triangles) {
  const PagePlace& place = PlaceOf(texture);
  // Corners give places as shares of the picture, Polygon wants pixels.
  Vec2 size = texture ? Vec2(texture->Width(), texture->Height()) : Vec2(1);
  // Indices left over after the last full three are ignored. Each triangle goes its own way
  // through the clips and shares no corners with its neighbours.
  for (std::size_t i = 0; i + 2 < triangles.size(); i += 3) {
    std::array<Point, 3> points;
    for (std::size_t j = 0; j < 3; ++j) {
      const Corner& corner = corners[triangles[i + j]];
      points[j] = {Vec3(m_plane * Vec4(corner.position, 1)), corner.place * size, Tinted(corner.colour)};
    }
    Polygon(place, LookBytes(), points);
  }
}

// --- pictures

void Painter::Picture(const Texture* texture, const Area& part, const Area& over, const Colours& colours) {
  if (over.width == 0 || over.height == 0) return;
  // The first two columns of the plane are its directions, so the area's sides can be added up
  // instead of transforming all four corners.
  Vec3 low(m_plane * Vec4(over.x, over.y, 0, 1)), right(m_plane[0] * over.width), up(m_plane[1] * over.height);
  const std::array<Vec3, 4> corners{low, low + up, low + up + right, low + right};
  // Before it takes room on a page: most of a long list is never seen.
  if (IsOffScreen(m_state.toScreen, corners)) return;
  const PagePlace& place = PlaceOf(texture);
  Vec2 from(part.x, part.y), size(part.width, part.height);
  // Order of corners and colours: lower left, upper left, upper right, lower right. FillsScreen
  // relies on it.
  std::array<Point, 4> points{{{corners[0], from, Tinted(colours[0])},
                               {corners[1], from + Vec2(0, size.y), Tinted(colours[1])},
                               {corners[2], from + size, Tinted(colours[2])},
                               {corners[3], from + Vec2(size.x, 0), Tinted(colours[3])}}};
  // Nobody sees what lies below a page that fills the window. Without a graphics card it would take most of the frame.
  const bool hides = place.isOpaque && m_look.kind != Look::Kind::Additive && m_clips.empty() && !m_state.depthTest &&
                     std::ranges::all_of(points, [](const Point& point) { return point.colour.a >= 1; });
  // Must stand between PlaceOf, which may flush, and Polygon, which adds the page itself. It drops
  // what is still waiting, not what has been flushed.
  if (hides && FillsScreen(m_state.toScreen, corners)) Forget();
  Polygon(place, LookBytes(), points);
}

void Painter::Picture(const Sprite& sprite, const Area& over, Colour colour) {
  Picture(sprite.texture.get(), sprite.part, over, {colour, colour, colour, colour});
}

void Painter::NinePart(const Sprite& sprite, const Area& over, Colour colour, float borderScale) {
  if (sprite.border == Vec4(0)) return Picture(sprite, over, colour);
  // Borders that do not fit beside one another shrink together.
  Vec4 border = sprite.border * borderScale;
  // The border holds left, bottom, right and top. Two of 20 on a width of 30 shrink by 0.75 to 15
  // each, and the heights shrink along, so corners keep their proportions.
  float width = border.x + border.z, height = border.y + border.w;
  float shrink = std::min(
      {1.0f, width > over.width ? over.width / width : 1.0f, height > over.height ? over.height / height : 1.0f});
  border *= shrink;
  const Area& part = sprite.part;
  // The picture is cut at the unscaled borders; only the target below uses the scaled and shrunken
  // ones.
  std::array<float, 4> fromX{part.x, part.x + sprite.border.x, part.x + part.width - sprite.border.z,
                             part.x + part.width};
  std::array<float, 4> fromY{part.y, part.y + sprite.border.y, part.y + part.height - sprite.border.w,
                             part.y + part.height};
  std::array<float, 4> toX{over.x, over.x + border.x, over.x + over.width - border.z, over.x + over.width};
  std::array<float, 4> toY{over.y, over.y + border.y, over.y + over.height - border.w, over.y + over.height};
  for (std::size_t y = 0; y < 3; ++y) {
    for (std::size_t x = 0; x < 3; ++x) {
      const Area from{fromX[x], fromY[y], fromX[x + 1] - fromX[x], fromY[y + 1] - fromY[y]};
      // The search through the pixels is made for the middle alone. Parts without width or height
      // are dropped by Picture.
      if (x == 1 && y == 1 && IsClear(sprite.texture.get(), from)) continue;
      Picture(sprite.texture.get(), from, {toX[x], toY[y], toX[x + 1] - toX[x], toY[y + 1] - toY[y]},
              {colour, colour, colour, colour});
    }
  }
}

void Painter::Filled(const Sprite& sprite, const Area& over, Colour colour, Fill fill, float amount) {
  amount = std::clamp(amount, 0.0f, 1.0f);
  if (amount == 0) return;
  // A full circle is the whole picture, and its share stays 1 both ways. The others cut picture
  // and target alike: horizontally, 0.25 shows the left quarter unsqueezed.
  if (fill != Fill::Radial360 || amount == 1) {
    Vec2 share = fill == Fill::Horizontal ? Vec2(amount, 1) : fill == Fill::Vertical ? Vec2(1, amount) : Vec2(1);
    return Picture(sprite.texture.get(),
                   {sprite.part.x, sprite.part.y, sprite.part.width * share.x, sprite.part.height * share.y},
                   {over.x, over.y, over.width * share.x, over.height * share.y}, {colour, colour, colour, colour});
  }
  // From the top over the corners to where the hand points.
  auto onRim = [](float turn) {
    // Turns count clockwise from the top: 0 points up, 0.25 to the right.
    float angle = turn * 2 * std::numbers::pi_v<float>;
    Vec2 way(std::sin(angle), std::cos(angle));
    // Dividing by the longer part moves the point from the circle to the square's edge; 0.125
    // lands on the corner (1, 1).
    return Vec2(0.5f) + way * 0.5f / std::max(std::abs(way.x), std::abs(way.y));
  };
  std::vector<Vec2> rim{{0.5f, 1}};
  // Corners the hand has passed become points of the rim, or the edge would cut across them. For
  // 0.5 the rim is top, upper right, lower right and bottom: three triangles round the middle.
  for (float corner : {0.125f, 0.375f, 0.625f, 0.875f}) {
    if (corner < amount) rim.push_back(onRim(corner));
  }
  rim.push_back(onRim(amount));

  const PagePlace& place = PlaceOf(sprite.texture.get());
  auto at = [&](Vec2 share) {
    return Point{Vec3(m_plane * Vec4(over.x + over.width * share.x, over.y + over.height * share.y, 0, 1)),
                 Vec2(sprite.part.x, sprite.part.y) + Vec2(sprite.part.width, sprite.part.height) * share,
                 Tinted(colour)};
  };
  for (std::size_t i = 1; i < rim.size(); ++i) {
    Polygon(place, LookBytes(), std::array{at(Vec2(0.5f)), at(rim[i - 1]), at(rim[i])});
  }
}

// --- letters

std::span<const Painter::Pass> Painter::Passes() const {
  // From back to front. Glow and face without the outline are no unbroken part of this list, hence
  // the second one.
  static constexpr std::array kAll{Pass::Glow, Pass::Outline, Pass::Face};
  static constexpr std::array kGlowing{Pass::Glow, Pass::Face};
  if (m_look.glow && !m_look.outline) return kGlowing;
  return std::span(kAll).subspan(m_look.glow ? 0 : m_look.outline ? 1 : 2);
}

void Painter::Letter(const Glyph& glyph, Vec2 origin, float size, const Colours& colours, Pass pass) {
  // Blanks have no shape and take no room on a page.
  if (glyph.low == glyph.high) return;
  TexturePages& pages = Graphics::Get()->Pages();
  const LetterPlace* place = pages.Find(glyph);
  // As in PlaceOf: flush, clear, search again. This can happen in the middle of a line, and the
  // letters before it are already drawn then.
  if (!place) {
    Flush();
    pages.Clear();
    place = pages.Find(glyph);
  }

  std::array<Vec4, 4> tints;
  // The second byte is the distance at which the letter ends; 128 is the outline itself.
  Bytes look{kLetter, 128, 0, 0};
  for (std::size_t i = 0; i < 4; ++i) {
    tints[i] = Tinted(colours[i]);
    if (pass == Pass::Face) continue;
    const Colour& colour = pass == Pass::Outline ? *m_look.outline : *m_look.glow;
    // Outline and glow bring their own colour but take the letter's alpha along, so all fade
    // together.
    tints[i] = {colour.r, colour.g, colour.b, colour.a * tints[i].a};
  }
  if (pass == Pass::Outline) look[1] = DistanceOutside(m_look.outlineWidth);
  if (pass == Pass::Glow) {
    look[1] = 64;
    look[2] = 60;
  }

  // The shape reaches over the letter on all sides.
  Vec2 low = origin + place->low * size, high = origin + place->high * size, pixels = place->size;
  Vec3 corner(m_plane * Vec4(low, 0, 1)), right(m_plane[0] * (high.x - low.x)), up(m_plane[1] * (high.y - low.y));
  std::array<Point, 4> points{{{corner, {0, 0}, tints[0]},
                               {corner + up, {0, pixels.y}, tints[1]},
                               {corner + up + right, pixels, tints[2]},
                               {corner + right, {pixels.x, 0}, tints[3]}}};
  Polygon(*place, look, points);
}

void Painter::Line(std::string_view text, Vec2 origin, float size, Colour colour, bool bold) {
  const Font& font = Font::Get(bold);
  // The whole line is drawn once for each pass, so the glow or outline of one letter does not
  // cover the face of the one before it.
  for (Pass pass : Passes()) {
    Vec2 at = origin;
    char32_t last = 0;
    for (std::string_view rest = text; !rest.empty();) {
      char32_t character = base::TakeUtf8(rest);
      // Kerning belongs to a pair, so it is added before the second letter; last is 0 at the start
      // of the line. Like the advance it is a share of the text size.
      if (last) at.x += font.Kerning(last, character) * size;
      const Glyph& glyph = font.Find(character);
      Letter(glyph, at, size, {colour, colour, colour, colour}, pass);
      at.x += glyph.advance * size;
      last = character;
    }
  }
}

// --- canvases

static std::function<void(std::vector<PaintedCanvas>&)>& CanvasSource() {
  // One source for the whole program, empty until SetCanvasSource is called; a later call replaces
  // it.
  static std::function<void(std::vector<PaintedCanvas>&)> source;
  return source;
}

void SetCanvasSource(std::function<void(std::vector<PaintedCanvas>&)> list) { CanvasSource() = std::move(list); }

std::vector<PaintedCanvas> ListCanvases(PaintedCanvas::On on, const Camera* camera) {
  std::vector<PaintedCanvas> canvases;
  if (CanvasSource()) CanvasSource()(canvases);
  std::erase_if(canvases, [&](const PaintedCanvas& canvas) {
    // The camera is compared only for canvases that belong to one; for the others the argument is
    // ignored.
    return canvas.on != on || (on == PaintedCanvas::On::Camera && canvas.camera != camera);
  });
  // The layer decides before the order: layer 0 with order 9 comes before layer 1 with order 0.
  // Equal ones keep the order in which the source listed them.
  std::ranges::stable_sort(canvases, [](const PaintedCanvas& a, const PaintedCanvas& b) {
    return std::pair(a.sortingLayer, a.sortingOrder) < std::pair(b.sortingLayer, b.sortingOrder);
  });
  return canvases;
}

}  // namespace engine
