#pragma once
// What all positions share: once per tick the position looks at the unit's condition, its part in the play and the
// phase of the game, and calls one hook. A concrete position overrides the hooks in which it plays its own way, most
// of the time by switching the unit to a behaviour, which then carries the decision out:
//
//   class OffensiveLine : public AssetOf<OffensiveLine, ZarnBasePosition> {
//     void OnPickAPlayPhase(Frame& f, ZarnUnit& unit) const override {
//       unit.ChangeBehaviour(f, BlockUnitBehaviour::Class);
//     }
//     ...
//   class OffensiveLineFreeUnit : public PositionOf<OffensiveLineFreeUnit, OffensiveLine, OLFreeUnitState> {};
//
// A hook runs again in every tick; a switch to the behaviour that already runs leaves it alone.

#include "sim/behaviours/behaviours.h"
#include "sim/positions/position.h"
#include "sim/positions/position_states.h"
#include "sim/positions/route.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {

class ZarnBasePosition : public AssetOf<ZarnBasePosition, Position> {
 public:
  void Update(Frame& f, ZarnUnit& unit) const final;

  void OnPreSnapStart(Frame&, ZarnUnit&) const override {}
  bool CanDeceiveAsBallRunner(Frame&) const override { return false; }
  bool CanInterceptAPass(Frame&) const override { return false; }
  bool KeepPocketAsBlocker(Frame&, const ZarnUnit&) const override { return true; }
  FPVector2 GetPassTargetPosition(Frame& f, const ZarnUnit& unit, FP ballSpeed) const override;
  PlayCall GetPlayType(Frame& f, const IUnit& ballCarrier, std::span<const IUnit* const> tempUnits) const override;
  std::optional<FPVector2> GetCurrentWaypoint(Frame&, const ZarnUnit&) const override { return {}; }
  std::int32_t GetCurrentPositionWaypoint(Frame&, ZarnUnit&) const override { return -1; }

 protected:
  // ---- The unit's condition

  virtual void OnMatchFinished(Frame& f, ZarnUnit& unit) const;
  virtual void OnDead(Frame& f, ZarnUnit& unit) const;
  virtual bool OnHasFallen(Frame& f, ZarnUnit& unit) const;  // true: the unit lies on the ground and has its behaviour

  // ---- Phases, for a unit without a part of its own in the play

  virtual void OnSetupPhase(Frame& f, ZarnUnit& unit) const;
  virtual void OnPreSnapPhase(Frame& f, ZarnUnit& unit) const;
  virtual void OnSnapPhase(Frame& f, ZarnUnit& unit) const;
  virtual void OnPickAPlayPhase(Frame&, ZarnUnit&) const {}
  virtual void OnBallFlyingPhase(Frame&, ZarnUnit&) const {}
  virtual void OnPlayResolutionPhase(Frame&, ZarnUnit&) const {}
  virtual void OnKickoffPhase(Frame& f, ZarnUnit& unit) const;
  virtual void OnBallFlyingKickPhase(Frame& f, ZarnUnit& unit) const;
  virtual void OnPuntPhase(Frame& f, ZarnUnit& unit) const;
  virtual void OnSnapFieldGoalPhase(Frame& f, ZarnUnit& unit) const;
  virtual void OnFieldGoalAttemptPhase(Frame& f, ZarnUnit& unit) const;
  virtual void OnFumblePhase(Frame& f, ZarnUnit& unit) const;
  virtual void OnDeadBallPhase(Frame& f, ZarnUnit& unit) const;
  virtual void OnSwitchTeamsDuringPlay(Frame& f, ZarnUnit& unit) const;

  // ---- Parts in the play

  virtual void OnBallSnapper(Frame& f, ZarnUnit& unit) const;
  virtual void OnSnapCatcher(Frame&, ZarnUnit&) const {}
  virtual void OnBallCarrier(Frame& f, ZarnUnit& unit) const;  // holds the ball and must make a play of it
  virtual void OnPassReceiver(Frame& f, ZarnUnit& unit) const;
  virtual void OnBallRunner(Frame& f, ZarnUnit& unit) const;
  virtual void OnKickOffKicker(Frame& f, ZarnUnit& unit) const;
  virtual void OnPuntSnapper(Frame& f, ZarnUnit& unit) const;
  virtual void OnPunter(Frame& f, ZarnUnit& unit) const;
  virtual void OnFieldGoalKicker(Frame& f, ZarnUnit& unit) const;
  virtual void OnFieldGoalHolder(Frame& f, ZarnUnit& unit) const;
  virtual void OnKickerState(Frame& f, ZarnUnit& unit) const;  // any kick

