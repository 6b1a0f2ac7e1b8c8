/*
 * Declares the steps of getting the ball: a unit runs to the ball's target, then catches the ball,
 * misses it or bats it down. Each behaviour receives its own state type in its callbacks, with
 * separate phases for deciding and acting. The static functions of ReceiveBallBehaviour are
 * public, and the chase uses them to choose and steer the catching animation while the ball is
 * still on its way.
 */
#pragma once
// Going for the ball, and getting it or not.

#include "sim/behaviours/behaviour.h"

namespace Kalvon::ZarnVorda {

class GoGetBallBehaviour : public BehaviourOf<GoGetBallBehaviour, GoGetBallState> {
 protected:
  void OnStart(Frame& f, ZarnUnit& unit, GoGetBallState& state) const override;
  void OnStop(Frame& f, ZarnUnit& unit, GoGetBallState* state) const override;
  void OnUpdateDecisionPhase(Frame& f, ZarnUnit& unit, GoGetBallState& state) const override;
  void OnUpdateActionPhase(Frame& f, ZarnUnit& unit, GoGetBallState& state) const override;
};

class ReceiveBallBehaviour : public LockBehaviourOf<ReceiveBallBehaviour, ReceiveBallState> {
 public:
  // In these receptions a chasing unit keeps running to the ball's target. For the other types the
  // chase makes the unit's own place its target once the animation has begun, so it catches
  // standing.
  static constexpr bool IsReceptionMove(ReceptionType type) {
    return type == ReceptionType::Move || type == ReceptionType::MoveJump || type == ReceptionType::Fumble;
  }
  // A chase plays these types with direction 0. The others, Fumble among them, are turned towards
  // the ball.
  static constexpr bool IsReceptionLookAt(ReceptionType type) {
    return type == ReceptionType::Move || type == ReceptionType::MoveJump || type == ReceptionType::Handoff;
  }
  // Comparison and || bind tighter than ?:, so Rozi and Move both give 1 and the rest give 0.
  static constexpr FP GetReceptionVariantTrigger(ReceptionType type) {
    return type == ReceptionType::Rozi || type == ReceptionType::Move ? 1 : 0;
  }
  // How the unit catches a ball that arrives at the ball's target in `transferTime`: there already, or on the run.
  static const ReceptionAnimationData& GetReceptionAnimation(Frame& f, const ZarnUnit& unit, TransferType transfer,
                                                             FP transferTime);

 protected:
  void OnStart(Frame& f, ZarnUnit& unit, ReceiveBallState& state) const override;
  void OnStop(Frame& f, ZarnUnit& unit, ReceiveBallState* state) const override;
  void OnUpdateDecisionPhase(Frame& f, ZarnUnit& unit, ReceiveBallState& state) const override;
  void OnUpdateActionPhase(Frame& f, ZarnUnit& unit, ReceiveBallState& state) const override;
};

class MissCatchBehaviour : public LockBehaviourOf<MissCatchBehaviour, MissCatchState> {
 protected:
  void OnStart(Frame& f, ZarnUnit& unit, MissCatchState& state) const override;
  void OnUpdateDecisionPhase(Frame& f, ZarnUnit& unit, MissCatchState& state) const override;
  void OnUpdateActionPhase(Frame& f, ZarnUnit& unit, MissCatchState& state) const override;
};

// Bats a pass down.
class KnockDownBehaviour : public LockBehaviourOf<KnockDownBehaviour, KnockDownState> {
 protected:
  void OnStart(Frame& f, ZarnUnit& unit, KnockDownState& state) const override;
  void OnUpdateActionPhase(Frame& f, ZarnUnit& unit, KnockDownState& state) const override;
};

}  // namespace Kalvon::ZarnVorda
