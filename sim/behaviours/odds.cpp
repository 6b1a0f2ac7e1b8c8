/*
 * Turns skills and weights into random results. For a contest, the skill gap becomes a factor, the
 * factor bends the ratings, and one draw picks the outcome. The draws come from the frame's
 * generator, so adding or leaving out one shifts those after it.
 */
#include "sim/behaviours/odds.h"

#include "sim/rules/constants_data.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {

FP RandomnessData::GetChangeFactor(Frame& f, FP unitSkill, FP opponentSkill) {
  return GetChangeFactor(unitSkill, opponentSkill, f.Globals().constants->skillContestMaster);
}

// Stays between 1 / master and master. With a master of 2, a lead of 100 gives 2 - 100 / 200 =
// 1.5, a deficit of 100 gives (100 / 200 + 1) / 2 = 0.75, and equal skills give 1.
FP RandomnessData::GetChangeFactor(FP unitSkill, FP opponentSkill, FP skillContestMaster) {
  FP master = Max(skillContestMaster, 1);
  FP inverse = FP(1) / master;
  FP range = master * 100 - 100;
  FP lead = unitSkill - opponentSkill;
  return lead >= 0 ? master - range / (100 + lead) : (range / (100 - lead) + 1) * inverse;
}

int RandomnessData::RollInteractionSuccess(Frame& f, RatingsList ratings, FP unitSkill, FP opponentSkill, FP* roll) {
  FP factor = GetChangeFactor(f, unitSkill, opponentSkill);
  FP drawn = f.RNG().Next();
  if (roll) *roll = drawn;

  // One after the other, because each outcome that changes moves all the others.
  for (int i = 0; i < ratings.Count(); ++i) {
    ratings.ApplyModifier(i, ratings[i].favorsOffense ? factor : FP(1) / factor);
  }

  FP sum;
  for (int i = 0; i < ratings.Count(); ++i) {
    sum += ratings[i].rating / 100;
    // Ratings of 20 and 10 make a draw of 0.25 pick index 1; above 0.30 none happens.
    if (sum >= drawn) return i;
  }
  return -1;
}

int RollIndexByWeight(Frame& f, int count, FunctionRef<FP(int)> weightOf) {
  if (count < 2) return 0;
  FP total;
  for (int i = 0; i < count; ++i) total += weightOf(i);
  FP drawn = f.RNG().NextFP(0, total);
  FP sum;
  for (int i = 0; i < count; ++i) {
    sum += weightOf(i);
    if (sum > drawn) return i;
  }
  return 0;
}

int RollIndex(Frame& f, int count) { return f.RNG().NextInt(0, count); }

bool RollPercentage(Frame& f, FP fraction) { return f.RNG().NextFP(0, 1) < fraction; }
bool RollPercentage(Frame& f, int percent) { return f.RNG().NextInt(0, 100) < percent; }

}  // namespace Kalvon::ZarnVorda
