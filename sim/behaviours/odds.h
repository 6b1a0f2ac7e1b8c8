#pragma once
// The draw that decides a contest between two units.

#include <iterator>
#include <utility>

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

// The same with equal chances, but a single thing costs a draw too.
int RollIndex(Frame& f, int count);

// One of the elements, each as likely as the others; none of an empty array.
template <class Array>
auto* RollArray(Frame& f, Array& array) {
  return std::empty(array) ? nullptr : std::data(array) + RollIndex(f, static_cast<int>(std::size(array)));
}

template <class Array>
void Shuffle(Frame& f, Array& array) {
  for (int i = static_cast<int>(std::size(array)); i > 1; --i) std::swap(array[i - 1], array[RollIndex(f, i)]);
}

// Whether something with this chance happens. Always one draw.
bool RollPercentage(Frame& f, FP fraction);  // 0.25 is one in four
bool RollPercentage(Frame& f, int percent);  // so is 25

}  // namespace Kalvon::ZarnVorda
