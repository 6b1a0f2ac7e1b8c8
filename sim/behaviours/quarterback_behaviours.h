/*
 * Steers the quarterback through three behaviours whose hooks are const, so whatever must outlast
 * a tick is kept in the typed state or on the unit. In the pocket and on the roll-out, the
 * decision phase writes the unit's intended direction and the action phase moves along it. The
 * ball transfer is a lock instead: its action phase counts down the times that its start has set
 * and then releases the lock.
 */
#pragma once
// The quarterback while he looks for a play and makes it.

#include "sim/behaviours/behaviour.h"

namespace Kalvon::ZarnVorda {

class QuarterbackInPocketBehaviour : public BehaviourOf<QuarterbackInPocketBehaviour, QuarterbackInPocketState> {
 protected:
  void OnStart(Frame& f, ZarnUnit& unit, QuarterbackInPocketState& state) const override;
  // The state comes as a pointer here, unlike in the other hooks. Check it for null before reading
  // it, as the transfer behaviour does.
  void OnStop(Frame& f, ZarnUnit& unit, QuarterbackInPocketState* state) const override;
  void OnUpdateDecisionPhase(Frame& f, ZarnUnit& unit, QuarterbackInPocketState& state) const override;
  void OnUpdateActionPhase(Frame& f, ZarnUnit& unit, QuarterbackInPocketState& state) const override;
};

class QuarterbackRollOutBehaviour : public BehaviourOf<QuarterbackRollOutBehaviour, QuarterbackRollOutState> {
 protected:
  void OnStart(Frame& f, ZarnUnit& unit, QuarterbackRollOutState& state) const override;
  void OnStop(Frame& f, ZarnUnit& unit, QuarterbackRollOutState* state) const override;
  void OnUpdateDecisionPhase(Frame& f, ZarnUnit& unit, QuarterbackRollOutState& state) const override;
  void OnUpdateActionPhase(Frame& f, ZarnUnit& unit, QuarterbackRollOutState& state) const override;
};

// Passes, hands off or throws away.
class QuarterbackTransferBallBehaviour
    : public LockBehaviourOf<QuarterbackTransferBallBehaviour, QuarterbackTransferBallState> {
 protected:
  void OnStart(Frame& f, ZarnUnit& unit, QuarterbackTransferBallState& state) const override;
  void OnStop(Frame& f, ZarnUnit& unit, QuarterbackTransferBallState* state) const override;
  void OnUpdateActionPhase(Frame& f, ZarnUnit& unit, QuarterbackTransferBallState& state) const override;
};

}  // namespace Kalvon::ZarnVorda
