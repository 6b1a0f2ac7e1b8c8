/*
 * Turns touches, the wheel and key strokes into calls on the components that handle them. In each
 * pointer step the router forgets fingers that are gone, then takes each touch through Begin, Move
 * and End; a Press per finger remembers who gets which event. The last tap outlives its press, so
 * that a quick second tap doesn't hit something that has just appeared at the same place. The
 * wheel goes to the scroll views under the pointer, and strokes go to the focused text input. The
 * queries at the end that need the router answer null or false while there is no module.
 */
#include "platform/engine/ui/pointer.h"

#include <map>

#include "platform/engine/core/module.h"
#include "platform/engine/draw/camera.h"
#include "platform/engine/draw/window.h"
#include "platform/engine/input/input.h"
#include "platform/engine/input/keyboard.h"
#include "platform/engine/ui/controls.h"
#include "platform/engine/ui/scroll_view.h"
#include "platform/engine/ui/text_input.h"
#include "platform/engine/ui/touch.h"

namespace engine {
namespace {

// A press that moves further becomes a drag.
constexpr float kDragDistance = 10;

// In a window 1000 pixels wide, taps less than 50 pixels apart count as the same place.
constexpr float kSamePlaceShare = 0.05f;  // of the window's width

template <class I>
bool Handles(const Object& object) {
  for (const auto& component : object.Components()) {
    if (component->Enabled() && dynamic_cast<I*>(component.get())) return true;
  }
  return false;
}

// The nearest object, from the given one upwards, with an enabled component of type I; null if
// there is none or if it starts from null.
template <class I>
Object* HandlerOf(Object* object) {
  while (object && !Handles<I>(*object)) object = object->Parent();
  return object;
}

template <class I>
void Send(const Ref<Object>& target, void (I::*handler)(const PointerEvent&), const PointerEvent& event) {
  Object* object = target.Get();
  if (!object || !object->ActiveInScene()) return;
  // Handlers may add and remove components.
  std::vector<Ref<Component>> components(object->Components().size());
  std::ranges::transform(object->Components(), components.begin(), [](auto& each) { return Ref<Component>(*each); });
  // Works on the references taken above: a component destroyed meanwhile is passed over, one added
  // meanwhile misses this event, and one that an earlier handler has disabled gets nothing.
  for (const Ref<Component>& component : components) {
    auto* receiver = dynamic_cast<I*>(component.Get());
    if (receiver && component->Enabled()) Guarded(*component, [&] { (receiver->*handler)(event); });
  }
}

// What one finger does, from its Began until TouchOf no longer knows it. End leaves the entry in
// place, so IsOnUi can still answer for a finger that has just lifted.
struct Press {
  PointerEvent event;
  Ref<Object> top;          // under the finger as the frame found it, before anything answers to the touch
  Ref<Object> touched;      // the same when the finger came down
  Ref<Object> down, click;  // who got the press, who would get the click
  Ref<Object> enter, exit;  // who is told that the finger has come or gone
  Ref<Object> drag;         // who would get a drag
  bool inside = true;       // the finger is over what it entered
  bool hasMoved = false, dragging = false, isUp = false;
  bool beganOnUi = false, isOnUi = false;
};

// Names a tap by the object that would answer it, so that touching a button's label or its
// background means the same target.
Object& TargetOf(Object& touched) {
  Object* handler = TapHandlerOf(touched);
  return handler ? *handler : touched;
}

// Who taps again at the same place means what was there. What has come since takes no tap before he could look at it.
class LastTap {
 public:
  LastTap(Vec2 position, Object& target, bool clicks)
      : m_position(position),
        m_target(target),
        m_there(target),
        m_name(target.name),
        m_tag(target.tag),
        m_list(ListOf(target)),
        m_clicked(clicks) {}

  // Notes the moment when something else comes to lie at the tapped place. It runs every frame,
  // since the age of the newcomer is counted from that moment and not from the next tap.
  void Watch() {
    const std::vector<TouchedObject> under = Touched(m_position);
    Object* there = under.empty() ? nullptr : &TargetOf(*under.front().object);
    if (m_there.Get() == there) return;
    m_there = there;
    m_came = Time().realTime;
  }

