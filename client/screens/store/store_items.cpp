/*
 * Sorts store items into kinds and works out their price, chest and remaining purchases, without
 * keeping any state. Much rests on GetItemType: IsBundle is built on it, and through that it
 * decides which purchases open like a chest. Wallet and limit come from the player's data; without
 * it the counts are 0 and only free items are affordable.
 */
#include "client/screens/store/store_items.h"

#include "client/screens/common/resources_bar_base.h"
#include "client/screens/store/store_assets.h"
#include "sdk/gamedata/bundles.h"
#include "sdk/gamedata/saturate.h"
#include "sdk/store/core_store_item.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda::StoreUtilities {
namespace {

bool HasClass(const SDK::CoreStoreItem& item, std::string_view itemClass) {
  return item.CatalogItem().itemClass == itemClass;
}

bool IdContains(const SDK::CoreStoreItem& item, std::string_view part) {
  // Only the id is lowered, so the part must be given in lower case.
  return base::ToLower(item.ItemId()).find(part) != std::string::npos;
}

// Content that cannot be read is logged, and counts as none.
std::vector<StoreItemEntry> ContentOf(const SDK::CoreStoreItem& item) {
  const auto content = AssetsUtils::GetContent(item);
  if (!content) Logger::LogException(nullptr, "Failed to parse custom data for item: {}", item.ItemId());
  return content.value_or(std::vector<StoreItemEntry>());
}

}  // namespace

StoreItemType GetItemType(const SDK::CoreStoreItem& item) {
  if (HasClass(item, kCardClass)) return StoreItemType::Card;
  if (!HasClass(item, kBundleClass)) return StoreItemType::None;

  bool coins = false, gems = false, rarity = false;
  std::set<std::string> cards;
  for (const StoreItemEntry& entry : ContentOf(item)) {
    coins |= entry.type == "currency" && entry.id == kCoinID;
    gems |= entry.type == "currency" && entry.id == kGemID;
    rarity |= entry.type == "rarity";
    if (entry.type == "card") cards.insert(entry.id);
  }
  // Mixtures are settled first: cards with coins or gems are a Bundle, while coins with gems but
  // no card are Coin. Cards are counted by distinct id, so two entries of one card still give
  // Card. Empty or unreadable content leaves no card and ends as Bundle.
  if (rarity || (!cards.empty() && (coins || gems))) return StoreItemType::Bundle;
  if (coins) return StoreItemType::Coin;
  if (gems) return StoreItemType::Gem;
  return cards.size() == 1 ? StoreItemType::Card : StoreItemType::Bundle;
}

StoreItemType GetCurrencyType(std::string_view currencyId) {
  return currencyId == kGemID ? StoreItemType::Gem : StoreItemType::Coin;
}

StoreItemType GetCurrencyType(const SDK::BundleContentDefinition& line) {
  const bool isGem = line.itemId == BaseResourcesUI::GemsName() && line.itemId != BaseResourcesUI::GoldName();
  return isGem ? StoreItemType::Gem : StoreItemType::Coin;
}

StoreItemType TypeOfCurrency(std::string_view currencyId) {
  return currencyId == kCoinID || currencyId == kGemID ? GetCurrencyType(currencyId) : StoreItemType::None;
}

bool IsChest(const SDK::CoreStoreItem& item) { return HasClass(item, "chest") || HasClass(item, "chest-timed"); }

bool IsBundle(const SDK::CoreStoreItem& item) { return GetItemType(item) == StoreItemType::Bundle; }

bool ItemIsCurrency(const SDK::CoreStoreItem& item) { return IdContains(item, "coins") || IdContains(item, "gems"); }

bool ItemIsDailyCard(const SDK::CoreStoreItem& item) {
  return IdContains(item, "dailydeals") && IdContains(item, "_c");
}

bool ContainsOnlyCurrency(const SDK::ItemCollection& items) {
  // all_of is true for an empty range, so emptiness is asked first.
  return !items.Empty() && std::ranges::all_of(items.Items(), [](const auto& item) { return item.type == "currency"; });
}

std::string GetChestId(const SDK::CoreStoreItem& item) {
  return IsChest(item) ? item.ItemId() : AssetsUtils::GetPopupSpriteName(item);
}

std::optional<OfferedCard> GetCardId(const SDK::CoreStoreItem& item) {
  if (HasClass(item, kCardClass)) return OfferedCard{item.ItemId()};
  if (!HasClass(item, kBundleClass)) return std::nullopt;
  for (const StoreItemEntry& entry : ContentOf(item)) {
    // An unreadable quantity is only logged; the card then comes back with 0, not with
    // OfferedCard's default of 1.
    if (!entry.quantity) Logger::LogError("Failed to parse quantity for item {}", item.ItemId());
    if (entry.type == "card") return OfferedCard{entry.id, entry.quantity.value_or(0)};
  }
  return std::nullopt;
}

std::optional<std::string> IsCard(const SDK::CoreStoreItem& item) {
  if (HasClass(item, kCardClass)) return item.ItemId();
  const auto content = AssetsUtils::GetContent(item);
  // Unlike GetCardId this wants a single entry with quantity 1: one card twice, or a card with
  // coins, gives nothing.
  if (!content || content->size() != 1) return std::nullopt;
  const StoreItemEntry& only = content->front();
  return only.type == "card" && only.quantity == 1 ? std::optional(only.id) : std::nullopt;
}

// Multiplied in 64 bits, since 2,000,000 times 2,000 is 4,000,000,000 and would overflow a 32-bit
// int.
Price Price::Times(int count) const { return {currency, SDK::Saturate(std::int64_t{amount} * count)}; }

bool Price::IsAffordable() const {
  const SDK::UserCurrency* wallet = SDK::UserCurrency::GetInstance();
  return IsFree() || (wallet && wallet->GetCurrencyValue(currency) >= amount);
}

Price GetPrice(const SDK::CoreStoreItem& item) {
  // The outer loop makes coins win whatever the order of the prices. An amount of 0 is passed
  // over, so 0 coins and 50 gems cost 50 gems; with neither above 0 the empty Price comes back,
  // which counts as free.
  for (std::string_view wanted : {kCoinID, kGemID}) {
    for (const auto& [currency, amount] : item.VirtualCurrencyPrices()) {
      if (currency == wanted && amount > 0) return {currency, SDK::Saturate(amount)};
    }
  }
  return {};
}

int GetPurchasesMade(const SDK::CoreStoreItem& item) {
  const SDK::User* user = SDK::User::GetInstance();
  return user && item.PurchaseLimit() ? user->GetPurchasesLimit(item.PurchaseLimit()->id) : 0;
}

int GetAvailablePurchaseAmount(const SDK::CoreStoreItem& item) {
  // 0 can mean no limit, no user or nothing left, so callers must check the limit itself. With a
  // limit of 5 and 3 bought the result is 2; with the limit lowered to 2 it is -1.
  if (!item.PurchaseLimit() || !SDK::User::GetInstance()) return 0;
  return item.PurchaseLimit()->maxLimit - GetPurchasesMade(item);
}

}  // namespace Kalvon::ZarnVorda::StoreUtilities
