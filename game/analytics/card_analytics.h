#pragma once
// What the card screens tell the analytics service. Both answer false when nothing was recorded; neither throws.

#include <string>

namespace Kalvon::ZarnVorda {

class ZarnCardTemplate;

namespace ZarnDiveAnalytics {

bool RecordEventCardCompared(const ZarnCardTemplate& card, const ZarnCardTemplate& comparedCard);
bool RecordEventCardReplaced(const ZarnCardTemplate& newCard, const ZarnCardTemplate& replacedCard,
                             const std::string& source);  // both are the player's

bool CanUpgradeCard(const ZarnCardTemplate& card);  // he has the copies and the coins, and a level is left

}  // namespace ZarnDiveAnalytics
}  // namespace Kalvon::ZarnVorda