  // True if this tap should be lost. Far away, on the same target or on the same list after a tap
  // that clicked nothing, it counts at once; otherwise the newcomer must have been there long
  // enough. top may be null: a place that has just become empty loses taps too.
  bool IsTooEarly(Vec2 pixels, Object* top) {
    if (glm::distance(pixels, m_position) >= kSamePlaceShare * static_cast<float>(Window::Size().x)) return false;
    if (top && (&TargetOf(*top) == m_target.Get() || HasOnlyMoved(*top))) return false;
    Watch();
    if (MeansTheSame()) return false;
    const double now = Time().realTime, age = now - m_came;
    if (IsNextOfList()) return age < kLookAtNextSeconds;
    // Each lost tap prolongs the wait, up to three times kLookSeconds. Counted in that unit, with
    // taps at 0.8, 1.6, 2.4 and 3.2 after the newcomer came, the first three are lost and the
    // fourth counts. Without the upper limit a steady rhythm would be lost for ever.
    return age < kLookSeconds || (age < 3 * kLookSeconds && now - m_lost < kLookSeconds);
  }

  void Lose() { m_lost = Time().realTime; }

 private:
  static ScrollView* ListOf(const Object& object) { return object.GetAbove<ScrollView>(); }

  // Who taps on a page that still moves may click nothing, and tries again.
  bool HasOnlyMoved(const Object& top) const { return !m_clicked && m_list && ListOf(top) == m_list.Get(); }

  // As the back buttons of two pages do.
  bool MeansTheSame() const { return !m_tag.empty() && m_there && m_there->tag == m_tag; }

  // Who claims one row after the other knows what comes.
  bool IsNextOfList() const { return m_list && m_there && m_there->name == m_name && ListOf(*m_there) == m_list.Get(); }

  static constexpr double kLongAgo = -9, kLookAtNextSeconds = 0.3;

  Vec2 m_position;
  Ref<Object> m_target, m_there;  // what he tapped, and what lies there now
  std::string m_name, m_tag;      // of the target, which may be gone
  Ref<ScrollView> m_list;
  bool m_clicked;
  double m_came = kLongAgo;
  double m_lost = kLongAgo;  // a tap that came too early; many tap in a rhythm, though not for ever
};

class Router {
 public:
  void BeginFrame() {
    std::erase_if(m_presses, [](const auto& entry) { return !TouchOf(entry.first); });
    if (m_lastTap) m_lastTap->Watch();
  }

  void Handle(const Touch& touch) {
    if (touch.phase == TouchPhase::Began) {
      Press& press = m_presses[touch.finger] = {};
      press.event.pointer = touch.finger;
      press.event.position = press.event.pressPosition = touch.position;
    }
    auto found = m_presses.find(touch.finger);
    // A touch whose Began was not handled here has no press and is ignored.
    if (found == m_presses.end()) return;
    Press& press = found->second;
    press.event.delta = touch.position - press.event.position;
    press.event.position = touch.position;
    // Stays set once reached: a finger that goes 12 pixels away and comes back has still moved.
    press.hasMoved |= glm::distance(touch.position, press.event.pressPosition) >= kDragDistance;
    const std::vector<TouchedObject> under = Touched(touch.position);
    press.top = under.empty() ? nullptr : under.front().object;
    // A press that began on the user interface stays there until it has moved, even if what it
    // touched vanishes under the resting finger. Outside the picture counts as user interface as
    // well.
    press.isOnUi = press.top || !IsInPicture(touch.position) || (press.beganOnUi && !press.hasMoved);
    if (touch.phase == TouchPhase::Began) return Begin(press, under.empty() ? nullptr : under.front().camera);

    // Relies on the order of TouchPhase: whatever comes from Ended on lifts the finger, but only
    // Ended itself may click.
    const bool ends = touch.phase >= TouchPhase::Ended;
    if (!ends || press.event.delta != Vec2(0)) Move(press);
    if (ends) End(press, touch.phase == TouchPhase::Ended);
  }

  bool IsOnUi(int finger) const {
    auto found = m_presses.find(finger);
    return found != m_presses.end() && found->second.isOnUi;
  }

