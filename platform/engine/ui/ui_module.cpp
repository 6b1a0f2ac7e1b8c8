// The place of the user interface in a frame: layout, and drawing when the renderer asks for it.

#include <glm/gtc/matrix_transform.hpp>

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

// Buttons sink in under the finger and come back when it has left. Only their picture does: layout, touches and the
// scale that code gives them stay as they are.
class SinkingButtons {
 public:
  void Advance(float seconds) {
    std::erase_if(m_sunk, [seconds](Sunk& sunk) {
      if (!sunk.button) return true;
      const bool isHeld = IsPressed(*sunk.button);
      sunk.depth = std::min(1.0f, sunk.depth + (isHeld ? seconds / kDownSeconds : -seconds / kUpSeconds));
      return !isHeld && sunk.depth <= 0;
    });
  }

  // What the control and everything on it is drawn through.
  std::optional<Mat4> Lens(Control& control) {
    const auto sunk = std::ranges::find(m_sunk, &control, [](const Sunk& each) { return each.button.Get(); });
    const bool isNew = sunk == m_sunk.end();
    if (isNew && !(IsPressed(control) && control.IsInteractable() && dynamic_cast<Button*>(&control))) return {};
    const float depth = isNew ? m_sunk.emplace_back(control, kFirstDepth).depth : sunk->depth;

    const Rect& rect = *control.GetRect();
    const float side = std::max({rect.Width(), rect.Height(), 1.0f});
    if (side > kLargestSide) return {};
    const auto corners = rect.WorldCorners();
    const Vec3 centre = (corners[0] + corners[2]) / 2.0f;
    const float scale = 1 - depth * std::min(kDeepestShare, kDeepestUnits / side);
    return glm::translate(glm::scale(glm::translate(Mat4(1), centre), Vec3(scale)), -centre);
  }

 private:
  static constexpr float kDownSeconds = 0.06f, kUpSeconds = 0.12f, kFirstDepth = 0.5f;
  static constexpr float kDeepestShare = 0.08f, kDeepestUnits = 24;
  static constexpr float kLargestSide = 1040;  // what is larger is a ground that closes something

  struct Sunk {
    Ref<Control> button;
    float depth;
  };
  std::vector<Sunk> m_sunk;
};

// Draws one section from the lowest object to the topmost.
class Brush {
 public:
  Brush(const Section& section, Painter& painter, SinkingButtons& sinking)
      : m_section(section), m_painter(painter), m_sinking(sinking) {}

  struct State {
    float alpha = 1;
    bool pressed = false, idle = false;  // below a control that is
    const Rect* viewport = nullptr;      // whose edges cut off what lies below it
    const Rect* clip = nullptr;          // the same, once it has been passed
    const Mat4* lens = nullptr;          // below a button that has sunk in
  };

  void Below(Object& object, State state) {
    if (!object.ActiveSelf()) return;
    bool clips = false;
    std::optional<Mat4> lens;
    if (const Rect* rect = object.GetRect()) {
      const UiParts& parts = rect->Parts();
      if (EndsSection(m_section, parts)) return;
      // The section's own canvas has counted its group already.
      if (parts.group && parts.group->Enabled() && parts.canvas != m_section.canvas) state.alpha *= parts.group->alpha;
      if (state.alpha <= 0) return;
      if (parts.control && parts.control->Enabled()) {
        state.pressed |= IsPressed(*parts.control);
        state.idle |= parts.control->greysOut && !parts.control->IsInteractable();
        lens = m_sinking.Lens(*parts.control);
        if (lens) state.lens = &*lens;
      }
      for (const Graphic* graphic : parts.graphics) {
        if (!graphic->Enabled() || graphic->colour.a == 0) continue;
        m_painter.SetPlane(state.lens ? *state.lens * object.WorldMatrix() : object.WorldMatrix());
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
  SinkingButtons& m_sinking;
  Colour m_disabled = ThemeColour("disabled"), m_dim = ThemeColour("dim");
};

void ListCanvases(std::vector<PaintedCanvas>& canvases, SinkingButtons& sinking) {
  for (const Section& section : VisibleSections()) {
    const Canvas& root = *section.root;
    PaintedCanvas painted{
        .object = &section.canvas->GetObject(),
        .sortingLayer = section.layer,
        .sortingOrder = section.order,
        .paint = [section, &sinking](Painter& painter) {
          Brush(section, painter, sinking).Below(section.canvas->GetObject(), {.alpha = section.alpha});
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
  UiModule() {
    SetCanvasSource([this](std::vector<PaintedCanvas>& canvases) { ListCanvases(canvases, m_sinking); });
  }
  ~UiModule() override { SetCanvasSource({}); }

  void Run(FrameStep step) override {
    if (step == FrameStep::WindowEvents) {  // touches of this frame meet the canvases of the new size
      for (Canvas* canvas : OutermostCanvases()) canvas->Fit();
    } else if (step == FrameStep::Layout) {
      UpdateCanvases();
      m_sinking.Advance(Time().realStep);
    }
  }

 private:
  SinkingButtons m_sinking;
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
