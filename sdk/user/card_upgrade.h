#pragma once
// The one rule by which cells, popup, badge and analytics tell that a card is ready for its next level.

namespace Kalvon::SDK {

class CardCollection;
class CardTemplate;
class UserCurrency;

// The card is owned and has a next level, and both the spare copies and every balance are enough for that.
bool CanUpgradeCard(const CardTemplate& card, const CardCollection& collection, const UserCurrency& wallet);

}  // namespace Kalvon::SDK