  bool Presses(const Object& object) const {
    return std::ranges::any_of(m_presses, [&](const auto& entry) {
      const Press& press = entry.second;
      return press.inside && !press.isUp && (press.down.Get() == &object || press.click.Get() == &object);
    });
  }

  bool FallsThrough(Vec2 pixels, Object* top) { return m_lastTap && m_lastTap->IsTooEarly(pixels, top); }

  Ref<Object> selected;

 private:
  void Begin(Press& press, Camera* camera) {
    Object* top = press.top.Get();
    LeaveFocus(top);
    const bool fallsThrough = FallsThrough(press.event.position, top);
    // A lost tap counts as one on the user interface even where nothing lies, so IsOnUi reports it
    // as such.
    press.beganOnUi = press.isOnUi = press.isOnUi || fallsThrough;
    // A lost tap keeps the former one to compare with; a tap that counts clears it, and End stores
    // the new one.
    fallsThrough ? m_lastTap->Lose() : m_lastTap.reset();
    if (!top) return;

    press.event.camera = camera;
    // Also set for a lost tap, which therefore can still scroll. Without PressDown it has nobody
    // to click, and End doesn't remember it.
    press.drag = HandlerOf<IDrag>(top);
    if (!fallsThrough) PressDown(press, *top);
    Send(press.drag, &IPotentialDrag::OnPotentialDrag, press.event);
  }

  void PressDown(Press& press, Object& top) {
    press.touched = top;
    press.click = HandlerOf<IPointerClick>(&top);
    press.enter = HandlerOf<IPointerEnter>(&top);
    press.exit = HandlerOf<IPointerExit>(&top);
    press.down = HandlerOf<IPointerDown>(&top);
    // Without a handler for the press itself, the one for the click or for the release stands in,
    // so that IsPressed and OnPointerUp have an object to go by.
    if (!press.down) press.down = press.click ? press.click.Get() : HandlerOf<IPointerUp>(&top);
    press.event.pressed = press.down;
    const Control* control = top.GetAbove<Control>();
    selected = control ? &control->GetObject() : nullptr;

    Send(press.enter, &IPointerEnter::OnPointerEnter, press.event);
    Send(press.down, &IPointerDown::OnPointerDown, press.event);
  }

  // Whoever writes is done when the finger goes elsewhere.
  static void LeaveFocus(const Object* touched) {
    TextInput* focused = FocusedInput();
    if (!focused) return;
    if (!touched || !touched->IsWithin(focused->GetObject())) focused->Unfocus();
  }

  void Move(Press& press) {
    if (press.event.delta != Vec2(0) && (press.enter || press.exit || press.click || press.down)) {
      // The finger is inside while it is over the first of these that exists. Enter and exit are
      // sent only when that changes, and a resting finger isn't checked.
      const Object* area = press.exit ? press.exit.Get() : press.enter ? press.enter.Get() : press.down.Get();
      bool inside = area && press.top && press.top->IsWithin(*area);
      if (inside != press.inside) {
        press.inside = inside;
        if (inside) {
          Send(press.enter, &IPointerEnter::OnPointerEnter, press.event);
        } else {
          Send(press.exit, &IPointerExit::OnPointerExit, press.event);
        }
      }
    }
    if (!press.drag) return;
    if (!press.dragging && press.hasMoved) {
      press.dragging = true;
      m_lastTap.reset();  // who scrolls a page has looked at it
      // OnPotentialDrag went to the nearest handler; from here on the drag may belong to one
      // further out.
      press.drag = FittingDrag(press);
      press.event.dragged = press.drag;
      // A button in a scroll view gets its release now and loses its click, since the view takes
      // over. An object that is both pressed and dragged stays down and may still be clicked at
      // the end.
      if (press.down != press.drag) {
        Up(press);
        press.click = nullptr;
      }
      Send(press.drag, &IBeginDrag::OnBeginDrag, press.event);
    }
    if (press.dragging) Send(press.drag, &IDrag::OnDrag, press.event);
  }

  // A row that scrolls sideways leaves other movements to the page in which it lies.
  static Object* FittingDrag(const Press& press) {
    Vec2 way = glm::abs(press.event.position - press.event.pressPosition);
    int axis = way.x > way.y ? 0 : 1;
    for (Object* object = press.drag.Get(); object; object = HandlerOf<IDrag>(object->Parent())) {
      const ScrollView* view = object->Get<ScrollView>();
      if (!view) break;
      if (view->Moves(axis)) return object;
    }
    return press.drag.Get();
  }

