#pragma once
// A list inside a page of the menu. The first pixels of a drag decide whether the list moves or the pages do.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

class Navigation;

class ScrollRectExtended : public ScrollView {
  DECLARE_FIELDS();

 public:
  bool IsBeingFocused() const { return m_isBeingFocused; }  // the drag is this view's
  void SetIsBeingFocused(bool focused) { m_isBeingFocused = focused; }
  Vec2 GetChildFocusPosition(const Object& child) const;  // of the content, with the child at the viewport's origin

  void OnPotentialDrag(const engine::PointerEvent& event) override;
  void OnBeginDrag(const engine::PointerEvent& event) override;
  void OnDrag(const engine::PointerEvent& event) override;
  void OnEndDrag(const engine::PointerEvent& event) override;

 private:
  void OnWake() override;
  void OnFrame() override;
  void DecideFocus(const engine::PointerEvent& event);

  Ref<Navigation> m_navigation;
  base::Subscription m_navigationBegins;
  std::optional<Vec2> m_initialDragPosition;  // until it is decided
  bool m_isBeingFocused = false;
};

}  // namespace Kalvon::ZarnVorda
