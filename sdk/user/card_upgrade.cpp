/*
 * Compares the cost of a card's next level with the spare copies in the collection and the
 * balances in the wallet, and changes none of them.
 */
#include "sdk/user/card_upgrade.h"

#include "sdk/user/card_collection.h"
#include "sdk/user/user_currency.h"

namespace Kalvon::SDK {

bool CanUpgradeCard(const CardTemplate& card, const CardCollection& collection, const UserCurrency& wallet) {
  const CardStatus* owned = collection.GetCardStatus(card.CardName());
  const UpgradeRequirement* cost = card.NextUpgradeCost();
  auto canPay = [&](const auto& price) { return wallet.GetCurrencyValue(price.first) >= price.second; };
  // The null checks must stay in front of the comparisons. Exact amounts suffice: 10 copies meet a
  // cost of 10.
  return owned && cost && owned->repetitions >= cost->cardCount &&
         std::ranges::all_of(cost->resourceCost.CurrencyById(), canPay);
}

}  // namespace Kalvon::SDK
