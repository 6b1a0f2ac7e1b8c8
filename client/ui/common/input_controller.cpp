/*
 * Reads all current touches once a frame and passes each through Process, which raises the down
 * and up events, tests for a swipe and then drives the draggable. The start position stored at
 * Began links these steps: both the drag threshold and the swipe length are measured from it, and
 * it is dropped when the touch ends or is cancelled. The static helpers keep no state and only
 * query the UI or convert points through the main camera.
 */
#include "client/ui/common/input_controller.h"

#include <glm/geometric.hpp>

#include "platform/engine/draw/camera.h"
#include "platform/engine/input/input.h"

namespace Kalvon::ZarnVorda {
namespace {

Ref<engine::Camera> InputCamera() { return engine::MainCamera(); }

Object* UiUnderFinger(int fingerId) {
  const std::optional<engine::Touch> touch = engine::TouchOf(fingerId);
  if (!touch) return nullptr;
  const std::vector<Object*> hits = engine::UiUnder(touch->position);
  return hits.empty() ? nullptr : hits.front();
}

}  // namespace

DEFINE_FIELDS(InputController, MonoSingleton);

void InputController::OnFrame() {
  for (int i = 0; i < engine::TouchCount(); ++i) Process(engine::GetTouch(i));
}

void InputController::Process(const engine::Touch& touch) {
  using enum engine::TouchPhase;
  const auto [finger, position, phase] = touch;
  if (phase == Began) OnInputDown.Raise(position, finger);
  if (phase == Ended) OnInputUp.Raise(position, finger);
  // Must run before the switch, because Ended erases the start position that the swipe is measured
  // from.
  DetectSwipe(touch);

  switch (phase) {
    case Began:
      m_swipeTime = SWIPE_MAX_DURATION;
      m_startPositions[finger] = position;
      m_dragging.erase(finger);
      break;
    case Moved:
    case Stationary:
      // Tested before the threshold below, so the frame that first crosses it gives only
      // OnBeginDrag. Moves that end 3, 6 and 8 pixels from the start give nothing, then
      // OnBeginDrag, then OnDrag followed by OnBeginDrag.
      if (m_dragging.contains(finger) && m_draggable) m_draggable->OnDrag(position, finger);
      if (phase == Moved && m_startPositions.contains(finger) &&
          glm::distance(m_startPositions[finger], position) >= DRAG_TRESHOLD) {
        m_dragging.insert(finger);
        if (m_draggable) m_draggable->OnBeginDrag(position, finger);
      }
      break;
    case Ended:
      m_startPositions.erase(finger);
      // The erase count tells whether this finger was dragging, so a plain tap never causes a
      // drop.
      if (m_dragging.erase(finger) > 0 && m_draggable) m_draggable->OnDrop(position, finger);
      break;
    case Cancelled:
      m_startPositions.erase(finger);
      m_dragging.erase(finger);
      if (m_draggable) m_draggable->OnCancel(finger);
      break;
  }
}

void InputController::DetectSwipe(const engine::Touch& touch) {
  // The time is tested before the step is taken off, so the frame that uses up the rest still
  // counts. With steps of 0.1 the 0.25 seconds fall to 0.15, 0.05 and -0.05, and a release in that
  // third frame can still be a swipe.
  if (m_swipeTime <= 0) return;
  m_swipeTime -= engine::Time().step;
  if (touch.phase != engine::TouchPhase::Ended) return;
  m_swipeTime = 0;
  const ESwipeDirection direction = GetSwipeDirection(touch.position, touch.finger);
  if (direction != ESwipeDirection::None) OnSwipeEvent.Raise(direction, m_startPositions[touch.finger], touch.position);
}

ESwipeDirection InputController::GetSwipeDirection(Vec2 endPosition, int fingerId) const {
  using enum ESwipeDirection;
  auto start = m_startPositions.find(fingerId);
  if (start == m_startPositions.end()) return None;
  const Vec2 delta = endPosition - start->second;
  // The least distance is taken per axis. On a screen of 1080 by 1920 it is 108 across and 192
  // along, so a delta of (150, -200) gives Right and Bottom, 4 | 16 = 20.
  const Vec2 least = Vec2(engine::Screen::Width(), engine::Screen::Height()) * MIN_SWIPE_DISTANCE;
  const ESwipeDirection across = delta.x >= least.x ? Right : delta.x <= -least.x ? Left : None;
  const ESwipeDirection along = delta.y >= least.y ? Top : delta.y <= -least.y ? Bottom : None;
  return static_cast<ESwipeDirection>(static_cast<int>(across) | static_cast<int>(along));
}

bool InputController::IsPointerOverUI(int fingerId) { return engine::IsOnUi(fingerId); }

Object* InputController::GetSelectedUIGameObject() { return engine::SelectedObject(); }

void InputController::GetSelectedUIGameObject(int fingerId) {
  if (Object* hit = UiUnderFinger(fingerId)) Logger::LogError("{}", hit->Path());
}

Vec3 InputController::GetPointInPlaneFromInputPosition(Vec2 inputPosition, const engine::Plane& plane) {
  const engine::Ray ray = InputCamera()->ScreenRay(inputPosition);
  // A ray that does not meet the plane yields its own origin.
  return ray.origin + ray.direction * plane.Meet(ray).value_or(0);
}

Object* InputController::GetRayCastHitFromInput(Vec2 inputPosition) {
  const std::vector<Object*> hits = engine::UiUnder(inputPosition);
  return hits.empty() ? nullptr : hits.front();
}

Vec2 InputController::ScreenToPointInRectangle(Vec2 inputPosition, const engine::Canvas& canvas, const Rect& rect) {
  // An overlay canvas is laid out directly in screen pixels, so it takes no camera.
  return rect.ScreenToLocal(inputPosition, canvas.mode == engine::Canvas::Mode::Overlay ? nullptr : &*InputCamera());
}

Vec3 InputController::ScreenToWorldPoint(Vec2 inputPosition) {
  return ScreenToWorldPoint(inputPosition, InputCamera()->nearPlane);
}

Vec3 InputController::ScreenToWorldPoint(Vec2 inputPosition, float zPosition) {
  return InputCamera()->ScreenToWorld(inputPosition, zPosition);
}

Vec2 InputController::WorldToCanvasPosition(Vec3 position) { return InputCamera()->WorldToScreen(position); }

}  // namespace Kalvon::ZarnVorda
