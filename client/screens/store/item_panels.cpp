/*
 * Fills the panels that show what a store item or reward is: a card, coins or gems, a picture, or
 * an offer in words. The owner calls SetContent first; the title, the colours and PrepareFlight
 * then use what it stored, such as the card template or the currency id. Pictures with an address
 * of their own arrive later through a callback, and the image stays transparent until then. Others
 * come from CardsUtils by a name built from the id.
 */
#include "client/screens/store/item_panels.h"

#include "client/app/menu/resources_bar.h"
#include "client/app/menu/ui_manager.h"
#include "client/screens/cards/card_cell.h"
#include "client/screens/cards/card_utils.h"
#include "client/screens/common/currency_text.h"
#include "client/screens/store/store_assets.h"
#include "client/screens/store/store_items.h"
#include "client/ui/common/views.h"
#include "client/ui/text/zarn_loc.h"
#include "sdk/gamedata/bundles.h"
#include "sdk/gamedata/saturate.h"
#include "sdk/store/core_store_item.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"
#include "sim/host/card_template.h"

namespace Kalvon::ZarnVorda {

// ---- A card

DEFINE_FIELDS(ZarnItemShopContentCardUI, ShopContent, m_card, m_numberOfCards, m_amountPrefix, m_showOnMultipleCards,
              m_newCardCanvasGroup, m_spawnAndDirectVFX, m_titleCommon, m_titleRare, m_titleEpic,
              m_titleGradientLegendary);

void ZarnItemShopContentCardUI::SetContent(const SDK::CoreStoreItem& item) {
  constexpr int kExtraIcons = 4;
  // An item that names no card is taken to be one itself, with its own id as the card's.
  const auto card = StoreUtilities::GetCardId(item).value_or(StoreUtilities::OfferedCard{item.ItemId()});
  // The store's look is applied after the card is filled, and only for a card the player does not
  // have.
  if (SetContent(card.id, card.quantity)) m_card->SetContentForStoreUI();
  // The flight gets four icons more than there are copies: 3 copies give 7.
  if (m_spawnAndDirectVFX) m_spawnAndDirectVFX->Setup(card.quantity + kExtraIcons);
}

void ZarnItemShopContentCardUI::SetContent(const SDK::Item& item, int amount) { SetContent(item.id, amount); }

bool ZarnItemShopContentCardUI::SetContent(std::string_view cardId, int amount) {
  const SDK::User* user = SDK::User::GetInstance();
  // Without a user the card is null as well, so the one check below covers both cases and the
  // later use of user is sound.
  const auto* card = dynamic_cast<const ZarnCardTemplate*>(user ? CardsUtils::GetOwnedOrLowest(cardId) : nullptr);
  // Set before the early return, so an unknown card does not keep the "new" mark of the one
  // before.
  if (m_newCardCanvasGroup) m_newCardCanvasGroup->alpha = card && CardsUtils::IsNewCard(card) ? 1 : 0;
  if (!card) return false;

  m_cardTemplate = card;
  const std::string& rarity = card->Data().rarity->id;
  if (rarity == "Common") m_titleColor = m_titleCommon;
  if (rarity == "Rare") m_titleColor = m_titleRare;
  if (rarity == "Epic") m_titleColor = m_titleEpic;
  // A legendary title has a gradient where the other rarities have a single colour.
  if (rarity == "Legendary") m_titleGradient = m_titleGradientLegendary;
  SetAmount(amount);
  m_card->UpdateContent(card, false);
  return !user->CardCollection().HasCard(cardId);
}

void ZarnItemShopContentCardUI::SetAmount(int amount) {
  if (!m_numberOfCards) return;
  m_numberOfCards->text = fmt::format("{}{}", m_amountPrefix, amount);
  if (amount > 1) m_showOnMultipleCards.ActivateState(false);
}

std::string ZarnItemShopContentCardUI::GetTile(const SDK::CoreStoreItem&) const {
  // An empty title tells the owner to keep its own.
  return m_cardTemplate ? m_cardTemplate->FullName() : "";
}

// ---- Coins or gems

DEFINE_FIELDS(ZarnItemShopContentCurrencyUI, ShopContent, m_image, m_currencyQty, m_titleColor);

void ZarnItemShopContentCurrencyUI::SetContent(const SDK::CoreStoreItem& item) {
  // Hidden by alpha until the callback has a picture. If none comes, it stays hidden and the
  // quantity still shows.
  m_image->colour.a = 0;
  m_sprite.Load(AssetsUtils::GetSpriteAddress(item), [this](engine::Asset<Sprite> picture) {
    if (!picture) return;
    m_image->sprite = std::move(picture);
    m_image->colour.a = 1;
  });
  // Off first, since SetCurrency turns it on again only for coins and gems.
  m_currencyQty->SetActive(false);
  SetCurrency(AssetsUtils::GetQty(item), StoreUtilities::GetItemType(item));
}

void ZarnItemShopContentCurrencyUI::SetContent(const SDK::Item& item) {
  m_currencyQty->SetActive(false);
  // The id is kept for any item; for coins and gems SetCurrency then writes the matching constant
  // over it.
  m_itemID = item.id;
  SetCurrency(item.amount, StoreUtilities::TypeOfCurrency(item.id));
}

void ZarnItemShopContentCurrencyUI::SetContent(const SDK::BundleContentDefinition& bundleItem) {
  // The picture loaded by address is let go before a shared sprite takes its place.
  m_sprite.Unload();
  m_image->sprite = CardsUtils::GetSprite("store_" + bundleItem.itemId);
  m_image->colour.a = 1;
  SetCurrency(SDK::Saturate(bundleItem.quantity),
              bundleItem.itemId == StoreUtilities::kCoinID ? StoreItemType::Coin : StoreItemType::Gem);
}

void ZarnItemShopContentCurrencyUI::PrepareFlight(SpawnAndDirectVFX& spawner, const SDK::CoreStoreItem& item,
                                                  int purchases) {
  // Only this kind of spawner has to be told which currency flies; others go straight to Setup.
  if (auto* flight = dynamic_cast<SpawnAndDirectVFXCurrencyAfterPurchase*>(&spawner)) {
    flight->SetupItemType(StoreUtilities::GetItemType(item));
  }
  // The product is made in 64 bits, because 2,000,000 coins bought 2,000 times would overflow an
  // int before Saturate could act.
  const int gain = SDK::Saturate(std::int64_t{AssetsUtils::GetQty(item)} * purchases);
  // m_itemID comes from SetContent, which must have run for this item.
  const auto balance = static_cast<float>(SDK::SignedInUser().Currency().GetCurrencyValue(m_itemID));
  // With a balance of 500 and two packs of 100, it gets 200, 700 and 500.
  spawner.Setup(gain, balance + static_cast<float>(gain), balance);
  // The menu is looked up when the flight ends, as it may be gone by then. The subscription is
  // kept in a member, and a new flight replaces it.
  m_flightEnds = spawner.OnVFXAnimationFinishes.Add([] {
    if (UIManager* menu = UIManager::Instance()) menu->ResourcesUI()->UpdateCurrencyValues();
  });
}

void ZarnItemShopContentCurrencyUI::SetCurrency(int quantity, StoreItemType itemType) {
  if (itemType != StoreItemType::Coin && itemType != StoreItemType::Gem) return;
  SetCurrencyText(quantity);
  m_itemID = itemType == StoreItemType::Coin ? StoreUtilities::kCoinID : StoreUtilities::kGemID;
}

void ZarnItemShopContentCurrencyUI::SetCurrencyText(int quantity) {
  m_currencyQty->text = CurrencyText::ToNumberFormat(quantity);
  m_currencyQty->SetActive(true);
}

std::string ZarnItemShopContentCurrencyUI::GetTile(const SDK::CoreStoreItem& item) const {
  return ZarnLoc::GetStoreItemName(item);
}

// ---- A picture

DEFINE_FIELDS(ZarnItemShopContentImageUI, ShopContent, m_image, m_keyPrefix, m_default);

void ZarnItemShopContentImageUI::SetContent(const SDK::CoreStoreItem& item) {
  // Three cases: no asset of its own gives the shared picture of its id, an asset with an empty
  // address gives the default, and the rest are loaded.
  if (!AssetsUtils::HasAsset(item)) return SetContent(item.ItemId());
  m_image->colour.a = 0;
  const std::string address = AssetsUtils::GetSpriteAddress(item);
  if (address.empty()) return UpdateImage(nullptr);
  m_sprite.Load(address, [this](engine::Asset<Sprite> picture) { UpdateImage(std::move(picture)); });
}

void ZarnItemShopContentImageUI::SetContent(const SDK::Item& item) { SetContent(item.id); }

void ZarnItemShopContentImageUI::SetContent(const std::string& id) {
  m_sprite.Unload();
  UpdateImage(CardsUtils::GetSprite(m_keyPrefix + id));
}

void ZarnItemShopContentImageUI::UpdateImage(engine::Asset<Sprite> image) {
  // Both the loaded and the shared pictures pass here, so a missing one of either kind falls back
  // to the default. Alpha returns to 1 because the load had set it to 0.
  m_image->sprite = image ? std::move(image) : m_default;
  m_image->colour.a = 1;
}

// ---- An offer in words

DEFINE_FIELDS(ZarnItemShopContentSpecialOfferUI, ShopContent, m_description, m_keyPrefix, m_keySuffix, m_imageSuffix,
              m_bundleImage);

void ZarnItemShopContentSpecialOfferUI::SetContent(const SDK::CoreStoreItem& item) { ShowOffer(item.ItemId()); }

void ZarnItemShopContentSpecialOfferUI::SetContent(const SDK::Item& item) {
  ShowOffer(item.id);
  // This replaces the picture that ShowOffer has just set, so it must come after it. For a chest
  // "gold" the sprite is "chest_gold".
  if (m_bundleImage && item.type == "chest") m_bundleImage->sprite = CardsUtils::GetSprite("chest_" + item.id);
}

void ZarnItemShopContentSpecialOfferUI::ShowOffer(const std::string& id) {
  // The id stands between prefix and suffix in the key, while the picture's name has a suffix
  // only. Either part may be absent from the layout.
  if (m_description) m_description->text = ZarnLoc::GetTranslationOrDefault(m_keyPrefix + id + m_keySuffix);
  if (m_bundleImage) m_bundleImage->sprite = CardsUtils::GetSprite(id + m_imageSuffix);
}

DEFINE_FIELDS(ZarnItemShopContentNewCardUI, ZarnItemShopContentSpecialOfferUI, m_cardContent);

void ZarnItemShopContentNewCardUI::SetContent(const SDK::CoreStoreItem& item) {
  // Named with its class, so that it runs the base version and does not call itself. The same item
  // then fills the card, which must be set in the layout.
  ZarnItemShopContentSpecialOfferUI::SetContent(item);
  m_cardContent->SetContent(item);
}

}  // namespace Kalvon::ZarnVorda
