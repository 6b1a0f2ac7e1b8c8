#include "client/screens/cards/card_collection_extensions.h"

#include "platform/base/logger.h"
#include "sdk/gamedata/rarities.h"
#include "sdk/user/card_collection.h"
#include "sdk/user/user_currency.h"

namespace Kalvon::ZarnVorda {

std::vector<std::string> CardCollectionExtensions::GetUpgradeableCards(const SDK::CardCollection& collection) {
  const SDK::UserCurrency* wallet = SDK::UserCurrency::GetInstance();
  auto affordable = [&](const auto& price) { return wallet && wallet->GetCurrencyValue(price.first) >= price.second; };
  std::vector<std::string> upgradeable;
  for (const SDK::CardStatus& status : collection.CollectedCards()) {
    const SDK::CardTemplate* card = collection.GetCurrentlyOwnedCardTemplate(status.name);
    if (!card) base::Logger::LogError("Error while processing card: {}", status.name);
    const SDK::UpgradeRequirement* cost = card ? card->NextUpgradeCost() : nullptr;
    if (cost && status.repetitions >= cost->cardCount &&
        std::ranges::all_of(cost->resourceCost.CurrencyById(), affordable)) {
      upgradeable.push_back(status.name);
    }
  }
  return upgradeable;
}

}  // namespace Kalvon::ZarnVorda
