// The place of the user interface in a frame: layout, and drawing when the renderer asks for it.

#include "platform/engine/content/theme.h"
#include "platform/engine/core/module.h"
#include "platform/engine/draw/painter.h"
#include "platform/engine/draw/renderers.h"
#include "platform/engine/ui/controls.h"
#include "platform/engine/ui/layout.h"
#include "platform/engine/ui/scroll_view.h"
#include "platform/engine/ui/sections.h"
#include "platform/engine/ui/touch.h"

namespace engine {
namespace {

// The viewport, seen from a list that moves behind it.
Area WindowOn(const Object& list, const Rect& viewport) {
  const auto corners = viewport.WorldCorners();
  const Vec2 a(list.PointToLocal(corners[0])), b(list.PointToLocal(corners[2]));
  const Vec2 low = glm::min(a, b), size = glm::abs(b - a);
  return {low.x, low.y, size.x, size.y};
}

// Badges and menus stick out of their rows, so those near the edge are drawn too.
bool IsFarFrom(Area window, const Object& row) {
  constexpr float kStickingOut = 300;
  if (!row.GetRect()) return false;
  const Area area = row.GetRect()->Local();
  const Vec2 low = Vec2(row.LocalPosition()) + Vec2(area.x, area.y) - kStickingOut;
  const Vec2 high = low + Vec2(area.width, area.height) + 2 * kStickingOut;
  return high.x < window.x || high.y < window.y || low.x > window.x + window.width || low.y > window.y + window.height;
}

// Draws one section from the lowest object to the topmost.
class Brush {
 public:
  Brush(const Section& section, Painter& painter) : m_section(section), m_painter(painter) {}

  struct State {
    float alpha = 1;
    bool pressed = false, idle = false;  // below a control that is
    const Rect* viewport = nullptr;      // whose edges cut off what lies below it
    const Rect* clip = nullptr;          // the same, once it has been passed
  };

  void Below(Object& object, State state) {
    if (!object.ActiveSelf()) return;
    bool clips = false;
    if (const Rect* rect = object.GetRect()) {
      const UiParts& parts = rect->Parts();
      if (EndsSection(m_section, parts)) return;
      // The section's own canvas has counted its group already.
      if (parts.group && parts.group->Enabled() && parts.canvas != m_section.canvas) state.alpha *= parts.group->alpha;
      if (state.alpha <= 0) return;
      if (parts.control && parts.control->Enabled()) {
        state.pressed |= IsPressed(*parts.control);
        state.idle |= parts.control->greysOut && !parts.control->IsInteractable();
      }
      for (const Graphic* graphic : parts.graphics) {
        if (!graphic->Enabled()) continue;
        m_painter.SetPlane(object.WorldMatrix());
        graphic->Paint(m_painter, ShownColour(*graphic, parts.control != nullptr, state));
      }
      if (parts.particles) Emit(*parts.particles, state.alpha);
      if (parts.scroll && parts.scroll->Enabled()) state.viewport = parts.scroll->View();
      if (state.viewport == rect) {
        m_painter.SetPlane(object.WorldMatrix());
        m_painter.PushClip(rect->Local());
        clips = true;
        state.clip = rect;
      }
    } else if (const auto* particles = object.Get<Particles>()) {
      Emit(*particles, state.alpha);
    }
    const bool isList = state.clip && object.GetRect() && object.GetRect()->Parts().layout;
    const Area window = isList ? WindowOn(object, *state.clip) : Area{};
    for (int i = 0; i < object.ChildCount(); ++i) {
      if (!isList || !IsFarFrom(window, *object.Child(i))) Below(*object.Child(i), state);
    }
    if (clips) m_painter.PopClip();
  }

 private:
  void Emit(const Particles& particles, float alpha) {
    if (particles.Enabled()) particles.PaintOnCanvas(m_painter, alpha);
  }

  // A shape takes the theme's colour of idle controls, a picture with colours of its own is darkened, and what lies on
  // the control fades with it.
  Colour ShownColour(const Graphic& graphic, bool isControl, const State& state) const {
    Colour colour = graphic.colour;
    if (state.idle) {
      Colour idle = m_disabled;
      if (dynamic_cast<const Text*>(&graphic)) {
        idle = m_dim;
      } else if (!isControl && std::max({colour.r, colour.g, colour.b}) < m_disabled.b) {
        idle = m_dim;  // a dark sign on a bright control would drown
      } else if (colour == Colour{1, 1, 1, colour.a} || !isControl) {
        idle = {colour.r * 0.5f, colour.g * 0.5f, colour.b * 0.5f, 1};
      }
      colour = {idle.r, idle.g, idle.b, colour.a};
    }
    float shade = state.pressed ? 0.85f : 1;
    return {colour.r * shade, colour.g * shade, colour.b * shade, colour.a * state.alpha};
  }

  const Section& m_section;
  Painter& m_painter;
  Colour m_disabled = ThemeColour("disabled"), m_dim = ThemeColour("dim");
};

void ListCanvases(std::vector<PaintedCanvas>& canvases) {
  for (const Section& section : VisibleSections()) {
    const Canvas& root = *section.root;
    PaintedCanvas painted{.object = &section.canvas->GetObject(),
                          .sortingLayer = section.layer,
                          .sortingOrder = section.order,
                          .paint = [section](Painter& painter) {
                            Brush(section, painter).Below(section.canvas->GetObject(), {.alpha = section.alpha});
                          }};
    if (root.mode == Canvas::Mode::World) {
      painted.on = PaintedCanvas::On::World;
    } else if (root.mode == Canvas::Mode::Camera && root.camera) {
      painted.on = PaintedCanvas::On::Camera;
      painted.camera = root.camera.Get();
    }
    canvases.push_back(std::move(painted));
  }
}

class UiModule : public Module {
 public:
  UiModule() { SetCanvasSource(ListCanvases); }
  ~UiModule() override { SetCanvasSource({}); }

  void Run(FrameStep step) override {
    if (step == FrameStep::WindowEvents) {  // touches of this frame meet the canvases of the new size
      for (Canvas* canvas : OutermostCanvases()) canvas->Fit();
    } else if (step == FrameStep::Layout) {
      UpdateCanvases();
    }
  }
};

const bool s_uiAdded =
    AddModule(20, [](const Options&) -> std::unique_ptr<Module> { return std::make_unique<UiModule>(); });

}  // namespace

void UpdateCanvases() {
  for (Canvas* canvas : OutermostCanvases()) {
    canvas->Fit();
    UpdateLayoutsBelow(canvas->GetObject());
  }
}

}  // namespace engine
