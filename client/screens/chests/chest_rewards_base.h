#pragma once
// The screen that shows what the player has just been given, one reward for each tap. This is its plain form.

#include "client/app/core/singleton.h"
#include "sdk/gamedata/items.h"

namespace Kalvon::SDK {
class CardTemplate;
}

namespace Kalvon::ZarnVorda {

class CardsBarUI;
class CurrencyText;
class RewardItemListUI;
class UIBaseRewardItem;

class ChestRewardsUI : public MonoSingleton<ChestRewardsUI> {
  DECLARE_FIELDS();

 public:
  virtual void Show(const SDK::ItemCollection& rewards, engine::Asset<Sprite> chestIcon);  // the icon may be null
  virtual void Close();                                                                    // and asks for the profile
  bool IsBeingShown() const { return m_visualRoot->ActiveSelf(); }
  bool IsActive() const { return m_visualRoot && IsBeingShown(); }

 protected:
  static bool IsCardReward(const SDK::Item& item) { return item.type == "card"; }
  static bool IsCurrencyReward(const SDK::Item& item) { return item.type == "currency"; }

  void OnSingletonAwake() override;
  void Open(const SDK::ItemCollection& rewards, engine::Asset<Sprite> chestIcon);  // all of Show but the first reward
  virtual void OnInputDown();
  virtual void UpdateReward();
  virtual void UpdateRemainingLabel();
  virtual void SetBar(const SDK::CardTemplate& card, const SDK::Item& reward);
  virtual void DisplayCardValue(int initial, int target);
  virtual void DisplayCurrencyValue(int initial, int target);
  virtual std::string GetLevelText(int level, bool nextLevel) const;
  virtual void OnShowReward(UIBaseRewardItem&) {}

  // All of the bar but its value. Answers with the player's copies; with nothing at the card's highest level.
  std::optional<int> PrepareBar(const SDK::CardTemplate& card, const SDK::Item& reward);

  Ref<Object> m_visualRoot;
  Ref<Text> m_remainingLabel;
  Ref<Image> m_icon;
  Ref<Object> m_cardContainer, m_currencyContainer;
  Ref<CardsBarUI> m_cardsBar;
  Ref<Text> m_cardNameLabel, m_rarityLabel, m_levelLabel, m_nextLevelLabel;
  Ref<Object> m_upgradeAvailable;
  Ref<Text> m_currencyLabel;
  Ref<CurrencyText> m_currencyAmountLabel;

  std::vector<SDK::Item> m_rewards;  // one for each type and id
  base::Subscription m_touches;

 private:
  Ref<RewardItemListUI> m_rewardsItemList;
  std::size_t m_rewardIndex = 0;
};

}  // namespace Kalvon::ZarnVorda
