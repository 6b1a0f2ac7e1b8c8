#pragma once
// Rewards as a list, and the popup that shows one.

#include "client/engine.h"
#include "client/ui/common/ui_items.h"
#include "client/ui/controls/item_list.h"

namespace Kalvon::SDK {
class ItemCollection;
}

namespace Kalvon::ZarnVorda {

class RewardItemListUI : public ItemListUI<UIBaseRewardItem> {
  DECLARE_FIELDS();

 public:
  using Callback = std::function<void(UIBaseRewardItem&)>;  // with each view, once it is filled
  void Show(const SDK::ItemCollection& rewards, const Callback& callback = {});
  void Show(const SDK::Item& reward, const Callback& callback = {});

 private:
  Ref<UIBaseRewardItem> m_itemTemplate;
};

class UIRewardsPopup : public Component {
  DECLARE_FIELDS();

 public:
  void Show(const SDK::ItemCollection& rewards);  // one entry for each distinct item
  void Hide();
  bool IsBeingShown() const { return m_visualRoot->ActiveSelf(); }

  Event<> OnCloseEvent;

 private:
  void OnStart() override;

  Ref<Object> m_visualRoot;
  std::vector<Ref<Button>> m_closeButtons;
};

}  // namespace Kalvon::ZarnVorda
