#pragma once
// The draw that decides a contest between two units.

#include "platform/simulation/assets.h"
#include "platform/simulation/collections.h"
#include "sim/behaviours/odds_tables.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

class RandomnessData : public AssetOf<RandomnessData> {
 public:
  // 1 for equal skills, above 1 for the better unit, below 1 for the worse one.
  static FP GetChangeFactor(Frame& f, FP unitSkill, FP opponentSkill);
  static FP GetChangeFactor(FP unitSkill, FP opponentSkill, FP skillContestMaster);

  // The outcome's place in the list, or -1 when none of them happens. Always one draw. `unitSkill` is that of the unit
  // on whose side the outcomes that favour the offence stand.
  static int RollInteractionSuccess(Frame& f, RatingsList ratings, FP unitSkill, FP opponentSkill, FP* roll = nullptr);
};

// The place of one of `count` things, drawn by weight. Of a single one, or of none, it is 0 without a draw.
int RollIndexByWeight(Frame& f, int count, FunctionRef<FP(int index)> weightOf);

}  // namespace Kalvon::ZarnVorda