  static void Up(Press& press) {
    // The start of a drag may have sent the release already; it must not come twice.
    if (std::exchange(press.isUp, true)) return;
    Send(press.down, &IPointerUp::OnPointerUp, press.event);
  }

  void End(Press& press, bool clicks) {
    // Settled before any handler runs, because OnPointerUp may change the page. The click needs
    // the finger to end over the same click handler that it came down on.
    const bool endsOnClicked = press.click && HandlerOf<IPointerClick>(press.top.Get()) == press.click.Get();
    if (clicks && !press.dragging && press.touched) {
      // Stored before the release and the click are sent: they may destroy the target, whose name
      // and tag are needed later.
      m_lastTap.emplace(press.event.pressPosition, TargetOf(*press.touched), endsOnClicked);
    }
    Up(press);
    if (clicks && endsOnClicked) Send(press.click, &IPointerClick::OnPointerClick, press.event);
    if (press.dragging) Send(press.drag, &IEndDrag::OnEndDrag, press.event);
    if (press.inside) Send(press.exit, &IPointerExit::OnPointerExit, press.event);
  }

  std::map<int, Press> m_presses;
  std::optional<LastTap> m_lastTap;
};

Router* g_router = nullptr;

// Touches, the wheel and the keyboard on their way to the user interface.
class PointerModule : public Module {
 public:
  PointerModule() { g_router = &m_router; }
  ~PointerModule() override { g_router = nullptr; }

  void Run(FrameStep step) override {
    if (step != FrameStep::Pointer) return;
    m_router.BeginFrame();
    for (int i = 0; i < TouchCount(); ++i) m_router.Handle(GetTouch(i));
    if (WheelNotches() != Vec2(0)) Wheel();
    if (FocusedInput() && !Strokes().empty()) {
      // Taken even if a stroke ends the focus; the loop asks for the focused input anew each time,
      // so the remaining strokes go to whichever has it then, or to none.
      SwallowKeys();
      for (const Stroke& stroke : Strokes()) {
        if (TextInput* input = FocusedInput()) Guarded(&input->GetObject(), [&] { input->Handle(stroke); });
      }
    }
  }

 private:
  // What has nothing to scroll leaves the wheel to the page around it.
  static void Wheel() {
    const std::vector<TouchedObject> under = Touched(PointerPosition());
    bool isNearest = true;
    for (Object* object = under.empty() ? nullptr : under.front().object; object; object = object->Parent()) {
      ScrollView* view = object->Get<ScrollView>();
      if (!view || !view->Enabled()) continue;
      // The nearest enabled view may take the wheel whichever way it scrolls; those further out
      // are asked only if they scroll vertically. The first that returns true ends the search.
      if ((std::exchange(isNearest, false) || view->vertical) && view->Wheel(WheelNotches())) return;
    }
  }

  Router m_router;
};

const bool s_pointerAdded =
    AddModule(20, [](const Options&) -> std::unique_ptr<Module> { return std::make_unique<PointerModule>(); });

}  // namespace

Object* ClickHandlerOf(Object& object) { return HandlerOf<IPointerClick>(&object); }
// Unlike ClickHandlerOf, this also stops at an object that handles only the press or the release.
Object* TapHandlerOf(Object& touched) {
  Object* object = &touched;
  while (object && !Handles<IPointerClick>(*object) && !Handles<IPointerDown>(*object) &&
         !Handles<IPointerUp>(*object)) {
    object = object->Parent();
  }
  return object;
}

Object* SelectedObject() { return g_router ? g_router->selected.Get() : nullptr; }
bool IsOnUi(int finger) { return g_router && g_router->IsOnUi(finger); }
// Asks without recording a lost tap, so the question itself doesn't prolong the wait.
bool FallsThrough(Vec2 pixels, Object& top) { return g_router && g_router->FallsThrough(pixels, &top); }
bool IsPressed(const Control& control) { return g_router && g_router->Presses(control.GetObject()); }

}  // namespace engine
