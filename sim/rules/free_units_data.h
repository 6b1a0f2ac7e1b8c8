#pragma once
// Units that the match puts on the field by itself, by category.

#include <map>
#include <string>
#include <vector>

#include "platform/simulation/assets.h"
#include "platform/simulation/vectors.h"
#include "sim/rules/list_of_units.h"
#include "sim/schema/enumerations.h"
#include "sim/schema/forward.h"

namespace base {
class Value;
}

namespace Kalvon::ZarnVorda {

struct TeamGameData;

struct FreeUnitDropPosition {
  std::string cardId;
  FPVector2 dropPosition;  // relative to the line of scrimmage, own side negative
};

class FreeUnitsData : public AssetOf<FreeUnitsData> {
 public:
  explicit FreeUnitsData(const base::Value& titleData);

  // None for an unknown category.
  const std::vector<FreeUnitDropPosition>* GetCollection(std::string_view category) const;

 private:
  std::map<std::string, std::vector<FreeUnitDropPosition>, std::less<>> m_categories;
};

// The card of a free unit, at the level of its team's cards.
ZarnCardAsset* FreeUnitCard(Frame& f, const TeamGameData& team, std::string_view cardId);

// Drops of one role, in list order.
struct FreeUnitGroup {
  ZarnPosition role = ZarnPosition::DCornerback;
  FixedList<const FreeUnitDropPosition*, 24> drops;
};
// Roles in the order of their first drop. Drops without a card are left out.
FixedList<FreeUnitGroup, 10> GroupFreeUnitsByRole(Frame& f, const TeamGameData& team,
                                                  std::span<const FreeUnitDropPosition> drops);

}  // namespace Kalvon::ZarnVorda
