#pragma once
// One camera's picture: everything it sees, in drawing order. For the engine's own use.

#include <vector>

#include "platform/engine/draw/graphics.h"

namespace engine {

// The ground; marks on the sorting layer "Field", whatever their height; solid bodies; transparent things by sorting
// layer, order, then from far to near; debug drawing; the camera's canvases.
class View {
 public:
  explicit View(const Camera& camera);
  void Draw();

 private:
  struct Solid {
    SolidRun run;
    SolidBody body;
  };
  struct Flat {  // one of the two, or a solid body that is transparent
    int layer = 0, order = 0;
    float distance = 0;
    const Renderer* renderer = nullptr;
    const PaintedCanvas* canvas = nullptr;
    int body = -1;
  };

  bool Sees(const Object& object) const;
  float DistanceTo(const Object& object) const;
  void Add(const Renderer& renderer);
  void AddSolid(const Renderer& renderer, const Shape& shape);
  void DrawBodies();
  void DrawFlat(bool onField);

  const Camera& m_camera;
  ViewState m_state;
  Mat4 m_toView;
  std::vector<Solid> m_ground, m_solid, m_transparent;
  std::vector<Flat> m_flat;
  std::vector<PaintedCanvas> m_canvases;
  Painter m_painter;
};

void PaintDebugDrawing(Painter& painter, const Camera& camera);
void ForgetDebugDrawing();

}  // namespace engine
