/*
 * Turns a page's index into a position and moves either the pages or a camera to it. Both ways
 * share one scale, in which page i rests at minus i widths, so a Navigation need not know which of
 * them it drives.
 */
#include "client/app/menu/navigation_targets.h"

#include "client/app/menu/navigation.h"
#include "platform/engine/draw/camera.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(NavigationTarget, Component);

void NavigationTarget::SetLocalX(Object& object, float x) {
  Vec3 position = object.LocalPosition();
  position.x = x;
  object.SetLocalPosition(position);
}

DEFINE_FIELDS(RectNavigationTarget, NavigationTarget, m_content);

void RectNavigationTarget::OnWake() {
  if (!m_content) m_content = Ref(GetObject().Get<Navigation>())->Content();
}

const bool CameraNavigationTarget::s_known = engine::AddType<CameraNavigationTarget>("CameraNavigationTarget");

void CameraNavigationTarget::Describe(engine::Fields& fields) {
  RectNavigationTarget::Describe(fields);
  fields("m_canvas, m_camera", m_canvas, m_camera);
}

void CameraNavigationTarget::OnWake() {
  RectNavigationTarget::OnWake();
  if (!m_camera) m_camera = engine::MainCamera();
}

// Negative, since the camera goes right where the pages would go left. With centres 10 world units
// apart and a width of 1000 it is -0.01, so page 1, at -1000, puts the camera at 10. The canvas is
// set to world mode before its corners are measured.
float CameraNavigationTarget::CameraUnitsPerPosition() {
  m_canvas->mode = engine::Canvas::Mode::World;
  auto centreOf = [this](int page) {
    const auto corners = Ref(m_content->GetObject().Child(page))->GetRect()->WorldCorners();
    return (corners[0].x + corners[2].x) / 2;
  };
  return -std::abs(centreOf(1) - centreOf(0)) / GetWidth();
}

void CameraNavigationTarget::SetPosition(float x) { SetLocalX(m_camera->GetObject(), x * CameraUnitsPerPosition()); }

float CameraNavigationTarget::GetPosition() { return m_camera->GetObject().Position().x / CameraUnitsPerPosition(); }

}  // namespace Kalvon::ZarnVorda
