#pragma once
// How struggles between blocker and defender go, from the game data's "struggleTypes" and "blockStruggle".

#include <string_view>
#include <vector>

#include "platform/simulation/assets.h"
#include "sim/positions/archetype_table.h"
#include "sim/schema/enumerations.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

struct StruggleTypeDefinition {
  StruggleTypeDefinition() = default;
  explicit StruggleTypeDefinition(const base::Value& row);

  FP minDistance, maxDistance;  // that the pair moves in one round
  FP durationMod;               // seconds of a round between equals
  FP struggleStartSpeedBuff, struggleStartBuffTime;
};

class StruggleTypeData : public AssetOf<StruggleTypeData> {
 public:
  explicit StruggleTypeData(const base::Value& gameData);

  // A type without a row goes like the first one. Without any row all values are 0, and every round ends at once.
  const StruggleTypeDefinition& GetDefinition(StruggleType type) const;

 private:
  std::vector<StruggleTypeDefinition> m_definitions;
};

// Changes a value, but in one type of struggle only.
struct StruggleModifier {
  StruggleType type = StruggleType::None;
  FP factor = 1;

  FP In(StruggleType running) const { return running == type ? factor : FP(1); }
};

// What an archetype does better or worse than others; the default is an archetype without a row.
struct ArchetypeStruggleData {
  ArchetypeStruggleData() = default;
  explicit ArchetypeStruggleData(const base::Value& row);

  StruggleModifier distance, duration, advantage;                        // the last one changes its strength
  BlockResolutionType instantWinResolution = BlockResolutionType::None;  // an outcome that it brings about at once
};

class BlockStruggleData : public AssetOf<BlockStruggleData> {
 public:
  static constexpr std::string_view SheetName = "blockStruggle";
  explicit BlockStruggleData(const base::Value& gameData) : m_archetypes(gameData, SheetName) {}

  const ArchetypeStruggleData& GetStruggleData(const ZarnUnit& unit) const;

 private:
  ArchetypeTable<ArchetypeStruggleData> m_archetypes;
};

}  // namespace Kalvon::ZarnVorda
