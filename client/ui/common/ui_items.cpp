/*
 * Shows and hides items through a canvas group or by switching an object on and off. Both forms
 * change the view first and call the base last, which raises the event, so listeners find the new
 * state. A call that would change nothing returns early and raises no event.
 */
#include "client/ui/common/ui_items.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(UIItemCanvasGroup, UIItemBase, container);

void UIItemCanvasGroup::Show() {
  if (IsBeingShown()) return;
  ShowHideCanvasGroup(*container, true);
  UIItemBase::Show();
}

void UIItemCanvasGroup::Hide() {
  if (!IsBeingShown()) return;
  ShowHideCanvasGroup(*container, false);
  UIItemBase::Hide();
}

// Opacity alone would leave an invisible group catching touches, so both flags change with it.
void UIItemCanvasGroup::ShowHideCanvasGroup(CanvasGroup& canvas, bool state) {
  canvas.alpha = state ? 1 : 0;
  canvas.interactable = canvas.blocksTouches = state;
}

DEFINE_FIELDS(UIItemGeneric, UIItemBase, container);

void UIItemGeneric::Show() {
  if (IsBeingShown()) return;
  container->SetActive(true);
  UIItemBase::Show();
}

void UIItemGeneric::Hide() {
  if (!IsBeingShown()) return;
  container->SetActive(false);
  UIItemBase::Hide();
}

DEFINE_FIELDS(UIItemBase, Component, onShow, onHide, &UIItemBase::Show, &UIItemBase::Hide);

DEFINE_FIELDS(UIBaseRewardItem, Component);

}  // namespace Kalvon::ZarnVorda
