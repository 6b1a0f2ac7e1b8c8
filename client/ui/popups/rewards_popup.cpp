/*
 * Fills a list with one view for each reward and shows it in a popup. The popup turns its root on,
 * finds the list below itself and hands it the rewards without duplicates. Each close button leads
 * to Hide, which turns the root off and tells the listeners.
 */
#include "client/ui/popups/rewards_popup.h"

#include "client/ui/common/views.h"
#include "sdk/gamedata/items.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(RewardItemListUI, ItemListUI, m_itemTemplate);

void RewardItemListUI::Show(const SDK::ItemCollection& rewards, const Callback& callback) {
  ItemListUI::Show(*m_itemTemplate, static_cast<int>(rewards.Count()), [&](int index) {
    // View and reward share the index. The callback comes after this, so it can change what
    // Initialize has set.
    m_instances[index]->Initialize(rewards.Items()[index]);
    if (callback) callback(*m_instances[index]);
  });
}

void RewardItemListUI::Show(const SDK::Item& reward, const Callback& callback) {
  Show(SDK::ItemCollection(std::vector{reward}), callback);
}

DEFINE_FIELDS(UIRewardsPopup, Component, m_visualRoot, m_closeButtons, &UIRewardsPopup::Hide);

void UIRewardsPopup::OnStart() {
  for (const Ref<Button>& button : m_closeButtons) OnTap(button, *this, [this] { Hide(); });
}

void UIRewardsPopup::Show(const SDK::ItemCollection& rewards) {
  m_visualRoot->SetActive(true);
  Ref(GetObject().GetBelow<RewardItemListUI>(true))->Show(SDK::ItemCollection(rewards.ItemsWithoutDuplicates()));
}

void UIRewardsPopup::Hide() {
  m_visualRoot->SetActive(false);
  // Raised at each call, even if the popup was hidden already.
  OnCloseEvent.Raise();
}

}  // namespace Kalvon::ZarnVorda
