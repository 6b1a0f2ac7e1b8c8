#pragma once
// What the canvases show, as textured rectangles in drawing order. The renderer asks for it; the user interface does
// not know how it is drawn. For the engine's own use.

#include <array>
#include <span>
#include <vector>

#include "platform/engine/draw/assets.h"
#include "platform/engine/ui/rect.h"

namespace engine {

class Particles;

// Positions are the world's; for an overlay canvas that is pixels from the bottom left of the screen.
struct UiVertex {
  Vec3 position{0};
  Vec2 uv{0};  // 0, 0 is the texture's lower left corner
  Colour colour;
};

class UiPainter {
 public:
  virtual ~UiPainter() = default;

  // Four corners each: bottom left, top left, top right, bottom right. No material: the normal look.
  virtual void Quads(std::span<const UiVertex> corners, const Texture& texture, const Material* material) = 0;
  // The same with pictures of letters; the outline's width is in heights of the text.
  virtual void Glyphs(std::span<const UiVertex> corners, const Colour* outline, const Material* material) = 0;
  virtual void Emit(Particles& particles, float alpha) = 0;
  // From now on only what lies within these corners is visible; null: everything.
  virtual void Clip(const std::array<Vec3, 4>* corners) = 0;
};

// Canvases that are drawn by themselves: the outermost ones and those with a sorting of their own. Lowest first.
// Overlay canvases have no camera; a world canvas is seen by every camera that sees its layer.
std::vector<Canvas*> VisibleCanvases(Canvas::Mode mode, const Camera* camera = nullptr);
void Paint(const Canvas& canvas, UiPainter& painter);

}  // namespace engine
