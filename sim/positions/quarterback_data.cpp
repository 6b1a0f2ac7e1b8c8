/*
 * Reads one archetype's row of quarterback settings, with fallbacks of 10 and 100 for the
 * distances.
 */
#include "sim/positions/quarterback_data.h"

#include "sim/schema/json_utils.h"

namespace Kalvon::ZarnVorda {

// The two integrity scores name no fallback here, and PassEndDistance is the one key with a
// capital first letter.
QBArchetypeData::QBArchetypeData(const base::Value& row)
    : sidelineDecisionDistance(JsonUtils::GetFloatValue(row, "sidelineDecisionDistance", 10)),
      threatenedIntegrityScore(JsonUtils::GetFloatValue(row, "threatenedIntegrityScore")),
      panicIntegrityScore(JsonUtils::GetFloatValue(row, "panicIntegrityScore")),
      catchSnapEndDistance(JsonUtils::GetFloatValue(row, "catchSnapEndDistance", 100)),
      passEndDistance(JsonUtils::GetFloatValue(row, "PassEndDistance", 100)) {}

}  // namespace Kalvon::ZarnVorda
