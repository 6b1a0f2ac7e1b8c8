#pragma once
// Panels for bundles that are sold as an offer. offer_panels.h has those with a fixed make-up.

#include "client/screens/store/bundle_contents.h"
#include "client/screens/store/item_panels.h"
#include "sdk/store/core_store_item.h"

namespace Kalvon::ZarnVorda {

class ZarnCardRarityContent;

// Keeps the item's description, and the time that is left to the store of the cell in which it lies.
class ZarnSpecialOffer : public ShopContent {
  DECLARE_FIELDS();

 public:
  void SetContent(const SDK::CoreStoreItem& item) final;

 protected:
  void OnStart() override;
  void OnEnable() override { Run(CountDown()); }
  // The content is empty for an item whose bundle is unknown.
  virtual void SetSpecialOfferContent(const SDK::CoreStoreItem& item, const ZarnBundleContent& content) = 0;

 private:
  Routine CountDown();
  void SetCountdown();

  Ref<Text> m_remainingTime, m_descriptionLabel;
  std::optional<SDK::CoreStoreItem> m_coreStoreItem;
};

// An offer of which the layout says what it shows, and where.
class ZarnSpecialOfferTemplate : public ZarnSpecialOffer {
  DECLARE_FIELDS();

 public:
  using Cells = std::vector<Ref<ZarnSelectableItem>>;

  struct CardCells {
    bool fill = false, byRarity = false;
    Cells common, rare, epic, any;
    void Describe(engine::Fields& fields);
  };
  struct CurrencyLabel {
    Ref<Text> label;
    std::string prefix, suffixKey;
    bool useProbabilityDrop = false;  // a range, when more is possible
    RECORD(label, prefix, suffixKey, useProbabilityDrop)
  };

 private:
  void SetSpecialOfferContent(const SDK::CoreStoreItem& item, const ZarnBundleContent& content) override;

  CardCells m_secureCards, m_maybeCards;
  CurrencyLabel m_coins, m_gems;
  Ref<ZarnCardRarityContent> m_cardRarityContent;
};

}  // namespace Kalvon::ZarnVorda
