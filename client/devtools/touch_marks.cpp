/*
 * Draws a mark for each finger on the screen. TouchFeedbackManager turns the InputController's
 * down and up events into copies of m_markPrefab, kept in m_fingers by finger id. TouchFeedback
 * then follows its finger each frame, drops TouchTrail copies when it moves fast, and bursts and
 * destroys itself after Deactivate. A mark also deactivates on its own when its touch vanishes,
 * and its entry then stays in m_fingers until OnInputUp removes it.
 */
#include "client/devtools/touch_marks.h"

#include "client/ui/common/input_controller.h"
#include "client/ui/common/timed_routines.h"
#include "platform/engine/input/input.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr float kTrailDistance = 30;  // in one frame
constexpr float kTrailSeconds = 0.33f, kBurstGrowth = 3, kBurstFadeSeconds = 0.2f;

}  // namespace

// ---- One finger

DEFINE_FIELDS(TouchFeedback, Component, m_trail, m_images);

void TouchFeedback::Activate(int fingerId, engine::Canvas& canvas, Rect& parent) {
  m_fingerId = fingerId;
  m_canvas = canvas;
  m_parent = parent;
  for (const Ref<Image>& image : m_images) image->SetActive(image == m_images.front());
  GetObject().SetParent(parent.GetObject(), engine::Keep::Local);
  // Starts at the finger, so that the first frame does not measure a jump from elsewhere and leave
  // a dot.
  m_lastPosition = FingerPosition().value_or(Vec3(0));
  GetObject().SetLocalPosition(m_lastPosition);
}

std::optional<Vec3> TouchFeedback::FingerPosition() const {
  const std::optional<engine::Touch> touch = engine::TouchOf(m_fingerId);
  if (!touch) return std::nullopt;
  return Vec3(InputController::ScreenToPointInRectangle(touch->position, *m_canvas, *m_parent), 0);
}

void TouchFeedback::OnFrame() {
  if (m_released) return;
  const std::optional<Vec3> position = FingerPosition();
  if (!position) return Deactivate();  // the system has taken the touch, and nobody says that it is up
  GetObject().SetLocalPosition(*position);
  if (glm::distance(*position, m_lastPosition) > kTrailDistance) {
    // The dot goes to the parent, not the mark, so it stays behind: a move of 45 in one frame
    // leaves one at the old position.
    engine::Copy(*m_trail->root, m_parent->GetObject()).SetLocalPosition(m_lastPosition);
  }
  m_lastPosition = *position;
}

void TouchFeedback::Deactivate() {
  // A second call, such as the up after a vanished touch, must not start the bursts again.
  if (std::exchange(m_released, true)) return;
  for (const Ref<Image>& image : m_images) {
    image->SetActive(true);
    Run(Burst(image, image == m_images.back()));
  }
}

Routine TouchFeedback::Burst(Ref<Image> image, bool endsTheMark) {
  // Grows by 3 a second; past a scale of 1 the fade starts, once. From 0.7 that takes about 0.1
  // seconds. The loop has no exit of its own and relies on the mark being destroyed.
  for (bool isFading = false;;) {
    Object& object = image->GetObject();
    object.SetLocalScale(object.LocalScale() + Vec3(kBurstGrowth * engine::Time().step));
    if (object.LocalScale().x > 1 && !std::exchange(isFading, true)) {
      Run(CoroutinesUtils::Lerp(
          kBurstFadeSeconds, 1, 0, [image](float alpha) { image->colour.a = alpha; },
          [this, endsTheMark] {
            // The last image decides when the mark goes, however far the others have faded.
            if (endsTheMark) engine::Destroy(GetObject());
          }));
    }
    co_await engine::NextFrame{};
  }
}

DEFINE_FIELDS(TouchTrail, Component, m_image);

void TouchTrail::OnWake() {
  const auto shrink = [this](float value) {
    m_image->colour.a = 1 - value;
    GetObject().SetLocalScale(Vec3(value));
  };
  Run(CoroutinesUtils::Lerp(kTrailSeconds, 1, 0, shrink, [this] { engine::Destroy(GetObject()); }));
}

// ---- All of them

DEFINE_FIELDS(TouchFeedbackManager, MonoSingleton, m_markPrefab, m_canvas, m_container, m_active);

void TouchFeedbackManager::OnSingletonAwake() {
  InputController::EventCreated.Add(*this, [this](InputController& made) { InputControllerCreated(made); });
  // A controller made before this one awoke has already raised its event, unheard.
  if (InputController::HasInstance()) InputControllerCreated(*InputController::Instance());
}

void TouchFeedbackManager::InputControllerCreated(InputController& controller) {
  // Marks begun under a former controller might never get their up from the new one.
  ClearFingers();
  controller.OnInputDown.Add(*this, [this](Vec2, int fingerId) { OnInputDown(fingerId); });
  controller.OnInputUp.Add(*this, [this](Vec2, int fingerId) { OnInputUp(fingerId); });
}

void TouchFeedbackManager::SetMarksActive(bool active) {
  m_active = active;
  if (!active) ClearFingers();
}

void TouchFeedbackManager::ClearFingers() {
  while (!m_fingers.empty()) OnInputUp(m_fingers.begin()->first);
}

void TouchFeedbackManager::OnInputDown(int fingerId) {
  if (!m_active) return;
  // Ends a mark still held under this id; overwriting its entry would leave nothing to release it
  // on the up.
  OnInputUp(fingerId);
  TouchFeedback& mark = *engine::Copy(*m_markPrefab->root, m_container->GetObject()).Get<TouchFeedback>();
  mark.Activate(fingerId, *m_canvas, *m_container);
  m_fingers[fingerId] = mark;
}

void TouchFeedbackManager::OnInputUp(int fingerId) {
  const auto finger = m_fingers.extract(fingerId);
  // The mark may be gone already, if it ended itself in OnFrame.
  if (finger && finger.mapped()) finger.mapped()->Deactivate();
}

}  // namespace Kalvon::ZarnVorda
