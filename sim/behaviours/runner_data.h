#pragma once
// How each archetype of ball runner weighs the gaps between the defenders.

#include <string_view>

#include "platform/simulation/assets.h"
#include "sim/positions/archetype_table.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

// The lower a gap's score, the better.
struct RunnerDefinition {
  RunnerDefinition() = default;
  explicit RunnerDefinition(const base::Value& row);

  FP scoreTackler, scoreTacklerStruggle;  // for each opponent there; the second while he fights for a block
  FP scoreBlocker, scoreBlockerStruggle;  // the same for each team-mate
  FP scoreUnitsInfluence;                 // weight of all these together
  FP scoreXDistanceInfluence;             // for the way across the field to the gap
  FP scoreLengthInfluence;                // taken off for its width
  FP visionRadius;
  FP minSegmentDistance;  // width of the narrowest gap
};

class RunnerData : public AssetOf<RunnerData> {
 public:
  explicit RunnerData(const base::Value& gameData) : m_definitions(gameData, "runnerData") {}

  const RunnerDefinition& GetDefinition(Frame& f, const ZarnUnit& runner) const;

 private:
  ArchetypeTable<RunnerDefinition> m_definitions;
};

}  // namespace Kalvon::ZarnVorda
