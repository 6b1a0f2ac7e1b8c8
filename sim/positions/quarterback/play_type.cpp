// Which play a quarterback calls, from what he sees of both teams before the snap.

#include "sim/positions/quarterback/quarterback.h"

namespace Kalvon::ZarnVorda {

namespace {

constexpr FP WeakSide = 4;  // a side with a lower tackler score may be run through
// The limit itself counts: with exactly 20 yards to go he passes.
constexpr FP YardsToPassOnLastDown = 20;

struct SideCounts {
  int left = 0, right = 0, center = 0;
};

// Sides are told by role alone and not by team, so the role list has to pick out the team that is
// meant.
SideCounts CountAtLineOfScrimmage(Frame& f, std::span<const IUnit* const> units,
                                  std::initializer_list<ZarnPosition> roles) {
  SideCounts counts;
  for (const IUnit* unit : units) {
    if (std::find(roles.begin(), roles.end(), unit->GetRole(f)) == roles.end() || !IsAtLineOfScrimmage(f, *unit)) {
      continue;
    }
    const FP x = unit->GetPosition(f).x;
    // Only an x of exactly 0 counts as the centre.
    ++(x < 0 ? counts.left : x > 0 ? counts.right : counts.center);
  }
  return counts;
}

// A defender in the middle counts for both sides, and for the pass: he covers neither of them.
bool CheckForAdvantageousPassingPlay(Frame& f, std::span<const IUnit* const> units, int& leftDiff, int& rightDiff) {
  using enum ZarnPosition;
  const SideCounts receivers = CountAtLineOfScrimmage(f, units, {OWideReceiver, ORunningBack});
  const SideCounts defenders = CountAtLineOfScrimmage(f, units, {DSafety, DCornerback, DMiddleLinebacker});
  // One receiver and one defender on the left with another defender in the middle give 1 + 0 + 1 -
  // 1 = 1, enough for a pass. Both differences are set even when the answer is no, as the fallback
  // receives them.
  leftDiff = receivers.left + receivers.center + defenders.center - defenders.left;
  rightDiff = receivers.right + receivers.center + defenders.center - defenders.right;
  return leftDiff > 0 || rightDiff > 0;
}

FP YardsToGoal(Frame& f, EntityRefOf<Team> team) {
  ZarnGameData& game = f.GetGameData();
  const FPVector2 line = Ground(game.GetLineOfScrimmage(f)->transform.position);
  return f.FieldUnitsToYards(game.GetDistanceToOpponentGoal(f, team, line));
}

}  // namespace

// The first rule that fits decides: a play forced by the last of tempUnits, the coach's forced
// play, a passing advantage, a weak side to run through, the last-down distance, then the
// fallback. Without a coach the call is empty.
PlayCall Quarterback::GetPlayType(Frame& f, const IUnit& unit, std::span<const IUnit* const> tempUnits) const {
  ZarnGameData& game = f.GetGameData();
  const EntityRefOf<Team> team = unit.GetTeam(f);
  const Coach* coach = game.GetCoach(f, team);
  if (!coach) return {};
  if (!tempUnits.empty()) {
    const PlayCall forced = coach->GetForcedPlayTypeOnDeploy(f, *tempUnits.back());
    if (forced.playType != PlayType::None) return forced;
  }
  if (coach->forcedPlay != PlayType::None) return {coach->forcedPlay, coach->playTargetUnit};

  const PlayCall pass{PlayType::Pass, coach->playTargetUnit};
  const UnitViews units(f, tempUnits);
  int passLeftDiff = 0, passRightDiff = 0;
  if (CheckForAdvantageousPassingPlay(f, units.Items(), passLeftDiff, passRightDiff)) return pass;

  const auto [left, right, runningBack] = GetTacklerScoreForFieldSides(f, units.Items(), unit);
  // Scores of 3 and 6 call a run, while 3 and 3 do not, because neither side is then the better
  // way.
  if (Min(left, right) < WeakSide && left != right) {
    return runningBack ? PlayCall::For(PlayType::Run, *runningBack) : PlayCall{PlayType::Run};
  }
  if (game.IsSecondLastDown() && YardsToGoal(f, team) >= YardsToPassOnLastDown) return pass;
  return GetFallBackOptionPlayType(f, unit, passLeftDiff, passRightDiff, runningBack);
}

// A free unit passes and others run; the differences and the running back are not used here.
PlayCall Quarterback::GetFallBackOptionPlayType(Frame& f, const IUnit& unit, int, int, const IUnit*) const {
  return {unit.IsFreeUnit(f) ? PlayType::Pass : PlayType::Run};
}

}  // namespace Kalvon::ZarnVorda
