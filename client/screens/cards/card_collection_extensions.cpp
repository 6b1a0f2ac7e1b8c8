/*
 * Walks the collected cards and returns the ids of those that can be upgraded, testing each at its
 * owned level against the signed-in player's wallet.
 */
#include "client/screens/cards/card_collection_extensions.h"

#include "platform/base/logger.h"
#include "sdk/gamedata/rarities.h"
#include "sdk/user/card_collection.h"
#include "sdk/user/card_upgrade.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"
#include "sdk/user/user_currency.h"

namespace Kalvon::ZarnVorda {

std::vector<std::string> CardCollectionExtensions::GetUpgradeableCards(const SDK::CardCollection& collection) {
  const SDK::UserCurrency& wallet = SDK::SignedInUser().Currency();
  std::vector<std::string> upgradeable;
  for (const SDK::CardStatus& status : collection.CollectedCards()) {
    const SDK::CardTemplate* card = collection.GetCurrentlyOwnedCardTemplate(status.name);
    // This only logs. The null test below skips the card, and the loop goes on with the others.
    if (!card) base::Logger::LogException(nullptr, "Error while processing card: {}", status.name);
    if (card && SDK::CanUpgradeCard(*card, collection, wallet)) upgradeable.push_back(status.name);
  }
  return upgradeable;
}

}  // namespace Kalvon::ZarnVorda
