/*
 * Turns what one camera sees into draw calls. The constructor gathers the painted world canvases
 * and live renderers on the camera's layers, puts bodies with a shape into ground, solid and
 * transparent lists, and sorts all flat and transparent things once. Draw then hands over all
 * bodies in one list and draws in order, with marks on the field between the ground and the solid
 * bodies. The sorted list points into the canvas list and counts places in the transparent one, so
 * neither may be reordered after the constructor.
 */
#include "platform/engine/draw/view.h"

#include <algorithm>
#include <tuple>

#include "platform/engine/draw/sorting.h"
#include "platform/engine/draw/window.h"

namespace engine {
namespace {

constexpr int kField = 0;  // the lowest sorting layer

Vec4 Row(const Mat4& matrix, int row) { return {matrix[0][row], matrix[1][row], matrix[2][row], matrix[3][row]}; }

// A value of the renderer's block, else of its material, else the given one.
struct Values {
  const MaterialBlock& block;
  const Material* material;

  Vec4 Vector(int id, Vec4 otherwise) const {
    const Vec4* value = block.FindVector(id);
    if (!value && material) value = material->FindVector(id);
    return value ? *value : otherwise;
  }
  const Texture* Picture(int id) const {
    const Texture* texture = block.FindTexture(id);
    return texture || !material ? texture : material->FindTexture(id);
  }
};

// No material counts as lit, and a name not listed here, such as "sprite", ends as Unlit.
SolidKind KindOf(const Material* material) {
  if (!material || material->shader == "lit") return SolidKind::Lit;
  if (material->shader == "ground") return SolidKind::Ground;
  if (material->shader == "unit") return SolidKind::Unit;
  if (material->shader == "additive") return SolidKind::Additive;
  return SolidKind::Unlit;
}

bool IsSeenThrough(const Material* material) {
  return material && (material->shader == "additive" || material->shader == "sprite");
}

constexpr float kTinyPixels = 20;  // below this nobody sees how few corners a body has

// The longest axis stands for the body's size; the shape's own extent is not counted. Size 1, a
// row length of 2, w of 40 and a height of 800 give 1 * 2 / 40 * 800 / 2 = 20, which is just not
// tiny. The floor under w keeps a body at or behind the camera from dividing by zero or turning
// negative.
float PixelsAcross(const Mat4& body, const Mat4& toScreen, const Camera& camera) {
  const float size = std::max({glm::length(body[0]), glm::length(body[1]), glm::length(body[2])});
  const float height = static_cast<float>(camera.target ? camera.target->Height() : Window::Size().y);
  return size * glm::length(Vec3(Row(toScreen, 1))) / std::max((toScreen * body[3]).w, 0.001f) * height / 2;
}

// What must agree for bodies to share a call. Pictures are compared by address, so equal ones
// loaded twice make two runs.
auto KeyOf(const SolidRun& run) {
  return std::tuple(run.kind, run.shape->number, run.mirrored, run.texture, run.digits);
}

}  // namespace

View::View(const Camera& camera) : m_camera(camera), m_toView(camera.WorldToView()) {
  m_state.toScreen = camera.WorldToScreenMatrix();
  m_state.fog = &SceneFog();
  // From the upper left behind the camera, whatever its tilt.
  Vec3 forward = camera.GetObject().Forward(), right = camera.GetObject().Right();
  Vec3 level = Normalised(Vec3(forward.x, 0, forward.z));
  m_state.sun = Normalised(Vec3(0, 0.8f, 0) - right * 0.45f - level * 0.4f);

  m_canvases = ListCanvases(PaintedCanvas::On::World);
  for (const PaintedCanvas& canvas : m_canvases) {
    if (!canvas.object || !Sees(*canvas.object)) continue;
    m_flat.push_back({.layer = canvas.sortingLayer,
                      .order = canvas.sortingOrder,
                      .distance = DistanceTo(*canvas.object),
                      .canvas = &canvas});
  }
  for (const Renderer* renderer : AllLive<Renderer>()) {
    if (Sees(renderer->GetObject())) Add(*renderer);
  }
  // Distances are negated to put the far ones first: 12 comes before 5. Being stable, the sort
  // leaves equals as they were added, canvases before renderers and a renderer's materials in
  // their order.
  std::ranges::stable_sort(m_flat, [](const Flat& a, const Flat& b) {
    return std::tuple(a.layer, a.order, -a.distance) < std::tuple(b.layer, b.order, -b.distance);
  });
}

bool View::Sees(const Object& object) const {
  // The range is tested first because a shift by a negative or too large count is undefined.
  return object.layer >= 0 && object.layer < 32 && (m_camera.layers >> object.layer & 1u);
}

float View::DistanceTo(const Object& object) const { return (m_toView * object.WorldMatrix()[3]).z; }

void View::Add(const Renderer& renderer) {
  if (const Shape* shape = renderer.GetShape()) return AddSolid(renderer, *shape);
  if (renderer.GetObject().IsOnCanvas()) return;
  m_flat.push_back({.layer = SortingLayerId(renderer.sortingLayer),
                    .order = renderer.sortingOrder,
                    .distance = DistanceTo(renderer.GetObject()),
                    .renderer = &renderer});
}

void View::AddSolid(const Renderer& renderer, const Shape& shape) {
  static const int kColour = ShaderValues::IdOf("_Color"), kTint = ShaderValues::IdOf("_TintColor"),
                   kMain = ShaderValues::IdOf("_MainTex"), kDigits = ShaderValues::IdOf("_NumTex"),
                   kOffset = ShaderValues::IdOf("_NumTexOffset"), kSide = ShaderValues::IdOf("_NumTexSideOffset"),
                   kSkin = ShaderValues::IdOf("_SkinColor"), kNumber = ShaderValues::IdOf("_NumberColor"),
                   kOutline = ShaderValues::IdOf("_Outline"), kOutlineColour = ShaderValues::IdOf("_OutlineColor");
  constexpr Vec4 kUsualSkin(0.78f, 0.58f, 0.43f, 1);

  const Mat4& matrix = renderer.GetObject().WorldMatrix();
  const bool isTiny = PixelsAcross(matrix, m_state.toScreen, m_camera) < kTinyPixels;
  // Each material draws the whole shape once more, and a renderer without materials still gets one
  // body.
  int count = std::max<int>(1, static_cast<int>(renderer.materials.size()));
  for (int i = 0; i < count; ++i) {
    Values values{renderer.BlockOf(i), renderer.MaterialOf(i)};
    Solid solid;
    solid.run = {.kind = KindOf(values.material),
                 .shape = isTiny && shape.coarse ? shape.coarse : &shape,
                 .texture = values.Picture(kMain)};
    // A negative determinant means an odd number of flipped axes, which reverses the winding of
    // the triangles: scale (-1, 1, 1) gives -1, (-1, -1, 1) gives 1.
    solid.run.mirrored = glm::determinant(glm::mat3(matrix)) < 0;
    solid.body = {.rowX = Row(matrix, 0), .rowY = Row(matrix, 1), .rowZ = Row(matrix, 2)};
    solid.body.tint = values.Vector(kColour, Vec4(1));
    if (solid.run.kind == SolidKind::Additive) solid.body.tint = values.Vector(kTint, solid.body.tint);
    if (solid.body.tint.a <= 0) continue;
    if (solid.run.kind == SolidKind::Unit) {
      Vec4 offset = values.Vector(kOffset, Vec4(0)), side = values.Vector(kSide, offset);
      // A missing side offset falls back to the first one and keeps the digits; only a side offset
      // given as zero, beside an offset that is not zero, hides them.
      bool hidden = side == Vec4(0) && offset != Vec4(0);
      if (!hidden) solid.run.digits = values.Picture(kDigits);
      solid.body.number = {offset.x, offset.y, side.x - offset.x, side.y - offset.y};
      solid.body.numberColour = values.Vector(kNumber, Vec4(1));
      solid.body.skin = values.Vector(kSkin, kUsualSkin);
      solid.body.outline = values.Vector(kOutlineColour, Vec4(0, 0, 0, 1));
      // The colour's alpha makes room for the outline's width, which DrawBodies tests.
      solid.body.outline.w = values.Vector(kOutline, Vec4(0)).x;
    }
    // Asked before the alpha, so a half clear ground still stays out of the sorted list.
    if (solid.run.kind == SolidKind::Ground) {
      m_ground.push_back(solid);
    } else if (solid.body.tint.a >= 1 && !IsSeenThrough(values.material)) {
      m_solid.push_back(solid);
    } else {
      solid.run.transparent = true;
      // The index is the size before the push below, so the two pushes must keep this order.
      m_flat.push_back({.layer = SortingLayerId(renderer.sortingLayer),
                        .order = renderer.sortingOrder,
                        .distance = DistanceTo(renderer.GetObject()),
                        .body = static_cast<int>(m_transparent.size())});
      m_transparent.push_back(solid);
    }
  }
}

// Bodies of one kind stand side by side, so that each kind is one call.
void View::DrawBodies() {
  Graphics& graphics = *Graphics::Get();
  std::vector<SolidBody> bodies;
  std::vector<SolidRun> runs;
  auto add = [&](std::vector<Solid>& solids) {
    // Keys A, A, B become a run from 0 with two bodies and one from 2 with one. Ground never
    // shares a kind with the solids, so the second add starts a new run and the border kept in
    // grounds holds.
    std::ranges::stable_sort(solids, [](const Solid& a, const Solid& b) { return KeyOf(a.run) < KeyOf(b.run); });
    for (const Solid& solid : solids) {
      if (runs.empty() || KeyOf(runs.back()) != KeyOf(solid.run)) {
        runs.push_back(solid.run);
        runs.back().first = static_cast<int>(bodies.size());
      }
      ++runs.back().count;
      bodies.push_back(solid.body);
    }
  };
  add(m_ground);
  std::size_t grounds = runs.size();
  add(m_solid);
  // These stay unsorted and apart, since m_flat names them by index and draws other things between
  // them.
  for (std::size_t i = 0; i < m_transparent.size(); ++i) {
    m_transparent[i].run.first = static_cast<int>(bodies.size());
    m_transparent[i].run.count = 1;
    bodies.push_back(m_transparent[i].body);
  }
  graphics.SetBodies(bodies);

  for (std::size_t i = 0; i < grounds; ++i) graphics.DrawSolid(runs[i], m_state);
  DrawFlat(true);
  for (std::size_t i = grounds; i < runs.size(); ++i) {
    graphics.DrawSolid(runs[i], m_state);
    auto first = bodies.begin() + runs[i].first;
    // One outlined body brings the hull for its whole run, the others in it included.
    bool outlined = std::any_of(first, first + runs[i].count, [](const SolidBody& body) { return body.outline.w > 0; });
    if (!outlined || runs[i].kind != SolidKind::Unit) continue;
    SolidRun hull = runs[i];
    hull.kind = SolidKind::Hull;
    hull.texture = hull.digits = nullptr;
    graphics.DrawSolid(hull, m_state);
  }
}

void View::DrawFlat(bool onField) {
  ViewState state = m_state;
  state.depthTest = !onField;
  m_painter.Begin(state);
  for (const Flat& flat : m_flat) {
    if ((flat.layer == kField) != onField) continue;
    if (flat.body >= 0) {
      // What the painter has gathered must be drawn first, or it would come after a body that it
      // should precede.
      m_painter.Flush();
      Graphics::Get()->DrawSolid(m_transparent[static_cast<std::size_t>(flat.body)].run, m_state);
    } else if (flat.canvas) {
      flat.canvas->paint(m_painter);
    } else {
      m_painter.SetPlane(flat.renderer->GetObject().WorldMatrix());
      m_painter.SetLook(Look::Of(flat.renderer->MaterialOf(0), &flat.renderer->BlockOf(0)));
      flat.renderer->Paint(m_painter, m_camera);
    }
  }
  m_painter.Flush();
}

void View::Draw() {
  // Must come first: it fills in the runs that DrawFlat uses for transparent bodies.
  DrawBodies();
  DrawFlat(false);
  m_painter.Begin({.toScreen = m_state.toScreen});
  m_painter.SetLook({});
  PaintDebugDrawing(m_painter, m_camera);
  for (const PaintedCanvas& canvas : ListCanvases(PaintedCanvas::On::Camera, &m_camera)) canvas.paint(m_painter);
  m_painter.Flush();
}

}  // namespace engine