  // ---- Routes

  // The next leg of a route, chosen by how closely the defence covers it. None, or one outside the field, sends the
  // runner straight ahead.
  virtual std::optional<WaypointCoverage> GetWaypointLowestCoverage(Frame& f, ZarnUnit& unit, int receiversInSideCount,
                                                                    FieldDirection currentDirection) const;

  // Runs the route for this tick: upfield to the line of scrimmage, then from waypoint to waypoint.
  void MoveToWaypoint(Frame& f, ZarnUnit& unit, WaypointState& state) const;

  void SetDefaultPreSnapBehaviour(Frame& f, ZarnUnit& unit) const;

  // Puts a unit with a lock state into the behaviour of that lock; false: the unit is free to decide.
  bool UpdateLockBehaviour(Frame& f, ZarnUnit& unit) const;

 private:
  void GetPreSnapBehaviour(Frame& f, ZarnUnit& unit) const;
  void GetSnapBehaviour(Frame& f, ZarnUnit& unit) const;
  void GetKickoffBehaviour(Frame& f, ZarnUnit& unit) const;
  void GetPuntBehaviour(Frame& f, ZarnUnit& unit) const;
  void GetSnapFieldGoalBehaviour(Frame& f, ZarnUnit& unit) const;
  void GetPickAPlayBehaviour(Frame& f, ZarnUnit& unit) const;
  void GetFieldGoalAttemptBehaviour(Frame& f, ZarnUnit& unit) const;
  void GetBallFlyingBehaviour(Frame& f, ZarnUnit& unit) const;
  void GetBallFlyingKickBehaviour(Frame& f, ZarnUnit& unit) const;
  void GetPlayResolutionBehaviour(Frame& f, ZarnUnit& unit) const;
  bool CanActivateCelebrateBehaviour(Frame& f, const ZarnUnit& unit) const;

  WaypointCoverage GetNewWaypoint(Frame& f, ZarnUnit& unit, const WaypointState& state) const;
};

// A position, or a family of positions, each of whose units has a State.
template <class Self, class Base, class State>
class PositionOf : public AssetOf<Self, Base> {
 protected:
  static State* StateOf(Frame& f, const ZarnUnit& unit) {  // none only when the pool of states was full
    return f.Get<State>(unit.positionController.positionState);
  }
  EntityRef CreateStateEntity(Frame& f) const override { return RefTo(f.Create<State>()); }
};

// A family whose archetypes have a state of their own beside the family's State, which refers to it.
template <class Self, class Base, class State>
class FamilyOf : public PositionOf<Self, Base, State> {
 protected:
  using PositionOf<Self, Base, State>::StateOf;

  virtual EntityRef CreateArchetypeStateEntity(Frame& f) const = 0;

  void OnInit(Frame& f, ZarnUnit& unit) const override {
    if (State* state = StateOf(f, unit)) state->archetypeState = CreateArchetypeStateEntity(f);
  }
  void OnDestroy(Frame& f, ZarnUnit& unit) const override {
    if (State* state = StateOf(f, unit)) f.Destroy(state->archetypeState);
  }
};

template <class Self, class Family, class ArchetypeState>
class ArchetypeOf : public AssetOf<Self, Family> {
 protected:
  static ArchetypeState* ArchetypeStateOf(Frame& f, const ZarnUnit& unit) {
    auto* state = Family::StateOf(f, unit);
    return state ? f.Get<ArchetypeState>(state->archetypeState) : nullptr;
  }
  EntityRef CreateArchetypeStateEntity(Frame& f) const override { return RefTo(f.Create<ArchetypeState>()); }
};

}  // namespace Kalvon::ZarnVorda
