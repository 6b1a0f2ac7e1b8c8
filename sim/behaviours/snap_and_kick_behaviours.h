/*
 * Declares how units act in the set pieces: one sends the ball off, another catches it and may
 * step back, and a holder and a kicker see to the kicks. The classes have no fields and their
 * methods are const, so whatever must last from tick to tick belongs in the state object or on the
 * unit.
 */
#pragma once
// The snap, and everything about kicks.

#include "sim/behaviours/behaviour.h"

namespace Kalvon::ZarnVorda {

class SnapperBehaviour : public BehaviourOf<SnapperBehaviour, SnapperState> {
 protected:
  void OnStart(Frame& f, ZarnUnit& unit, SnapperState& state) const override;
  void OnUpdateActionPhase(Frame& f, ZarnUnit& unit, SnapperState& state) const override;
};

class CatchSnapBehaviour : public BehaviourOf<CatchSnapBehaviour, CatchSnapState> {
 protected:
  void OnStart(Frame& f, ZarnUnit& unit, CatchSnapState& state) const override;
  void OnUpdateDecisionPhase(Frame& f, ZarnUnit& unit, CatchSnapState& state) const override;
};

// Steps back after the catch.
class CatchSnapEndBehaviour : public LockBehaviourOf<CatchSnapEndBehaviour, CatchSnapEndState> {
 protected:
  void OnStart(Frame& f, ZarnUnit& unit, CatchSnapEndState& state) const override;
  void OnUpdateActionPhase(Frame& f, ZarnUnit& unit, CatchSnapEndState& state) const override;
};

class HolderBehaviour : public BehaviourOf<HolderBehaviour, HolderState> {
 protected:
  void OnStart(Frame& f, ZarnUnit& unit, HolderState& state) const override;
  void OnUpdateDecisionPhase(Frame& f, ZarnUnit& unit, HolderState& state) const override;
};

// The decision phase counts the time of the whole behaviour and releases the lock; the action
// phase counts the delay, the punter's catch and the kick itself.
class KickerBehaviour : public LockBehaviourOf<KickerBehaviour, KickerState> {
 protected:
  void OnStart(Frame& f, ZarnUnit& unit, KickerState& state) const override;
  void OnUpdateDecisionPhase(Frame& f, ZarnUnit& unit, KickerState& state) const override;
  void OnUpdateActionPhase(Frame& f, ZarnUnit& unit, KickerState& state) const override;
};

}  // namespace Kalvon::ZarnVorda
