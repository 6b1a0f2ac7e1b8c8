// What follows the movement of pages or of a camera. Only layouts name these.

#include "client/app/menu/navigation.h"
#include "platform/engine/draw/camera.h"

namespace Kalvon::ZarnVorda {

// Its canvases are not drawn while a finger holds the pages.
class NavigationCanvasDisabler : public Component {
  FIELDS(NavigationCanvasDisabler, Component, m_canvases);

  void OnStart() override {
    Navigation* navigation = GetObject().Get<Navigation>();
    if (!navigation) return;
    navigation->OnBeginDragEvent.Add(*this, [this] { EnableCanvases(false); });
    navigation->OnDropEvent.Add(*this, [this] { EnableCanvases(true); });
  }

  void EnableCanvases(bool enable) {
    for (const auto& canvas : m_canvases) canvas->SetEnabled(enable);
  }

  std::vector<Ref<engine::Canvas>> m_canvases;
};

// Its canvases are drawn over everything from a drag until the pages rest, and through their camera otherwise.
class NavigationCanvasRenderChanger : public Component {
  FIELDS(NavigationCanvasRenderChanger, Component, m_canvases);

  void OnStart() override {
    Navigation* navigation = GetObject().Get<Navigation>();
    if (!navigation) return;
    navigation->OnDragEvent.Add(*this, [this] { Change(true); });
    navigation->OnTransitionFinished.Add(*this, [this] { Change(false); });
  }

  void Change(bool changed) {
    using Mode = engine::Canvas::Mode;
    if (std::exchange(m_changed, changed) == changed) return;
    for (const auto& canvas : m_canvases) canvas->mode = changed ? Mode::Overlay : Mode::Camera;
  }

  std::vector<Ref<engine::Canvas>> m_canvases;
  bool m_changed = false;
};

// Drifts against the movement of the main camera, from the first frame in which there is one.
class SimpleParallax : public Component {
  FIELDS(SimpleParallax, Component, distanceX, distanceY, smoothingX, smoothingY);

  void OnFrame() override {
    if (!m_cam) {
      m_cam = engine::MainCamera();
      if (m_cam) m_previousCamPosition = m_cam->GetObject().Position();
      return;
    }
    const Vec3 camera = m_cam->GetObject().Position();
    const Vec3 back = std::exchange(m_previousCamPosition, camera) - camera;
    auto share = [](float smoothing) { return std::clamp(smoothing * engine::Time().step, 0.0f, 1.0f); };
    const Vec3 drift(back.x * distanceX * share(smoothingX), back.y * distanceY * share(smoothingY), 0);
    GetObject().SetPosition(GetObject().Position() + drift);
  }

  float distanceX = 0, distanceY = 0, smoothingX = 1, smoothingY = 1;
  Ref<engine::Camera> m_cam;
  Vec3 m_previousCamPosition{0};
};

}  // namespace Kalvon::ZarnVorda
