/*
 * Scales a button's visuals in answer to pointer events, and plays tap sounds. Press, exit,
 * release and click each start a routine that first ends the one before, so a single animation at
 * a time writes the scale. Two flags steer them: one says that a press is held, the other that the
 * click animation runs and must not be cut short by a release or an exit. DefaultTapSound watches
 * the raw touches instead and sounds for controls without a ButtonExtensions.
 */
#include "client/ui/controls/button_extensions.h"

#include <glm/geometric.hpp>

#include "client/ui/common/timed_routines.h"
#include "platform/engine/input/input.h"

namespace Kalvon::ZarnVorda {
namespace {

// Cards and switches take clicks without being controls.
bool IsSilentButtonAt(Vec2 pixels) {
  const std::vector<Object*> hits = engine::UiUnder(pixels);
  const Object* handler = hits.empty() ? nullptr : engine::ClickHandlerOf(*hits.front());
  const engine::Control* control = handler ? handler->Get<engine::Control>() : nullptr;
  // A handler that is no control counts as a button, while a disabled control does not. One with a
  // ButtonExtensions is left out because that plays its own sound.
  return handler && (!control || control->IsInteractable()) && !handler->Get<ButtonExtensions>();
}

}  // namespace

DEFINE_FIELDS(ButtonExtensions, Component, m_visuals, m_mainText, m_eventAudioName, m_animate,
              m_animateOnNotInteractable, m_animMode, m_minScale, m_maxScale, m_onClickAnimation,
              m_onTouchDownAnimation, m_onTouchUpAnimation, onClick);

void ButtonExtensions::OnWake() {
  // Factors multiply this scale, so a layout scale of 2 at a factor of 0.95 becomes 1.9.
  if (m_visuals) m_visualsInitialScale = m_visuals->LocalScale();
}

// A button that closes its popup ends its own animation; it must not come back swollen.
void ButtonExtensions::OnDisable() {
  StopAll();
  // A stopped click animation never reaches the line that clears its flag, so it is cleared here.
  m_onClickAction = m_onPointerWasDown = false;
  if (m_visualsScaleFactor != 1) SetScaleFactor(1);
}

bool ButtonExtensions::IsInteractable() const {
  const Button* button = GetObject().Get<Button>();
  return !button || (button->Enabled() && (button->IsInteractable() || m_animateOnNotInteractable));
}

void ButtonExtensions::OnPointerDown(const engine::PointerEvent&) {
  // Remembered for OnPointerClick, by which time the button's own click may have switched it off.
  m_wasInteractable = IsInteractable();
  if (!m_wasInteractable) return;
  m_onClickAction = false;
  m_onPointerWasDown = true;
  Animate(m_minScale, 0.15f, m_onTouchDownAnimation);
}

void ButtonExtensions::OnPointerEnter(const engine::PointerEvent&) {
  // The finger slid back onto the button while still held down, so the button gives way again.
  if (m_onPointerWasDown) Animate(m_minScale, 0.15f, m_onTouchDownAnimation);
}

void ButtonExtensions::OnPointerExit(const engine::PointerEvent&) {
  // In curve mode the release curve would play from its beginning, a visible jump if the visuals
  // already stand within 0.01 of its last value.
  const bool isAtRest = m_animMode == AnimationMode::Curve && !m_onTouchUpAnimation.keys.empty() &&
                        std::abs(m_visualsScaleFactor - m_onTouchUpAnimation.LastValue()) <= 0.01f;
  if (IsInteractable() && !m_onClickAction && !isAtRest) Animate(1, 0.1f, m_onTouchUpAnimation);
}

void ButtonExtensions::OnPointerUp(const engine::PointerEvent&) {
  m_onPointerWasDown = false;
  if (IsInteractable() && !m_onClickAction) Animate(1, 0.1f, m_onTouchUpAnimation);
}

void ButtonExtensions::OnPointerClick(const engine::PointerEvent&) {
  WWiseManager::Play(m_eventAudioName);
  if (!GetObject().ActiveSelf() || (!IsInteractable() && !m_wasInteractable) || m_onClickAction) return;
  m_wasInteractable = false;
  StopAll();
  // Started before the event is raised: a listener may switch this object off, and OnDisable then
  // ends the animation and restores the scale.
  if (m_animate) Run(ClickAnimation());
  onClick.Raise();
}

void ButtonExtensions::SetScaleFactor(float factor) {
  m_visualsScaleFactor = factor;
  if (m_visuals) m_visuals->SetLocalScale(m_visualsInitialScale * factor);
}

// The scale and seconds serve only the Scale mode, the curve only the Curve mode.
void ButtonExtensions::Animate(float scale, float seconds, const engine::Curve& curve) {
  StopAll();
  if (m_animate) Run(m_animMode == AnimationMode::Scale ? ScaleTo(scale, seconds) : PlayCurve(curve));
}

Routine ButtonExtensions::ScaleTo(float scale, float seconds) {
  // Starts from the present factor, so an animation that interrupts another goes on without a
  // jump.
  return CoroutinesUtils::Lerp(seconds, m_visualsScaleFactor, scale, [this](float factor) { SetScaleFactor(factor); });
}

// The routine holds the curve by reference across frames, so it must outlive the routine; the
// callers pass members.
Routine ButtonExtensions::PlayCurve(const engine::Curve& curve) {
  if (curve.keys.empty()) co_return;
  for (float elapsed = 0;;) {
    SetScaleFactor(curve.At(elapsed += engine::Time().step));
    if (elapsed > curve.Length()) co_return;
    co_await engine::NextFrame{};
  }
}

Routine ButtonExtensions::ClickAnimation() {
  m_onClickAction = true;
  if (m_animMode == AnimationMode::Scale) {
    co_await ScaleTo(m_maxScale, 0.2f);
    co_await ScaleTo(1, 0.1f);
  } else {
    co_await PlayCurve(m_onClickAnimation);
  }
  m_onClickAction = false;
}

DEFINE_FIELDS(DefaultTapSound, Component, m_sound);

// The control is looked up at the press: by the release its click may have hidden it.
void DefaultTapSound::OnFrame() {
  constexpr float kLongestTap = 10;  // pixels; more is a drag
  if (engine::TouchCount() == 0) return;
  const engine::Touch touch = engine::GetTouch(0);
  if (touch.phase == engine::TouchPhase::Began) {
    // A press anywhere else clears the position, so its release stays silent.
    m_pressedAt = IsSilentButtonAt(touch.position) ? std::optional(touch.position) : std::nullopt;
  } else if (touch.phase == engine::TouchPhase::Ended && m_pressedAt) {
    // From (100, 100) to (103, 104) is 5 pixels and sounds; to (106, 108) is exactly 10 and does
    // not.
    if (glm::distance(*m_pressedAt, touch.position) < kLongestTap) WWiseManager::Play(m_sound);
    m_pressedAt.reset();
  }
}

}  // namespace Kalvon::ZarnVorda
