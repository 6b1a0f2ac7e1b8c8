#pragma once
// Which attributes the cards of a position show, and how a raw value becomes what the player reads.

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "client/ui/text/zarn_loc.h"

namespace Kalvon::SDK {
class CardTemplate;
}

namespace Kalvon::ZarnVorda {

struct CardStat {
  std::string key, value;  // the term of its name; a whole number, not yet standardized
};
using CardStats = std::vector<CardStat>;
using CardStatsExtractor = std::function<CardStats(const SDK::CardTemplate*)>;

CardStats SetValuesToShow(const SDK::CardTemplate* card);  // the game's extractor; nothing for what is no unit
// Nothing without an extractor, which is a warning.
std::optional<CardStats> ExtractStats(const CardStatsExtractor& extractor, const SDK::CardTemplate* card);

struct CardStatInfoDefinition {
  ZarnPosition role;
  UnitAttributeEnum skill;
};

namespace CardStatInfoUtil {

using Definitions = std::vector<CardStatInfoDefinition>;

const Definitions* TryGetInfoData(ZarnPosition id);  // in the order of display; null for a position without any
// Those of the card's position. A card that should have some and has none is a warning in the asker's name.
Definitions OfCard(const SDK::CardTemplate* card, std::string_view asker);
// Brings the skills that matter to the archetype to the front.
bool TrySortAttributesListByArchetype(Definitions& attributes, std::string_view desiredArchetype);

}  // namespace CardStatInfoUtil

struct StandardizedAttribute {
  std::string text;  // of the speed a word
  double number = 0;
};

// The factors of the running game's data.
class AttributeStandardization {
 public:
  AttributeStandardization();

  StandardizedAttribute Standardize(UnitAttributeEnum attribute, int attValue) const;

 private:
  float Factor(const std::string& name) const;

  std::map<std::string, float> m_standardizedValues;
};

}  // namespace Kalvon::ZarnVorda
