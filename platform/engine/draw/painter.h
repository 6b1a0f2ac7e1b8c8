#pragma once
// Draws flat things (pictures, texts, lines) one over the other in the order in which they come, and puts neighbours
// into one draw call. Canvases and the flat renderers of the world draw with it.

#include <array>
#include <functional>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "platform/engine/draw/assets.h"
#include "platform/engine/draw/font.h"

namespace engine {

class Camera;
struct Fog;
struct PagePlace;

// How shapes look; made from a material by its shader: "sprite", "additive", "grey", "text".
struct Look {
  enum class Kind { Normal, Additive, Grey };
  Kind kind = Kind::Normal;
  Colour tint;
  // Of texts. Widths are shares of the text size, at most Font::kReach.
  std::optional<Colour> outline, glow;
  float outlineWidth = 0.06f;

  // Null: the normal look. What is set in the block goes before the material.
  static Look Of(const Material* material, const ShaderValues* block = nullptr);
};

// How what is drawn gets onto the screen. For drawing.
struct ViewState {
  Mat4 toScreen{1};
  Vec3 sun{0, 1, 0};  // the way to it
  bool depthTest = false;
  const Fog* fog = nullptr;
};
struct FlatCorner {
  Vec3 position;
  Vec2 place;
  std::array<std::uint8_t, 4> colour, look;  // look: see the shader
};
struct FlatRun {  // triangles of one page
  unsigned page;
  int first, count;
};

class Painter {
 public:
  // Shapes are given in x and y of a plane: a rectangle's own space, or an object's.
  void SetPlane(const Mat4& toWorld) { m_plane = toWorld; }
  const Mat4& Plane() const { return m_plane; }
  void SetLook(const Look& look) { m_look = look; }

  // Cuts off what lies outside of the area, in the plane as it is now. Several hold together.
  void PushClip(const Area& area);
  void PopClip() { m_clips.pop_back(); }

  // Corners: bottom left, top left, top right, bottom right.
  using Colours = std::array<Colour, 4>;

  // A part of a picture, in pixels, over an area. Without a texture a plain area.
  void Picture(const Texture* texture, const Area& part, const Area& over, const Colours& colours);
  void Picture(const Sprite& sprite, const Area& over, Colour colour = {});
  // Keeps the sprite's border unstretched; a border pixel is borderScale units wide.
  void NinePart(const Sprite& sprite, const Area& over, Colour colour = {}, float borderScale = 1);
  enum class Fill { Horizontal, Vertical, Radial360 };  // from the left, from below, from the top clockwise
  void Filled(const Sprite& sprite, const Area& over, Colour colour, Fill fill, float amount);

  // One letter with its origin at a point. Draw a text once for each of its passes,
  // so that no letter's outline covers its neighbour.
  enum class Pass { Glow, Outline, Face };
  std::span<const Pass> Passes() const;
  void Letter(const Glyph& glyph, Vec2 origin, float size, const Colours& colours, Pass pass = Pass::Face);

  // A line of text in all its passes, from its left end on the baseline.
  void Line(std::string_view text, Vec2 origin, float size, Colour colour = {}, bool bold = false);

  // Any flat shape. Places in the texture are shares of it; triangles are threes of corners.
  struct Corner {
    Vec3 position;  // in the plane's space
    Vec2 place{0};
    Colour colour{};
  };
  void Triangles(const Texture* texture, std::span<const Corner> corners, std::span<const std::uint16_t> triangles);

  // For drawing: what is painted between the two goes onto the active target.
  void Begin(const ViewState& state) { m_state = state; }
  void Flush();

 private:
  struct Clip {
    Mat4 fromWorld;
    Area area;
  };
  struct Point {  // of a polygon on its way to the screen
    Vec3 position;
    Vec2 place;
    Vec4 colour;
  };
  using Bytes = std::array<std::uint8_t, 4>;

  const PagePlace& PlaceOf(const Texture* texture);
  Vec4 Tinted(const Colour& colour) const;
  Bytes LookBytes() const;
  void Forget();  // what has been painted since the last Flush
  void Polygon(const PagePlace& place, Bytes look, std::span<const Point> points);
  void Cut(std::vector<Point>& points, const Clip& clip) const;

  Mat4 m_plane{1};
  Look m_look;
  std::vector<Clip> m_clips;
  ViewState m_state;
  std::vector<FlatCorner> m_corners;
  std::vector<std::uint32_t> m_triangles;
  std::vector<FlatRun> m_runs;
  std::vector<Point> m_cut;  // kept for its memory
};

// A canvas, or an inner canvas with an order of its own, as drawing sees it.
struct PaintedCanvas {
  enum class On { Screen, Camera, World };  // over everything in pixels; over its camera's picture; in the world
  On on = On::Screen;
  const Camera* camera = nullptr;  // of On::Camera
  const Object* object = nullptr;  // its layer decides which cameras see it, its place how far away it is
  int sortingLayer = 1, sortingOrder = 0;
  std::function<void(Painter&)> paint;
};

// The user interface lists its canvases here, in the order of the tree, whenever something is to be drawn.
void SetCanvasSource(std::function<void(std::vector<PaintedCanvas>&)> list);
std::vector<PaintedCanvas> ListCanvases(PaintedCanvas::On on, const Camera* camera = nullptr);  // in drawing order

}  // namespace engine
