// What a unit does that has a part of its own in the play.

#include <fmt/format.h>

#include "platform/base/enum_names.h"
#include "sim/positions/base_position.h"
#include "sim/rules/match_log.h"

namespace Kalvon::ZarnVorda {

void ZarnBasePosition::OnBallSnapper(Frame& f, ZarnUnit& unit) const {
  unit.ChangeBehaviour(f, SnapperBehaviour::Class);
}

// Without a quarterback the carrier gives the ball to himself and runs.
void ZarnBasePosition::OnBallCarrier(Frame& f, ZarnUnit& unit) const {
  Coach* coach = unit.GetCoach(f);
  if (!coach) return;
  if (coach->playType != PlayType::Run) {
    Helpers::LogError(f, fmt::format("Unsupported play type: {}", base::NameOf(coach->playType)));
    return;
  }
  coach->playTargetUnit = {};
  unit.TransferBall(f, TransferType::Run, unit);
}

void ZarnBasePosition::OnPassReceiver(Frame& f, ZarnUnit& unit) const {
  unit.ChangeBehaviour(f, GoGetBallBehaviour::Class);
}
void ZarnBasePosition::OnBallRunner(Frame& f, ZarnUnit& unit) const {
  unit.ChangeBehaviour(f, BallRunnerBehaviour::Class);
}

void ZarnBasePosition::OnKickOffKicker(Frame& f, ZarnUnit& unit) const { OnKickerState(f, unit); }
void ZarnBasePosition::OnPuntSnapper(Frame& f, ZarnUnit& unit) const {
  unit.ChangeBehaviour(f, SnapperBehaviour::Class);
}
void ZarnBasePosition::OnPunter(Frame& f, ZarnUnit& unit) const { OnKickerState(f, unit); }
void ZarnBasePosition::OnFieldGoalKicker(Frame& f, ZarnUnit& unit) const { OnKickerState(f, unit); }
void ZarnBasePosition::OnFieldGoalHolder(Frame& f, ZarnUnit& unit) const {
  unit.ChangeBehaviour(f, HolderBehaviour::Class);
}

// Only records the lock; the kick begins with the unit's next decision.
void ZarnBasePosition::OnKickerState(Frame& f, ZarnUnit& unit) const { LockInto<KickerState>(f, unit, "kickerState"); }

}  // namespace Kalvon::ZarnVorda
