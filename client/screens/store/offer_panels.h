#pragma once
// The offer of an event, and the special offers in three sizes.

#include "client/screens/cards/card_cell.h"
#include "client/screens/store/drop_slots.h"
#include "client/screens/store/rarity_panels.h"
#include "client/screens/store/special_offer.h"

namespace Kalvon::ZarnVorda {

// Currencies and rarities, and large what the player may be lucky to get: a featured card, or else a rarity.
class ZarnItemShopContentEvent : public ZarnSpecialOffer {
  DECLARE_FIELDS();

  void SetSpecialOfferContent(const SDK::CoreStoreItem& item, const ZarnBundleContent& content) override;
  void ShowMainRarity(const std::string& rarity);
  void ShowFeaturedCard(const SDK::CoreStoreItem& item, const ZarnBundleContent& content);

  Ref<Text> m_stadiumLabel;
  Ref<Object> m_resourcesContentParent, m_mainCardDropContent;
  Ref<ZarnCurrencyText> m_currencySlot, m_raritySlot, m_mainRaritySlot;  // templates
  engine::Asset<ZarnUIColor> m_color;
  Ref<CanvasGroup> m_featuredCardHolder;
  Ref<Text> m_featuredCardSideMessage, m_cardSubtitle;
  Ref<ZarnSelectableItem> m_featuredCardItem;
};

// The currencies, as far as its slots go. Whatever is no coin takes a gem's.
class ZarnItemShopContentSpecialOfferSmall : public ZarnSpecialOffer {
  DECLARE_FIELDS();

 protected:
  void SetSpecialOfferContent(const SDK::CoreStoreItem& item, const ZarnBundleContent& content) override;

 private:
  std::vector<Ref<ZarnItemShopContentCurrencyUI>> m_coinCurrencyList, m_gemCurrencyList;
  bool m_hideCurrencyOfInternalBundles = false;
};

// With the first card that is sure, and a slot for each rarity.
class ZarnItemShopContentSpecialOfferFull : public ZarnItemShopContentSpecialOfferSmall {
  DECLARE_FIELDS();

  void SetSpecialOfferContent(const SDK::CoreStoreItem& item, const ZarnBundleContent& content) override;

  Ref<ZarnSelectableItem> m_cardContent;
  std::vector<Ref<ZarnItemShopContentImageUI>> m_chestContent;
  Ref<ZarnCurrencyText> m_raritySlot;  // a template
  Ref<Text> m_mainItemNameLabel;
  Ref<Object> m_cardRarityContainer;
  engine::Asset<ZarnUIColor> m_color;
};

// A chest with its name and the player's stadium. Its offer fills it again when the language changes.
class ZarnChestContent : public Component {
  DECLARE_FIELDS();

 public:
  void SetContent(const std::string& chestId, std::string_view locKey);

 private:
  Ref<ZarnItemShopContentImageUI> m_chestUI;
  Ref<Text> m_chestTitle, m_stadiumLabel;
};

// With a chest, the first card that is sure, and the rarities. As the starter pack it is there from the closing of its
// banner on, for a time.
class ZarnItemShopContentSpecialOfferMedium : public ZarnItemShopContentSpecialOfferSmall {
  DECLARE_FIELDS();

  void OnWake() override;
  void OnStart() override;
  void OnFrame() override;
  void SetSpecialOfferContent(const SDK::CoreStoreItem& item, const ZarnBundleContent& content) override;
  void ShowOffer();
  void HideOnExpiration();
  bool HasDuration() const;

  Ref<ZarnChestContent> m_chestContent;
  Ref<CardRarityContent> m_cardRarityContent;
  Ref<ZarnSelectableItem> m_cardContent;
  Ref<Text> m_cardAmount, m_customRemainingTime;
  engine::Asset<ZarnUIColor> m_color;
  bool m_useStarterPackLogic = false;
  std::string m_chestId = "storeSilverCooler", m_chestLocKey = "SilverCooler";

  std::int64_t m_durationSpan = 0;  // milliseconds
};

}  // namespace Kalvon::ZarnVorda
