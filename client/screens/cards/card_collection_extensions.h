#pragma once
// Which of the player's cards he can upgrade now.

#include <string>
#include <vector>

namespace Kalvon::SDK {
class CardCollection;
}

namespace Kalvon::ZarnVorda {

namespace CardCollectionExtensions {

// The ids of those for whose next level he has both the copies and the price.
std::vector<std::string> GetUpgradeableCards(const SDK::CardCollection& collection);

}  // namespace CardCollectionExtensions

}  // namespace Kalvon::ZarnVorda
