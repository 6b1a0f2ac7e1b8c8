/*
 * Records the comparison and the replacement of cards, each as a map that describes both cards.
 * CardParameters joins what the card template says with the signed-in player's collection. The
 * maps are built inside the callback given to RecordEvent, so that a failed Require surfaces there
 * and not in the card screen.
 */
#include "game/analytics/card_analytics.h"

#include "sdk/analytics/analytics_sources.h"
#include "sdk/user/card_upgrade.h"
#include "sdk/user/user.h"
#include "sim/host/card_template.h"

namespace Kalvon::ZarnVorda::ZarnDiveAnalytics {
namespace {

using base::Value;

const SDK::CardStatus* StatusOf(const ZarnCardTemplate& card) {
  return SDK::SignedInUser().CardCollection().GetCardStatus(card.CardName());
}

// With mustBeOwned a card missing from the collection fails Require, and cardInCollection is left
// out because it would be true anyway. Without it, such a card is reported with 0 shards and
// cardInCollection false.
Value CardParameters(const ZarnCardTemplate& card, bool mustBeOwned) {
  const SDK::CardStatus* owned = StatusOf(card);
  if (mustBeOwned) SDK::Analytics::Require(owned, "such card in the collection");
  const UnitAttributes& unit = SDK::Analytics::Require(card.GetUnitAttributes(), "unit on the card");
  Value map = Value::Map({{"id", card.CardName()},
                          {"level", card.Level()},
                          {"shards", owned ? owned->repetitions : 0},
                          {"role", std::string(base::NameOf(unit.Role()))},
                          {"archetype", unit.Archetype()}});
  if (!mustBeOwned) map.Set("cardInCollection", owned != nullptr);
  map.Set("canUpgrade", CanUpgradeCard(card));
  return map;
}

}  // namespace

bool RecordEventCardCompared(const ZarnCardTemplate& card, const ZarnCardTemplate& comparedCard) {
  return SDK::Analytics::RecordEvent("cardCompared", [&] {
    return Value::Map({{"card", CardParameters(card, false)}, {"compared_card", CardParameters(comparedCard, false)}});
  });
}

bool RecordEventCardReplaced(const ZarnCardTemplate& newCard, const ZarnCardTemplate& replacedCard,
                             const std::string& source) {
  return SDK::Analytics::RecordEvent("cardReplaced", [&] {
    return Value::Map({{"new_card", CardParameters(newCard, true)},
                       {"replaced_card", CardParameters(replacedCard, true)},
                       {"source", source}});
  });
}

// Reports fill canUpgrade through this same function, so they agree with its other callers.
bool CanUpgradeCard(const ZarnCardTemplate& card) {
  const SDK::User& user = SDK::SignedInUser();
  return SDK::CanUpgradeCard(card, user.CardCollection(), user.Currency());
}

}  // namespace Kalvon::ZarnVorda::ZarnDiveAnalytics
