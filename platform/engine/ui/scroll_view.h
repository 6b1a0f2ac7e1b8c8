#pragma once
// A viewport through which a larger content is seen and moved with the finger.

#include "platform/engine/core/fields.h"
#include "platform/engine/ui/pointer.h"
#include "platform/engine/ui/rect.h"

namespace engine {

// Derived classes override the drag operations and call these when the drag is theirs.
class ScrollView : public Component, public IPotentialDrag, public IBeginDrag, public IDrag, public IEndDrag {
  DECLARE_FIELDS();

 public:
  Ref<Rect> content, viewport;  // the viewport cuts off drawing and touches
  bool horizontal = false, vertical = true;
  bool inertia = true, elastic = true;

  bool Moves(int axis) const { return axis == 0 ? horizontal : vertical; }

  // 0 to 1; vertically 1 is the top. Content that fits stands at 0, 1 and cannot be moved by these.
  Vec2 Position() const;
  void SetPosition(Vec2 position);
  float HorizontalPosition() const { return Position().x; }
  float VerticalPosition() const { return Position().y; }
  void SetHorizontalPosition(float position) { SetOn(0, position); }
  void SetVerticalPosition(float position) { SetOn(1, position); }

  Vec2 velocity{0};  // of the content, units per second
  void StopMovement() { velocity = Vec2(0); }
  LayoutEvent<Vec2> moved;  // once per frame with a change, whoever caused it

  void OnPotentialDrag(const PointerEvent& event) override;
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;
  virtual bool Wheel(Vec2 notches);  // false when there is nothing to scroll
  void KeepWithinContent();          // at once, after the content has changed
  const Rect* View() const;          // the viewport; its own rectangle when it has none

 protected:
  void OnLateFrame() override;
  void OnDisable() override;

 private:
  struct Extent {
    float view = 0, content = 0;  // lengths
    float hidden = 0;             // of the content, before the viewport begins
    float Excess() const;         // how much of that is beyond an end
  };
  Extent On(int axis) const;
  void SetOn(int axis, float position);
  void Shift(int axis, float distance);
  void Advance(int axis, float step);
  void UpdateBar();

  bool m_dragging = false;
  Vec2 m_lastLength{0};
  Vec2 m_dragStart{0}, m_hiddenAtStart{0};
  std::optional<Vec2> m_lastPlace, m_lastPosition;
};

}  // namespace engine
