#pragma once
// The one popup that shows a card in detail, with what its next level costs and a button to pay for it.

#include "client/app/core/singleton.h"
#include "client/screens/cards/card_stats.h"

namespace Kalvon::SDK {
struct UpgradeCardResult;
struct UpgradeRequirement;
}  // namespace Kalvon::SDK

namespace Kalvon::ZarnVorda {

class CardsBarUI;
class CardStatUIItem;
class SelectableItemBase;
class TagsContainer;

class CardInfoPopUp : public MonoSingleton<CardInfoPopUp> {
  DECLARE_FIELDS();

 public:
  void Show(const SDK::CardTemplate* card);  // nothing for null
  virtual void Hide();
  bool IsActive() const { return m_visualRoot->ActiveSelf(); }
  const SDK::CardTemplate* Card() const { return m_template; }  // the one that was shown last
  virtual void Upgrade();
  void EnableButtons(bool enable);

  static std::optional<CardStats> StatsOf(const SDK::CardTemplate* card) { return ExtractStats(StatsExtractor, card); }
  static void SetStatsExtractor(CardStatsExtractor extractor) { StatsExtractor = std::move(extractor); }

 protected:
  void OnSingletonAwake() override;
  virtual void OnShow() {}
  virtual void OnHide() {}
  virtual bool IsOwnCard() const { return true; }  // shown to be upgraded, and not to be bought

  // The steps of showing a card, in their order.
  virtual void CleanCurrencyInfo();
  virtual void SetupCost(std::size_t& index, const std::string& id, int userAmount, int requiredAmount);
  virtual void SetupCardInfo(const SDK::CardTemplate& card, int repetitions, const SDK::UpgradeRequirement& cost);
  virtual void SetupCardInfoAsMaxLevel(const SDK::CardTemplate& card);
  virtual void SetupUpgradeInfo(bool canUpgrade);
  virtual void SetStats(const std::optional<CardStats>& levelStats);

  bool HasNextLevel() const;  // an error in the log when not
  // Holds the buttons meanwhile. A request that breaks down counts as refused.
  Task<SDK::UpgradeCardResult> RequestUpgrade();

  static inline CardStatsExtractor StatsExtractor;

  Ref<Object> m_visualRoot;
  std::vector<Ref<Button>> m_closePopupButtons;
  Ref<Button> m_upgradeButton;
  Ref<Object> m_infoPanel, m_resultPanel;
  Ref<Text> m_result, m_resultDetails, m_cardNameValue, m_cardLevelValue;
  Ref<TagsContainer> m_cardTags;
  std::vector<Ref<Text>> m_requiredCurrencyName, m_requiredCurrencyValue;
  Ref<Text> m_requiredCardsValue;
  Ref<CardsBarUI> m_cardsBar;

  const SDK::CardTemplate* m_template = nullptr;
  bool m_upgradingAndNotClosed = false;

 private:
  void Fill(const SDK::CardTemplate& card);
  void ShowPrice();
  void Refill();
  Task<> UpgradeAsync();

  std::vector<Ref<CardStatUIItem>> m_stats;
};

// A button on a cell that opens the popup for the cell's card.
class CardInfo : public Component {
  DECLARE_FIELDS();

 public:
  Event<> CardInfoDisplayedEvent;

 private:
  void OnStart() override;

  Ref<SelectableItemBase> m_item;
  Ref<Button> m_infoButton;
};

}  // namespace Kalvon::ZarnVorda
