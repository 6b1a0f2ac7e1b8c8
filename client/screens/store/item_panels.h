#pragma once
// The part of a cell or of the buy popup that shows what an item is. Rewards are shown with some of them too.

#include "client/app/content/addressable_asset.h"
#include "client/ui/controls/small_pieces.h"
#include "client/ui/effects/top_bar_flights.h"

namespace Kalvon::SDK {
struct BundleContentDefinition;
class CoreStoreItem;
struct Item;
}  // namespace Kalvon::SDK

namespace Kalvon::ZarnVorda {

class ZarnCardTemplate;
class ZarnSelectableItem;

class ShopContent : public Component {
 public:
  using Gradient = std::array<Colour, 4>;

  virtual void SetContent(const SDK::CoreStoreItem& item) = 0;
  virtual void PrepareFlight(SpawnAndDirectVFX& /*spawner*/, const SDK::CoreStoreItem&, int /*purchases*/) {}

  // None leaves the title as its owner has it.
  virtual std::string GetTile(const SDK::CoreStoreItem&) const { return {}; }
  virtual std::optional<Colour> TitleColor() const { return {}; }
  virtual std::optional<Gradient> TitleGradient() const { return {}; }
};

// A card and its number of copies.
class ZarnItemShopContentCardUI : public ShopContent {
  DECLARE_FIELDS();

 public:
  void SetContent(const SDK::CoreStoreItem& item) override;
  void SetContent(const SDK::Item& item, int amount);
  bool SetContent(std::string_view cardId, int amount);  // whether the player lacks it; an unknown one changes nothing
  void SetAmount(int amount);

  std::string GetTile(const SDK::CoreStoreItem&) const override;
  std::optional<Colour> TitleColor() const override { return m_titleColor; }
  std::optional<Gradient> TitleGradient() const override { return m_titleGradient; }

 private:
  Ref<ZarnSelectableItem> m_card;
  Ref<Text> m_numberOfCards;
  std::string m_amountPrefix = "x";
  StateUIObjects m_showOnMultipleCards;
  Ref<CanvasGroup> m_newCardCanvasGroup;
  Ref<SpawnAndDirectVFX> m_spawnAndDirectVFX;
  Colour m_titleCommon{1, 1, 1, 1}, m_titleRare{1, 1, 1, 1}, m_titleEpic{1, 1, 1, 1};
  std::optional<Gradient> m_titleGradientLegendary;

  const ZarnCardTemplate* m_cardTemplate = nullptr;
  std::optional<Colour> m_titleColor;
  std::optional<Gradient> m_titleGradient;
};

// A pack of coins or gems.
class ZarnItemShopContentCurrencyUI : public ShopContent {
  DECLARE_FIELDS();

 public:
  void SetContent(const SDK::CoreStoreItem& item) override;
  void SetContent(const SDK::Item& item);  // the picture stays
  void SetContent(const SDK::BundleContentDefinition& bundleItem);
  void PrepareFlight(SpawnAndDirectVFX& spawner, const SDK::CoreStoreItem& item, int purchases) override;
  void SetCurrency(int quantity, StoreItemType itemType);  // nothing for other than coins and gems
  void SetCurrencyText(int quantity);
  const std::string& ItemID() const { return m_itemID; }

  std::string GetTile(const SDK::CoreStoreItem& item) const override;
  std::optional<Colour> TitleColor() const override { return m_titleColor; }

 private:
  Ref<Image> m_image;
  Ref<Text> m_currencyQty;
  Colour m_titleColor{1, 1, 1, 1};
  std::string m_itemID;
  AddressableAsset<Sprite> m_sprite;
  base::Subscription m_flightEnds;
};

// A picture: the one that the item names, or the shared one of its id.
class ZarnItemShopContentImageUI : public ShopContent {
  DECLARE_FIELDS();

 public:
  void SetContent(const SDK::CoreStoreItem& item) override;
  void SetContent(const SDK::Item& item);
  void SetContent(const std::string& id);
  void UpdateImage(engine::Asset<Sprite> image);  // null: the default

 private:
  Ref<Image> m_image;
  std::string m_keyPrefix;
  engine::Asset<Sprite> m_default;
  AddressableAsset<Sprite> m_sprite;
};

// A description and a picture, both found by the item's id.
class ZarnItemShopContentSpecialOfferUI : public ShopContent {
  DECLARE_FIELDS();

 public:
  void SetContent(const SDK::CoreStoreItem& item) override;
  void SetContent(const SDK::Item& item);

 private:
  void ShowOffer(const std::string& id);

  Ref<Text> m_description;
  std::string m_keyPrefix, m_keySuffix, m_imageSuffix;
  Ref<Image> m_bundleImage;
};

class ZarnItemShopContentNewCardUI : public ZarnItemShopContentSpecialOfferUI {
  DECLARE_FIELDS();

 public:
  using ZarnItemShopContentSpecialOfferUI::SetContent;
  void SetContent(const SDK::CoreStoreItem& item) override;

 private:
  Ref<ZarnItemShopContentCardUI> m_cardContent;
};

}  // namespace Kalvon::ZarnVorda
