/*
 * Gathers the per-archetype figures and the prescribed route legs into one asset. ArchetypesData
 * builds its five tables from the game data on construction and afterwards gives out const
 * references only, so callers read shared tables and must not keep a reference longer than the
 * asset. The common figures are rows of an ArchetypeTable, while the route legs have a lookup of
 * their own because one archetype can have several.
 */
#pragma once
// What the game data say about each archetype of player.

#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/simulation/assets.h"
#include "sim/behaviours/odds.h"
#include "sim/positions/archetype_table.h"
#include "sim/positions/quarterback_data.h"
#include "sim/positions/receiver_data.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

// Times are seconds, distances field units.
struct ArchetypeCommonData {
  ArchetypeCommonData() = default;
  explicit ArchetypeCommonData(const base::Value& row);

  int maxNumberBrokenTacklesPerPlay = 1;
  bool canPressurePass = false;
  bool initialDelay = false;  // starts a moment late into every run play
  FP involvedDefenderDelay, uninvolvedDefenderDelay, runDefenderDelay;
  FP blockDistance;
  FP runStruggleTime, runStruggleSpeedDebuff;
  FP markPositionOffset;
};

// The sheet name is a static constant, so it can be passed to the base class before this object
// exists.
class ArchetypeCommonAttributes : public ArchetypeTable<ArchetypeCommonData> {
 public:
  static constexpr std::string_view SheetName = "archetypesCommonData";
  explicit ArchetypeCommonAttributes(const base::Value& gameData) : ArchetypeTable(gameData, SheetName) {}
};

// The legs of a route that a match type prescribes to an archetype.
class ArchetypeWaypoint {
 public:
  static constexpr std::string_view SheetName = "unitArchetypeWaypoint";
  explicit ArchetypeWaypoint(const base::Value& gameData);

  std::span<const FieldDirection> Find(std::string_view matchType, std::string_view archetype) const;  // perhaps none

 private:
  // The transparent std::less<> lets Find search with a string_view without building a std::string
  // first.
  std::map<std::string, std::map<std::string, std::vector<FieldDirection>, std::less<>>, std::less<>> m_directions;
};

class ArchetypesData : public AssetOf<ArchetypesData> {
 public:
  explicit ArchetypesData(const base::Value& gameData);

  const QuarterbackData& QuaterbackData() const { return m_quarterbackData; }
  // The getter has the same name as its type and hides it inside this class, hence the ZarnVorda::
  // in front of the type here and in the member below.
  const ZarnVorda::ReceiverData& ReceiverData() const { return m_receiverData; }
  const InteractionOddsData& InteractionsData() const { return m_interactionsData; }
  const ArchetypeCommonAttributes& CommonAttributes() const { return m_commonAttributes; }
  const ZarnVorda::ArchetypeWaypoint& ArchetypeWaypoint() const { return m_archetypeWaypoint; }

 private:
  // Members are built in the order of declaration, so keep the constructor's initialiser list in
  // the same order.
  QuarterbackData m_quarterbackData;
  ZarnVorda::ReceiverData m_receiverData;
  InteractionOddsData m_interactionsData;
  ArchetypeCommonAttributes m_commonAttributes;
  ZarnVorda::ArchetypeWaypoint m_archetypeWaypoint;
};

}  // namespace Kalvon::ZarnVorda
