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

// How the following shapes look; made from a material by its shader: "sprite", "additive", "grey", "text".
struct Look {
  enum class Kind { Normal, Additive, Grey };
  Kind kind = Kind::Normal;
  Colour tint;
  // Of texts. Widths are shares of the text size, at most Font::kReach.
  std::optional<Colour> outline, glow;
  float outlineWidth = 0.06f;

  static Look Of(const Material* material);  // null: the normal look
};

class Painter {
 public:
  virtual ~Painter() = default;

  // Shapes are given in x and y of a plane: a rectangle's own space, or an object's. What lies over them is drawn
  // later.
  void SetPlane(const Mat4& toWorld) { m_plane = toWorld; }
  void SetLook(const Look& look) { m_look = look; }

  // Cuts off what lies outside of the area, in the plane as it is now. Several hold together.
  void PushClip(const Area& area);
  void PopClip();

  // Corners: bottom left, top left, top right, bottom right.
  using Corners = std::array<Vec2, 4>;
  using Colours = std::array<Colour, 4>;

  // A part of a picture, in pixels, over an area. Without a texture a plain area.
  void Picture(const Texture* texture, const Area& part, const Area& over, const Colours& colours);
  void Picture(const Sprite& sprite, const Area& over, Colour colour = {});
  void NinePart(const Sprite& sprite, const Area& over, Colour colour = {}, float borderScale = 1);  // keeps its border
  enum class Fill { Horizontal, Vertical, Radial360 };  // from the left, from below, from the top clockwise
  void Filled(const Sprite& sprite, const Area& over, Colour colour, Fill fill, float amount);

  // One glyph with its origin at a point. A text with an outline or glow is drawn in passes, so that no glyph's outline
  // covers its neighbour: all glyphs in each pass of Passes(), in order.
  enum class Pass { Glow, Outline, Face };
  std::vector<Pass> Passes() const;
  void Character(const Glyph& glyph, Vec2 origin, float size, const Colours& colours, Pass pass = Pass::Face);

  // A line of text from its left end on the baseline.
  void Line(std::string_view text, Vec2 origin, float size, Colour colour = {}, bool bold = false);

  // Any flat shape: corners in the plane, places in the texture (0 to 1), triangles by threes of corners.
  struct Corner {
    Vec3 position;
    Vec2 place{0};
    Colour colour;
  };
  void Triangles(const Texture* texture, std::span<const Corner> corners, std::span<const std::uint16_t> order);

 private:
  struct Clip {
    Mat4 fromWorld;
    Area area;
  };
  Mat4 m_plane{1};
  Look m_look;
  std::vector<Clip> m_clips;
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

}  // namespace engine
