/*
 * Declares the behaviours of a block, from the approach through the struggle to the moment after
 * it. One instance of each serves the whole match, so the methods are const and whatever belongs
 * to a single unit lives in the state passed in.
 */
#pragma once
// Blockers and those whom they block.

#include "sim/behaviours/behaviour.h"

namespace Kalvon::ZarnVorda {

// Not a lock, unlike the other three, which hold their unit until the lock or the block is
// released.
class BlockUnitBehaviour : public BehaviourOf<BlockUnitBehaviour, BlockUnitState> {
 protected:
  void OnStart(Frame& f, ZarnUnit& unit, BlockUnitState& state) const override;
  void OnStop(Frame& f, ZarnUnit& unit, BlockUnitState* state) const override;
  void OnUpdateDecisionPhase(Frame& f, ZarnUnit& unit, BlockUnitState& state) const override;
  void OnUpdateActionPhase(Frame& f, ZarnUnit& unit, BlockUnitState& state) const override;
};

// Both units of a block.
class BlockStrugglingBehaviour : public LockBehaviourOf<BlockStrugglingBehaviour, BlockStrugglingState> {
 protected:
  // There is no OnStop here: the struggle ends through ReleaseBlock or ResolveStruggle, called
  // from the action phase.
  void OnStart(Frame& f, ZarnUnit& unit, BlockStrugglingState& state) const override;
  void OnUpdateDecisionPhase(Frame& f, ZarnUnit& unit, BlockStrugglingState& state) const override;
  void OnUpdateActionPhase(Frame& f, ZarnUnit& unit, BlockStrugglingState& state) const override;
};

// A defender who has broken free.
class BlockBreakBehaviour : public LockBehaviourOf<BlockBreakBehaviour, BlockBreakState> {
 protected:
  void OnStart(Frame& f, ZarnUnit& unit, BlockBreakState& state) const override;
  // Sets the speed debuff, as PancakeBlockBehaviour does, so both ways of winning cost pace
  // afterwards.
  void OnStop(Frame& f, ZarnUnit& unit, BlockBreakState* state) const override;
  void OnUpdateActionPhase(Frame& f, ZarnUnit& unit, BlockBreakState& state) const override;
};

// A blocker who has put his man on the ground.
class PancakeBlockBehaviour : public LockBehaviourOf<PancakeBlockBehaviour, PancakeBlockState> {
 protected:
  void OnStart(Frame& f, ZarnUnit& unit, PancakeBlockState& state) const override;
  void OnStop(Frame& f, ZarnUnit& unit, PancakeBlockState* state) const override;
  void OnUpdateActionPhase(Frame& f, ZarnUnit& unit, PancakeBlockState& state) const override;
};

}  // namespace Kalvon::ZarnVorda
