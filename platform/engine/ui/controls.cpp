/*
 * Turns taps and drags into changes of buttons, toggles and sliders, and raises their events. The
 * pointer handlers ask IsInteractable first, while Press, SetOn and SetValue called from code do
 * not. Toggle and Slider store the new value before they raise changed, so a listener reads it
 * already, and their SetWithoutNotify takes the same path without the event.
 */
#include "platform/engine/ui/controls.h"

#include <algorithm>
#include <cmath>

#include "platform/engine/content/theme.h"
#include "platform/engine/motion/tween.h"
#include "platform/engine/ui/parts.h"

namespace engine {

DEFINE_FIELDS(Control, Component, interactable, greysOut);

Text* Control::GetLabel() const { return GetObject().GetBelow<Text>(true); }

bool Control::IsInteractable() const {
  if (!interactable) return false;
  // The walk begins at the control's own object. One enabled group that refuses is enough, and no
  // group further down can undo it.
  for (const Object* object = &GetObject(); object; object = object->Parent()) {
    const Rect* rect = object->GetRect();
    const CanvasGroup* group = rect ? rect->Parts().group : nullptr;
    if (group && group->Enabled() && !group->interactable) return false;
  }
  return true;
}

// --- button

DEFINE_FIELDS(Button, Control, clicked, &Button::Press);

void Button::Press() {
  if (m_running) return;
  clicked.Raise();
  // The task is looked at after clicked was raised, so a listener that calls Runs decides what
  // this very press starts. The token is tested before the pointer is followed, because the owner
  // may be gone.
  if (m_task && !m_taskOwnerLife.expired()) base::Detach(RunTask(*this, m_task, *m_taskOwner));
}

void Button::Runs(const Lifetime& owner, std::function<Task<>()> task) {
  m_taskOwner = &owner;
  m_taskOwnerLife = owner.Token();
  m_task = std::move(task);
}

// Static, with a Ref to the button and its own copy of the function, so that the task can outlive
// the button and what the lambda captured stays valid until the end.
Task<> Button::RunTask(Ref<Button> button, std::function<Task<>()> task, const Lifetime& owner) {
  button->m_running = true;
  base::OnExit release([&button] {
    if (button) button->m_running = false;
  });
  // Taken before task() is called, as that call may run code that ends the owner; afterwards the
  // owner is touched only while the token holds.
  const std::weak_ptr<const void> ownerLife = owner.Token();
  const Task<> running = task();
  if (!ownerLife.expired()) running.EndWith(owner);
  co_await running;
}

void Button::OnPointerClick(const PointerEvent&) {
  if (IsInteractable()) Press();
}

// --- toggle

const bool Toggle::s_known = AddType<Toggle>("Toggle");

void Toggle::Describe(Fields& fields) {
  Control::Describe(fields);
  fields("On, group, mark, changed, SetOn", m_on, group, mark, changed, &Toggle::SetOn);
}

static Rect* KnobOf(const Toggle& toggle) {
  Object* knob = toggle.GetObject().FindBelow("Knob");
  return knob ? knob->GetRect() : nullptr;
}

// Under a finger the knob slides over; set by code it stands there at once.
void Toggle::OnPointerClick(const PointerEvent&) {
  if (!IsInteractable()) return;
  const Ref<Rect> knob = KnobOf(*this);
  auto leftEdge = [&] { return knob->LocalPosition().x + knob->Local().x; };
  // Read before SetOn, which moves the knob. The left edge is compared rather than the position,
  // since Show changes the pivot too.
  const float from = knob ? leftEdge() : 0;
  SetOn(!m_on);
  if (!knob) return;
  FinishTweens(*knob);
  const Vec2 rest = knob->AnchoredPosition();
  // Puts the knob back to where it was seen: with the edge at 4 before and at 44 now, it is
  // shifted by -40 and then slides to its rest.
  knob->SetAnchoredPosition(rest + Vec2(from - leftEdge(), 0));
  AnchorTo(*knob, rest, 0.14f).RealTime();
}

void Toggle::Set(bool on, bool notify) {
  if (on == m_on) return;
  // Held as Refs because listeners run in the loop below and may destroy toggles or switch them,
  // which is also why each is tested again there.
  std::vector<Ref<Toggle>> others;
  if (group) {
    for (Toggle* other : FindAll<Toggle>(true)) {
      if (other != this && other->m_on && other->group == group) others.push_back(other);
    }
    // The last one that is on in a group cannot be turned off unless the group allows none, so a
    // tap on it changes nothing.
    if (!on && !group->allowNone && others.empty()) return;
  }
  // Set before the others are told, so their listeners already find the new choice.
  m_on = on;
  if (on) {
    for (const Ref<Toggle>& other : others) {
      if (!other || !other->m_on) continue;
      other->m_on = false;
      other->Show();
      if (notify) other->changed.Raise(false);
    }
  }
  Show();
  if (notify) changed.Raise(on);
}

// A switch has a knob that stands at one end of its track; everything else shows a mark.
void Toggle::Show() {
  if (mark) mark->SetActive(m_on);
  if (Rect* rect = KnobOf(*this)) {
    // A knob halfway through its slide would give a wrong margin below. The margin is the distance
    // from the track's end, kept for the other end: 4 from the left becomes -4 from the right.
    FinishTweens(*rect);
    float end = m_on ? 1 : 0, margin = std::abs(rect->AnchoredPosition().x);
    rect->SetAnchorMin({end, rect->AnchorMin().y});
    rect->SetAnchorMax({end, rect->AnchorMax().y});
    rect->SetPivot({end, rect->Pivot().y});
    rect->SetAnchoredPosition({m_on ? -margin : margin, rect->AnchoredPosition().y});
  }
  Object* track = GetObject().FindBelow("Track");
  if (Image* image = track ? track->Get<Image>() : nullptr) image->colour = ThemeColour(m_on ? "good" : "line");
}

// --- slider

const bool Slider::s_known = AddType<Slider>("Slider");

void Slider::Describe(Fields& fields) {
  Control::Describe(fields);
  fields("minimum, maximum, wholeNumbers, Value, fill, handle, changed, SetValue", minimum, maximum, wholeNumbers,
         m_value, fill, handle, changed, &Slider::SetValue);
}

void Slider::SetValue(float value) {
  float former = m_value;
  SetWithoutNotify(value);
  // Compares what was stored, not what was asked for: at the maximum of 10, SetValue(15) raises
  // nothing.
  if (m_value != former) changed.Raise(m_value);
}

void Slider::SetWithoutNotify(float value) {
  if (wholeNumbers) value = std::round(value);
  // The inner max keeps the bounds in order, as std::clamp requires, when maximum lies below
  // minimum; the value is then minimum.
  m_value = std::clamp(value, minimum, std::max(minimum, maximum));
  float share = Normalised();
  if (fill && fill->kind == Image::Kind::Filled) {
    fill->fillAmount = share;
  } else if (fill) {
    Rect& rect = *fill->GetRect();
    rect.SetAnchorMax({share, rect.AnchorMax().y});
  }
  if (handle) {
    handle->SetAnchorMin({share, handle->AnchorMin().y});
    handle->SetAnchorMax({share, handle->AnchorMax().y});
  }
}

// Bounds without a range give 0 instead of a division by zero.
float Slider::Normalised() const { return maximum > minimum ? (m_value - minimum) / (maximum - minimum) : 0; }
void Slider::SetNormalised(float share) { SetValue(minimum + share * (maximum - minimum)); }

// The finger's place on whatever the handle moves along.
void Slider::Follow(const PointerEvent& event) {
  if (!IsInteractable()) return;
  const Object* track = handle ? handle->GetObject().Parent() : nullptr;
  const Rect& rect = track && track->GetRect() ? *track->GetRect() : *GetRect();
  Area area = rect.Local();
  if (area.width <= 0) return;
  // On a track from -100 with a width of 200, a finger at 50 gives 0.75. Beyond the ends the share
  // leaves 0 to 1, and SetValue clamps the result.
  SetNormalised((rect.ScreenToLocal(event.position, event.camera.Get()).x - area.x) / area.width);
}

DEFINE_FIELDS(ToggleGroup, Component, allowNone);

}  // namespace engine
