#pragma once
// The views of one reward. screens/chests/RewardItem is the game's, in any size of 3 : 4.

#include "client/ui/common/ui_items.h"
#include "client/ui/effects/top_bar_flights.h"

namespace Kalvon::ZarnVorda {

class ShopContent;

// Shows it with the store's panel for its kind.
class ZarnRewardItem : public UIBaseRewardItem {
  DECLARE_FIELDS();

 public:
  void Initialize(const SDK::Item& item) override;
  StoreItemType GetItemType(const SDK::Item& item) const;  // Bundle for whatever is no card, coin or gem
  void HideName();

 private:
  Ref<Text> m_itemName;
  std::map<StoreItemType, Ref<ShopContent>> m_itemContentByType;
  std::string m_currencyType = "currency", m_cardType = "card";
};

// Keeps it in a box until that is tapped.
class LootBoxUI : public UIBaseRewardItem {
  DECLARE_FIELDS();

 public:
  void Initialize(const SDK::Item& item) override { m_reward->Initialize(item); }
  void Open();

 private:
  void OnWake() override;

  Ref<Object> m_lootboxRoot, m_rewardRoot;
  Ref<Button> m_mainBtn;
  Ref<UIBaseRewardItem> m_reward;
};

// By the player's cards before the reward, where those are known: of each its level and copies.
bool IsNewCardReward(const SDK::Item& reward, const std::optional<std::map<std::string, std::pair<int, int>>>& before);

// The light and the tag that mark a card which the player did not have before.
class ZarnChestRewardSelectedCardVFXs : public Component {
  DECLARE_FIELDS();

 public:
  void ShowIsNewIcon() { m_newCardIcon->alpha = 1; }
  engine::Tween PlayIsNewCardAnimation();  // answers with the wait before it begins
  void HideIsNewCardAnimation();

 private:
  void Celebrate();

  Ref<Object> m_targetOwner;
  Ref<CanvasGroup> m_newCardIcon, m_newCardVfx, m_newCardVfxOverlay;
  float m_isNewCardAnimationDelay = 0.1f, m_isNewCardAnimationIconDelay = 0.5f, m_isNewCardAnimationDuration = 0.4f;
  float m_isNewCardAnimationFromScale = 1.2f, m_isNewCardAnimationToScale = 1;
};

}  // namespace Kalvon::ZarnVorda
