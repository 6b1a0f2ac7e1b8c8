#pragma once
// How the quarterbacks of each archetype judge their pocket and the field.

#include "platform/simulation/fixed_point.h"
#include "sim/positions/archetype_table.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

struct QBArchetypeData {
  QBArchetypeData() = default;
  explicit QBArchetypeData(const base::Value& row);

  FP sidelineDecisionDistance;
  FP threatenedIntegrityScore, panicIntegrityScore;  // a pocket below them is threatened, or lost
  FP catchSnapEndDistance;                           // step back after the snap
  FP passEndDistance;                                // carried, not read
};

class QuarterbackData : public ArchetypeTable<QBArchetypeData> {
 public:
  static constexpr std::string_view SheetName = "quarterbackData";
  explicit QuarterbackData(const base::Value& gameData) : ArchetypeTable(gameData, SheetName) {}
};

}  // namespace Kalvon::ZarnVorda
