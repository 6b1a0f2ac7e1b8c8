#pragma once
// What kind of thing a store item is, what it costs, and how often it may still be bought.

#include "client/ui/effects/top_bar_flights.h"

namespace Kalvon::SDK {
struct BundleContentDefinition;
class CoreStoreItem;
class ItemCollection;
}  // namespace Kalvon::SDK

namespace Kalvon::ZarnVorda::StoreUtilities {

inline constexpr char kCoinID[] = "CM", kGemID[] = "LG";
inline constexpr char kCardClass[] = "card", kBundleClass[] = "bundle";

// A card in any number, a pack of coins (gems may be among them) or of gems, a mixed bundle. A chest is None.
StoreItemType GetItemType(const SDK::CoreStoreItem& item);
StoreItemType GetCurrencyType(std::string_view currencyId);  // whatever is no gem is a coin
StoreItemType GetCurrencyType(const SDK::BundleContentDefinition& line);
StoreItemType TypeOfCurrency(std::string_view currencyId);  // None for any other than the two

bool IsChest(const SDK::CoreStoreItem& item);
bool IsBundle(const SDK::CoreStoreItem& item);  // a mixed one, which opens like a chest
bool ItemIsCurrency(const SDK::CoreStoreItem& item);
bool ItemIsDailyCard(const SDK::CoreStoreItem& item);
bool ContainsOnlyCurrency(const SDK::ItemCollection& items);  // false for nothing at all
std::string GetChestId(const SDK::CoreStoreItem& item);       // the chest in which it arrives; may be empty

struct OfferedCard {
  std::string id;
  int quantity = 1;
};
std::optional<OfferedCard> GetCardId(const SDK::CoreStoreItem& item);  // the first of a bundle
std::optional<std::string> IsCard(const SDK::CoreStoreItem& item);     // its id, when it is one card and nothing else

struct Price {
  std::string currency;  // empty: free
  int amount = 0;

  bool IsFree() const { return currency.empty(); }
  Price Times(int count) const;
  bool IsAffordable() const;  // for the signed-in player
};
Price GetPrice(const SDK::CoreStoreItem& item);  // of one: in coins, else in gems
inline std::string GetVirtualCurrency(const SDK::CoreStoreItem& item) { return GetPrice(item).currency; }

int GetPurchasesMade(const SDK::CoreStoreItem& item);            // under its limit
int GetAvailablePurchaseAmount(const SDK::CoreStoreItem& item);  // 0 without a limit; below 0 when that was lowered

}  // namespace Kalvon::ZarnVorda::StoreUtilities
