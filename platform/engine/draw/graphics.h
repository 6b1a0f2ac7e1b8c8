#pragma once
// The connection to the graphics card, through OpenGL ES 3. For the engine's own use.

#include <array>
#include <map>
#include <span>
#include <tuple>
#include <vector>

#include "platform/engine/core/frame.h"
#include "platform/engine/draw/assets.h"
#include "platform/engine/draw/camera.h"
#include "platform/engine/draw/painter.h"
#include "platform/engine/draw/renderers.h"
#include "platform/engine/draw/shapes.h"
#include "platform/engine/draw/texture_pages.h"

namespace engine {

struct SolidBody {
  Vec4 rowX, rowY, rowZ;  // of its matrix
  Vec4 tint{1}, skin{0}, numberColour{1}, number{0}, outline{0};
};
enum class SolidKind { Ground, Unlit, Lit, Unit, Hull, Additive };
struct SolidRun {  // bodies that differ in nothing but their SolidBody
  SolidKind kind = SolidKind::Lit;
  const Shape* shape = nullptr;
  const Texture* texture = nullptr;
  const Texture* digits = nullptr;
  bool mirrored = false, transparent = false;
  int first = 0, count = 0;
};

class Graphics {
 public:
  explicit Graphics(Drawing drawing);
  ~Graphics();
  static Graphics* Get();  // null when nothing is drawn

  // Without a graphics card the processor draws. A window then goes without the finest smoothing, to stay fluent.
  static bool SparesWork();
  static int SmallPictureFilter();

  void BeginFrame(IVec2 size);
  void DrawInto(const RenderTarget& target) { target.Use(); }
  void Clear(const RenderTarget& target, const std::optional<Colour>& colour);  // and draw there from now on
  void Present();
  const Asset<RenderTarget>& Screen() const { return m_screen; }

  void DrawFlat(std::span<const FlatCorner> corners, std::span<const std::uint32_t> triangles,
                std::span<const FlatRun> runs, const ViewState& state);
  void SetBodies(std::span<const SolidBody> bodies);  // that the following runs count in
  void DrawSolid(const SolidRun& run, const ViewState& state);

  const PagePlace* PlaceOf(const Texture& texture);  // null: the pages are full
  TexturePages& Pages() { return *m_pages; }

  int calls = 0;  // of this frame, for measuring

 private:
  struct Program;
  struct Connection;
  struct Buffers;
  const Program& SolidProgram(const SolidRun& run);
  void SetFog(const Program& program, const ViewState& state);
  unsigned OwnTexture(const Texture& texture);

  std::unique_ptr<Connection> m_connection;
  std::unique_ptr<Program> m_flat;
  std::map<std::tuple<SolidKind, bool, bool>, std::unique_ptr<Program>> m_solid;  // by kind, texture, digits
  std::unique_ptr<Buffers> m_buffers;
  std::unique_ptr<TexturePages> m_pages;
  Asset<RenderTarget> m_screen;
};

}  // namespace engine
