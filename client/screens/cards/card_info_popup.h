#pragma once
// The game's card popup: portrait and face, tabs for attributes, ability, type and comparison, and below them what can
// be done with the card: use it, upgrade it, or buy it. Any screen opens it with one call:
//
//   ZarnCardInfoPopUp::Inspect(card, true, stadiumIsOpen);

#include "client/app/content/addressable_asset.h"
#include "client/screens/cards/card_info_popup_base.h"
#include "client/ui/controls/header_tabs.h"
#include "client/ui/controls/tags.h"

namespace Kalvon::SDK {
class CoreStoreItem;
}

namespace Kalvon::ZarnVorda {

class CardOfferPanel;
class CardStatList;
class CardUpgradeView;
class FadeBackgroundUI;
class ZarnArchetypePopUpInfo;
class ZarnCurrencyText;
class ZarnItemShopUI;
class ZarnSelectableItem;
class ZarnTooltipsToggle;

class ZarnCardInfoHeaderTabs : public HeaderTabs {
  DECLARE_FIELDS();
};

class ZarnCardInfoPopUp : public CardInfoPopUp, public ITagOverlayHost {
  DECLARE_FIELDS();

 public:
  static ZarnCardInfoPopUp* Instance() { return dynamic_cast<ZarnCardInfoPopUp*>(CardInfoPopUp::Instance()); }
  static void Inspect(const SDK::CardTemplate* card, bool isOtherView, bool stadiumUnlocked);  // where there is one

  // Another view than the player's collection has neither Use nor Upgrade, and names a stadium that is not open yet.
  using CardInfoPopUp::Show;
  void Show(const SDK::CardTemplate* card, bool isOtherView, bool stadiumUnlocked);
  // With the buy buttons instead. Nothing when one of the three is null.
  void ShowWithBuyOption(ZarnItemShopUI* shopUI, const SDK::CardTemplate* card, const SDK::CoreStoreItem* item,
                         std::function<void(int amount)> buy);
  void Hide() override;  // not while an upgrade waits for its answer
  void Upgrade() override;
  void ChangeTab(std::string tab);  // "Attributes", "Ability", "Type" or "Compare"

  void SetUseButtonAction(const base::Lifetime& owner, std::function<void(ZarnCardInfoPopUp&)> action);
  void SetLastCardSelectedInDeck(Ref<SelectableItemBase> item);  // the experience of an upgrade flies from there
  Rect* CardInfoTabContainer() const override { return m_cardInfoTabContainer.Get(); }
  Rect* CompareTabContainer() const { return m_compareTabContainer.Get(); }

 private:
  enum class Stage { Looking, Upgrading, Upgraded };

  void OnSingletonAwake() override;
  void OnShow() override;
  void OnHide() override;
  bool IsOwnCard() const override { return m_buttonsContainer->ActiveSelf(); }

  void CleanCurrencyInfo() override;
  void SetupCost(std::size_t& index, const std::string& id, int userAmount, int requiredAmount) override;
  void SetupCardInfo(const SDK::CardTemplate& card, int repetitions, const SDK::UpgradeRequirement& cost) override;
  void SetupCardInfoAsMaxLevel(const SDK::CardTemplate& card) override;
  void SetupUpgradeInfo(bool canUpgrade) override;
  void SetStats(const std::optional<CardStats>&) override {}  // the rows are filled when their tab opens

  void SetupCard(const SDK::CardTemplate& card, bool atMaxLevel);
  void SetupCardDescription(const SDK::CardTemplate& card);
  void SetSpecialAbilityInfo(const std::string& id);
  void SetupHeaderTabs(bool hasAbility);
  void ShowStadiumInsteadOfLevel(bool show);
  bool UpgradeAvailable() const;

  Task<> UpgradeAndCelebrate();
  void AimExperienceFlight();
  void OnUpgradeFailed();

  Ref<ZarnSelectableItem> m_card;
  Ref<Text> m_position, m_archetype, m_cardName, m_rarity, m_specialAbilityDescription, m_maxLevelCardMessage;
  Ref<Image> m_portrait, m_rarityLabelBg, m_rarityBanner, m_raritySeparator, m_typeBanner, m_archetypeBanner;
  bool m_useSpecialAbilityWithEmoji = true;
  Ref<ZarnArchetypePopUpInfo> m_archetypeInfo;
  Ref<ZarnTagsContainer> m_cardTagsContainer;
  Ref<Image> m_trophie;
  Ref<Text> m_stadiumLevelValue;
  Ref<FadeBackgroundUI> m_fadeBackgorund;

  Ref<ZarnCardInfoHeaderTabs> m_navigationHeaderTabs;
  Ref<Rect> m_cardInfoTabContainer, m_compareTabContainer;
  Ref<CardStatList> m_statsContainer;
  Ref<ZarnTooltipsToggle> m_tooltipToggle;

  Ref<Object> m_buttonsContainer, m_shineUpgradeButton;
  Ref<Button> m_useButton;
  Ref<CanvasGroup> m_upgradeButtonCanvasGroup, m_upgradeExperiencePointsContainer;
  Ref<Text> m_upgradeExperiencePointsTitle;
  std::vector<Ref<Image>> m_requiredCurrencyIcon;
  Ref<ZarnCurrencyText> m_upgradeCurrencyText;
  std::string m_cardUpgradedTooltip = "Deck/card_upgraded";
  Ref<CardUpgradeView> m_upgradeView;
  Ref<CardOfferPanel> m_offer;

  Stage m_cardState = Stage::Looking;
  AddressableAsset<Sprite> m_bigCardImage;
  Ref<SelectableItemBase> m_lastSelectedCardItem;
  bool m_experienceIsDue = false;  // it flies when the popup hides
};

}  // namespace Kalvon::ZarnVorda
