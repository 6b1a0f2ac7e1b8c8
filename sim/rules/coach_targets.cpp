// Who goes for whom: blockers for the tacklers that threaten the ball, run stoppers for backs,
// cornerbacks for receivers.

#include "sim/behaviours/behaviours.h"
#include "sim/positions/cornerbacks/cornerbacks.h"
#include "sim/rules/coach.h"
#include "sim/rules/field_areas.h"
#include "sim/rules/tutorial_rules.h"
#include "sim/schema/frame.h"
#include "sim/units/play_field.h"
#include "sim/units/unit_attributes.h"
#include "sim/units/unit_search.h"

namespace Kalvon::ZarnVorda {
namespace {

bool BallFlies(GamePhase phase) { return phase == GamePhase::BallFlying || phase == GamePhase::BallFlyingKick; }

ZarnPosition RoleOf(const ZarnUnit& unit) { return unit.GetAttributes()->Role(); }

// Only the role is tested here, not the team.
ListOfUnits UnitsOfRole(Frame& f, ZarnPosition role) {
  return FindUnits(f, [&](const ZarnUnit& unit) { return RoleOf(unit) == role; });
}

// Units at equal distance keep the order they came in. Every reference must still resolve, as the
// comparison uses the units unchecked.
void SortByDistance(Frame& f, ListOfUnits& units, FPVector2 position) {
  SortStable(units.Items(), [&](EntityRefOf<ZarnUnit> a, EntityRefOf<ZarnUnit> b) {
    return Distance(f.Get(a)->GetXZPosition(), position) < Distance(f.Get(b)->GetXZPosition(), position);
  });
}

// In a pass play the line holds its pocket and leaves distant defenders alone.
constexpr FP PocketReach = 3;

}  // namespace

// ---- Blocking

ZarnUnit* Coach::GetProtectTarget(Frame& f) const {
  // While the ball flies there is no holder to guard, so the candidate for it is taken; in
  // PlayResolution it is the runner, and in the other phases the carrier. The result can be null,
  // and the callers check for that.
  const ZarnGameData& data = f.GetGameData();
  GamePhase phase = data.currentState.gamePhase;
  if (BallFlies(phase)) return data.GetBallRunnerCandidate(f);
  return phase == GamePhase::PlayResolution ? data.GetBallRunner(f) : data.GetBallCarrier(f);
}

std::span<const AssetClass* const> Coach::GetOffenseUnitTargetType(Frame& f) const {
  // The arrays are static because the returned span only points at them and must outlive the call.
  static constexpr const AssetClass* Chasers[] = {&GoGetBallBehaviour::Class};
  static constexpr const AssetClass* Tacklers[] = {&TackleUnitBehaviour::Class, &RunStrugglingBehaviour::Class};
  if (BallFlies(f.GetGameData().currentState.gamePhase)) return Chasers;
  return Tacklers;
}

// A unit has to pass every filter to count as a threat. The result keeps the order in which the
// frame lists its units; callers that want the nearest first must sort it themselves.
ListOfUnits Coach::GetBallCarrierThreats(Frame& f, std::span<const AssetClass* const> targetTypes,
                                         const ZarnUnit* protectTarget, const ListOfUnits* filterTargets,
                                         bool unblocked, bool ignoreUnitsBehindProtectTarget) const {
  const TutorialRules* tutorial = TutorialRules::Current();
  auto isIn = [](const auto& list, const auto& item) {
    return std::find(list.begin(), list.end(), item) != list.end();
  };

  ListOfUnits threats;
  for (ZarnUnit& unit : f.All<ZarnUnit>()) {
    // HasATeam is asked first, since a unit without a team would otherwise pass for an opponent.
    if (!unit.HasATeam() || unit.team == team || !unit.deployed) continue;
    if (!isIn(targetTypes, unit.GetCurrentBehaviourType())) continue;
    if (unblocked && unit.IsImmobilized()) continue;
    if (filterTargets && !filterTargets->Contains(unit.Ref())) continue;
    if (ignoreUnitsBehindProtectTarget && protectTarget && unit.IsBehindUnit(f, *protectTarget)) continue;
    if (tutorial && isIn(tutorial->targetIgnoreList, RoleOf(unit))) continue;
    threats.Add(unit.Ref());
  }
  return threats;
}

// Shares out the threats greedily: beginning with the one nearest to the protected unit, each gets
// the closest blocker still free. Blockers already engaged keep their target and only learn whom
// to protect.
void Coach::AssignBlockersTargets(Frame& f) {
  ZarnGameData& data = f.GetGameData();
  const GamePhase phase = data.currentState.gamePhase;
  ZarnUnit* protect = GetProtectTarget(f);

  ListOfUnits free;
  for (ZarnUnit& unit : f.All<ZarnUnit>()) {
    if (unit.team != team || unit.GetCurrentBehaviourType() != &BlockUnitBehaviour::Class) continue;
    BlockUnitState* state = f.Get<BlockUnitState>(unit.behaviourController.behaviourState);
    if (!state) continue;
    // Set for engaged blockers too, and emptied when there is nobody to protect.
    state->protectTarget = RefTo(protect);
    if (!unit.IsBlocking()) free.Add(unit.Ref());
  }
  auto stateOf = [&](EntityRefOf<ZarnUnit> blocker) {
    return f.Get<BlockUnitState>(f.Get(blocker)->behaviourController.behaviourState);
  };

  ListOfUnits threats;
  if (protect) {
    // Takes only threats that are not immobilized. Those behind the protected unit are dropped in
    // PlayResolution alone.
    threats = GetBallCarrierThreats(f, GetOffenseUnitTargetType(f), protect, nullptr, true,
                                    phase == GamePhase::PlayResolution);
    // The order decides who goes without: if blockers run out, it is the farthest threats that
    // stay unblocked.
    SortByDistance(f, threats, protect->GetXZPosition());
  }

  const bool holdsPocket = phase == GamePhase::PickAPlay && playType == PlayType::Pass;
  for (EntityRefOf<ZarnUnit> threat : threats) {
    FPVector2 position = f.Get(threat)->GetXZPosition();
    ZarnUnit* blocker = ClosestOf(f, free, position);
    // Only the closest free blocker needs the distance test, for if he is out of reach, so are the
    // others. With a reach of 3, a threat 4 away from him is skipped and he stays free for the
    // next one.
    if (!blocker || (holdsPocket && !IsWithin(blocker->GetXZPosition(), position, PocketReach))) continue;
    stateOf(blocker->Ref())->target = threat;
    // Taking him off the list keeps a blocker from getting a second threat.
    free.RemoveIf([&](EntityRefOf<ZarnUnit> other) { return other == blocker->Ref(); });
  }
  // The blockers left over lose their old target and get the closest threat as pocketTarget, even
  // one that another blocker has taken. With nobody to protect, `threats` is empty and every free
  // blocker ends up here.
  for (EntityRefOf<ZarnUnit> blocker : free) {
    BlockUnitState* state = stateOf(blocker);
    state->target = {};
    state->pocketTarget = RefTo(ClosestOf(f, threats, f.Get(blocker)->GetXZPosition()));
  }
}

void ZarnGameData::AssignPlayersTargets(Frame& f) {
  Coach& offense = *GetOffenseCoach(f);
  offense.AssignBlockersTargets(f);
  // Cleared up front, so that both stay empty when there is nobody to protect.
  offense.closestBlockerToCarrier = offense.closestTacklerToCarrier = {};
  if (const ZarnUnit* protect = offense.GetProtectTarget(f)) {
    auto closest = [&](bool ownTeam, const AssetClass& behaviour) {
      // Comparing the team test with `ownTeam` lets one search serve both sides: true finds the
      // offense's blockers, false the tacklers of the other team.
      return RefTo(FindClosestUnit(f, protect->GetXZPosition(), [&](const ZarnUnit& unit) {
        return unit.HasATeam() && (unit.team == offense.team) == ownTeam &&
               unit.GetCurrentBehaviourType() == &behaviour;
      }));
    };
    offense.closestBlockerToCarrier = closest(true, BlockUnitBehaviour::Class);
    offense.closestTacklerToCarrier = closest(false, TackleUnitBehaviour::Class);
  }

  // Relies on the order of the GamePhase values; a phase put between PreSnap and PickAPlay would
  // be included.
  bool maySeeTheBack = currentState.gamePhase >= GamePhase::PreSnap && currentState.gamePhase <= GamePhase::PickAPlay;
  if (OnSnap() && maySeeTheBack) GetDefenseCoach(f)->AssignRunStoppersTargets(f);
}

// ---- Run stoppers: one for each back, beginning with the one who stands first in their direction

void Coach::AssignRunStoppersTargets(Frame& f) {
  ListOfUnits backs = UnitsOfRole(f, ZarnPosition::ORunningBack);
  ListOfUnits stoppers = UnitsOfRole(f, ZarnPosition::DMiddleLinebacker);
  if (backs.IsEmpty() || stoppers.IsEmpty()) return;

  auto stateOf = [&](EntityRefOf<ZarnUnit> stopper) {
    return f.Get<LBRunStopperState>(f.Get(stopper)->positionController.positionState);
  };
  // Stoppers without a run stopper state must go before the next steps, which use stateOf's result
  // unchecked.
  stoppers.RemoveIf([&](EntityRefOf<ZarnUnit> stopper) {
    return f.Get(stopper)->GetAttributes()->Archetype() != "LinebackerRunStopper" || !stateOf(stopper);
  });
  // Wiped for all of them, so that with more stoppers than backs the spare ones end up without a
  // target.
  for (EntityRefOf<ZarnUnit> stopper : stoppers) stateOf(stopper)->target = {};

  SortStable(backs.Items(), [&](EntityRefOf<ZarnUnit> a, EntityRefOf<ZarnUnit> b) {
    // Team 1 takes the lowest y first, the other team the highest. For backs at y 10 and 14, team
    // 1 serves the one at 10 first, and the other team the one at 14.
    FP ahead = f.Get(a)->GetXZPosition().y - f.Get(b)->GetXZPosition().y;
    return isTeam1 ? ahead < 0 : ahead > 0;
  });
  for (EntityRefOf<ZarnUnit> back : backs) {
    ZarnUnit* stopper = ClosestOf(f, stoppers, f.Get(back)->GetXZPosition());
    // Once the stoppers run out, the remaining backs get none.
    if (!stopper) return;
    stateOf(stopper->Ref())->target = back;
    stoppers.RemoveIf([&](EntityRefOf<ZarnUnit> other) { return other == stopper->Ref(); });
  }
}

// ---- Cornerbacks: each takes a receiver whom nobody covers yet

namespace {

// Returns a pointer into the cornerback's own state, so the caller can both read the target and
// overwrite it. Null means that he must not be given one: his state has no target, it is gone, or
// a ball hawk has his tacklerLock set.
EntityRefOf<ZarnUnit>* CoverTarget(Frame& f, const ZarnUnit& cornerback) {
  EntityRef state = cornerback.positionController.positionState;
  if (state.type == CBBallHawkState::Type) {
    CBBallHawkState* hawk = f.Get<CBBallHawkState>(state);
    return hawk && !hawk->tacklerLock ? &hawk->targetUnit : nullptr;
  }
  if (state.type == CBManToManExpertState::Type) {
    CBManToManExpertState* expert = f.Get<CBManToManExpertState>(state);
    return expert ? &expert->targetUnit : nullptr;
  }
  return nullptr;  // the others only cover zones
}

ListOfUnits Receivers(Frame& f) {
  ListOfUnits receivers;
  // One pass over the units for each role puts all wide receivers ahead of the running backs.
  for (ZarnPosition role : {ZarnPosition::OWideReceiver, ZarnPosition::ORunningBack}) {
    for (ZarnUnit& unit : f.All<ZarnUnit>()) {
      if (f.GetGameData().IsOffenseTeam(&unit) && RoleOf(unit) == role) receivers.Add(unit.Ref());
    }
  }
  return receivers;
}

}  // namespace

// With `allowReassign` all cornerbacks choose anew. Without it, one whose target still exists
// keeps it, and that receiver is taken out of the pool.
void Coach::AssignTargetToCBs(Frame& f, bool allowReassign) {
  ListOfUnits receivers = Receivers(f), free;
  for (ZarnUnit& unit : f.All<ZarnUnit>()) {
    if (unit.team != team || RoleOf(unit) != ZarnPosition::DCornerback) continue;
    const EntityRefOf<ZarnUnit>* target = CoverTarget(f, unit);
    if (!allowReassign && target && f.Get(*target)) {
      receivers.RemoveIf([&](EntityRefOf<ZarnUnit> receiver) { return receiver == *target; });
    } else {
      // Cornerbacks who cannot take a target land here too; AssignTargetToCB turns them away.
      free.Add(unit.Ref());
    }
  }
  // Emptied first, since the copy fills only as many slots as there are receivers. It must be
  // complete before the loop below, which draws from it.
  unassignedTargets = {};
  std::copy(receivers.begin(), receivers.end(), unassignedTargets.begin());
  for (EntityRefOf<ZarnUnit> cornerback : free) AssignTargetToCB(f, *f.Get(cornerback));
}

// Picks the closest receiver from `unassignedTargets` and strikes him off, so successive calls
// spread the cornerbacks out.
void Coach::AssignTargetToCB(Frame& f, ZarnUnit& cornerback) {
  EntityRefOf<ZarnUnit>* target = CoverTarget(f, cornerback);
  if (!target) return;
  ListOfUnits open;
  for (EntityRefOf<ZarnUnit> receiver : unassignedTargets) {
    // Skips slots already struck off as well as receivers who are gone.
    if (f.Get(receiver)) open.Add(receiver);
  }
  // When nobody is open, all receivers count again and one gets covered twice: of three
  // cornerbacks facing two receivers, the third takes whichever is closest to him.
  const ZarnUnit* receiver = ClosestOf(f, open.IsEmpty() ? Receivers(f) : open, cornerback.GetXZPosition());
  *target = RefTo(receiver);
  std::replace(unassignedTargets.begin(), unassignedTargets.end(), *target, EntityRefOf<ZarnUnit>{});
}

void ZarnGameData::OnDeployReceiver(Frame& f, ZarnUnit&) {
  // Before FieldGoalAttempt a new receiver reshuffles all cornerbacks; from then on only those
  // without a living target are assigned.
  GetDefenseCoach(f)->AssignTargetToCBs(f, currentState.gamePhase < GamePhase::FieldGoalAttempt);
}

// ---- Running backs by side

void Coach::CountUnitInArea(Frame& f, ZarnPosition role, FP x) {
  const PositionAreaGroup& formation = GetFormation(f);
  int area = formation.GetAreaIndex(formation.GetClosestAreaToPosition(f, team, role, x));
  // Units whose area index falls outside the array are left uncounted.
  if (area >= 0 && area < unitsInFieldArea.Size()) ++unitsInFieldArea[area];
}

// Replaces the counts that PlaceUnits made for all roles: afterwards `unitsInFieldArea` holds this
// team's running backs alone, sorted by where they stand now.
void Coach::AssignRunningBacksSides(Frame& f) {
  unitsInFieldArea = {};
  for (ZarnUnit& unit : f.All<ZarnUnit>()) {
    if (unit.team == team && RoleOf(unit) == ZarnPosition::ORunningBack) {
      CountUnitInArea(f, ZarnPosition::ORunningBack, unit.GetXZPosition().x);
    }
  }
}

void ZarnGameData::AssignRunningBackSides(Frame& f) { GetOffenseCoach(f)->AssignRunningBacksSides(f); }

}  // namespace Kalvon::ZarnVorda
