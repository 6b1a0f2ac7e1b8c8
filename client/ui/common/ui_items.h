#pragma once
// Bases of list items and tab panels that are shown and hidden, and of the view of one reward.

#include "client/engine.h"

namespace Kalvon::SDK {
struct Item;
}

namespace Kalvon::ZarnVorda {

class UIItemBase : public Component {
  DECLARE_FIELDS();

 public:
  virtual void Hide() { onHide.Raise(); }
  virtual void Show() { onShow.Raise(); }
  virtual bool IsBeingShown() const = 0;

  engine::LayoutEvent<> onShow, onHide;
};

// Stays active while it is hidden.
class UIItemCanvasGroup : public UIItemBase {
  DECLARE_FIELDS();

 public:
  void Hide() override;
  void Show() override;
  bool IsBeingShown() const override { return container->alpha > 0; }
  static void ShowHideCanvasGroup(CanvasGroup& canvas, bool state);

  Ref<CanvasGroup> container;
};

class UIItemGeneric : public UIItemBase {
  DECLARE_FIELDS();

 public:
  void Hide() override;
  void Show() override;
  bool IsBeingShown() const override { return container->ActiveSelf(); }

  Ref<Object> container;
};

class UIBaseRewardItem : public Component {
  DECLARE_FIELDS();

 public:
  virtual void Initialize(const SDK::Item& item) = 0;
};

}  // namespace Kalvon::ZarnVorda
