/*
 * Reads the weights by which a ball runner rates gaps, and picks the set that fits his archetype.
 */
#include "sim/behaviours/runner_data.h"

#include "sim/rules/constants_data.h"
#include "sim/schema/frame.h"
#include "sim/schema/json_utils.h"
#include "sim/units/unit_attributes.h"

namespace Kalvon::ZarnVorda {

// The last argument stands in for a key that the row lacks. Mind the width: without
// minSegmentDistance it is 100, and the pathfinding then passes over gaps narrower than that.
RunnerDefinition::RunnerDefinition(const base::Value& row)
    : scoreTackler(JsonUtils::GetFloatValue(row, "scoreTackler", 10)),
      scoreTacklerStruggle(JsonUtils::GetFloatValue(row, "scoreTacklerStruggle", 10)),
      scoreBlocker(JsonUtils::GetFloatValue(row, "scoreBlocker", 10)),
      scoreBlockerStruggle(JsonUtils::GetFloatValue(row, "scoreBlockerStruggle", 10)),
      scoreUnitsInfluence(JsonUtils::GetFloatValue(row, "scoreUnitsInfluence", 10)),
      scoreXDistanceInfluence(JsonUtils::GetFloatValue(row, "scoreXDistanceInfluence", 10)),
      scoreLengthInfluence(JsonUtils::GetFloatValue(row, "scoreLengthInfluence", 10)),
      visionRadius(JsonUtils::GetFloatValue(row, "visionRadius", 10)),
      minSegmentDistance(JsonUtils::GetFloatValue(row, "minSegmentDistance", 100)) {}

const RunnerDefinition& RunnerData::GetDefinition(Frame& f, const ZarnUnit& runner) const {
  // An archetype without a row of its own gets the default one, so the table needs a row for that.
  const RunnerDefinition* definition = m_definitions.Find(runner.GetAttributes()->Archetype());
  return definition ? *definition : m_definitions[f.Globals().constants->defaultRunnerArchetype];
}

}  // namespace Kalvon::ZarnVorda
