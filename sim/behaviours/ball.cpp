/*
 * Moves the ball through a play, decides who gets it and reports the outcome to MatchSystem.
 * Update runs once a tick: a held ball follows its holder, and a loose one is settled by
 * SetPassResolution, which fills in passReceiver and passResolution. The chosen unit is then
 * locked into its catching or knock-down state, and CompleteTransfer closes the transfer.
 * transferType selects the rules at every stage, and setting it back to None is what marks a
 * transfer as over.
 */
#include "sim/behaviours/ball.h"

#include "sim/behaviours/behaviours.h"
#include "sim/rules/constants_data.h"
#include "sim/rules/game_action.h"
#include "sim/rules/match_data.h"
#include "sim/rules/match_log.h"
#include "sim/units/play_field.h"

namespace Kalvon::ZarnVorda {
namespace {

// Both helpers rely on the order of teamsData: offense at index 0, defense at index 1.
std::uint8_t OffenseNumber(Frame& f) { return TeamNumber(f.GetGameData().teamsData[0].team); }
std::uint8_t DefenseNumber(Frame& f) { return TeamNumber(f.GetGameData().teamsData[1].team); }

}  // namespace

bool Ball::IsOutOfBounds(Frame& f) const { return f.Globals().playField->IsOutOfBounds(Position()); }

// ---- Between the plays

int Ball::GetRow(Frame& f) const { return f.Globals().playField->GetRowByFieldPosition(Round(transform.position.z)); }

int Ball::GetKickOffRowIdx(Frame& f) const {
  const ZarnGameData& game = f.GetGameData();
  const ZarnMatchData& rules = *game.matchData;
  bool afterSafety = game.currentState.stopType == StopPlayType::Safety;
  int row = afterSafety ? rules.safetyKickoffRowIdx : rules.defaultKickoffRowIdx;
  // The configured row counts from one end, so it is mirrored when the second team defends
  // EndZone1: on a field of 100 rows, row 35 becomes 65.
  return game.teamsData[1].endZone == EndZone::EndZone1 ? f.Globals().playField->Rows - row : row;
}

int Ball::GetKickRowIdx(Frame& f) const {
  ZarnGameData& game = f.GetGameData();
  const ZarnMatchData& rules = *game.matchData;
  // On a punt the kicking team is the one in the defense slot, so both its direction and its
  // distance must come from there.
  const TeamGameData& kicking = game.OnPunt() ? game.GetDefenseTeamGameData() : game.GetOffenseTeamGameData();
  int distance = game.OnPunt() ? rules.punterRowsDistance : rules.kickerRowsDistance;
  // Stepping against the kicking direction puts the ball behind the line: from row 50 with
  // distance 7, direction 1 gives 43 and direction -1 gives 57.
  int row = game.GetLineOfScrimmage(f)->GetRow(f) - distance * kicking.Direction();
  // Close to an end zone the step back could leave the field, so the row is held inside the border
  // cells.
  return std::clamp(row, rules.fieldBorderCellSize, f.Globals().playField->Rows - rules.fieldBorderCellSize);
}

void Ball::PlaceInRow(Frame& f, int row) {
  const PlayField& field = *f.Globals().playField;
  FPVector2 cell = field.GetCellPosition(row, field.MidColumn());
  // Field cells are flat, so the cell's y becomes the world's z and the ball is put on the ground.
  transform.position = {cell.x, 0, cell.y};
}

void Ball::PlaceInKickoffPosition(Frame& f) { PlaceInRow(f, GetKickOffRowIdx(f)); }
void Ball::PlaceInKickPosition(Frame& f) { PlaceInRow(f, GetKickRowIdx(f)); }
void Ball::PlaceInMidColumn(Frame& f) { transform.position.x = f.Globals().playField->MidColumnX(); }
void Ball::PlaceInLineOfScrimmage(Frame& f) {
  transform.position.z = f.GetGameData().GetLineOfScrimmage(f)->Z();
  PlaceInMidColumn(f);
}

// Movement, passYards and the transfer times are not touched here.
void Ball::ResetState() {
  transferType = TransferType::None;
  wasMoving = false;
  passResolution = PassResolutionType::None;
  wobblyThrow = false;
  thrower = passReceiver = interceptedUnit = {};
}

// ---- Under way

void Ball::Update(Frame& f) {
  // The order of the branches matters: a holder overrides everything, and a good field goal is
  // caught in flight before the ball can come to rest and count as a miss.
  ZarnGameData& game = f.GetGameData();
  const GameState& play = game.currentState;
  const bool isFieldGoalKick = transferType == TransferType::Kick && game.OnFieldGoal();

  if (!play.unitHasBall.IsNone()) {
    if (const ZarnUnit* holder = f.Get(play.unitHasBall)) transform.position = holder->transform.position;
  } else if (isFieldGoalKick && game.IsFieldGoal(f, Position())) {
    ScoreFieldGoal(f);
  } else if (!movement.IsMoving()) {
    // wasMoving still holds the state of the previous tick, so this runs only on the tick in which
    // the ball stops.
    if (wasMoving) OnReachPosition(f);
    // Clearing the decision lets SetPassResolution choose somebody else in this same tick.
    if (IsReceptionLost(f)) {
      passResolution = PassResolutionType::None;
      interceptedUnit = {};
    }
    SetPassResolution(f);
    if (CanCompletePassOnMovementStop()) CompleteTransfer(f);
  } else if (!isFieldGoalKick) {
    // ResolveThrow looks at knockDownPassDefender before anything else, so the check for a
    // knock-down comes first.
    if (IsInQBPass() && passResolution == PassResolutionType::None) CheckKnockDownPass(f);
    SetPassResolution(f);
  }

  transferTime = Max(0, transferTime - f.DeltaTime());
  wasMoving = movement.IsMoving();
}

void Ball::ScoreFieldGoal(Frame& f) {
  // With the type cleared, the next Update no longer sees a field goal kick and can't score it
  // twice.
  transferType = TransferType::None;
  f.Raise<EventPlayVO>(VOContainers::VOFieldGoalGood);
  f.Raise<EventOnFieldGoal>(RefTo(GetFieldGoalKicker(f)), true);
  f.Signal(&MatchSystem::Score, StopPlayType::FieldGoal, f.GetGameData().GetOffenseTeamGameData().team, nullptr);
}

// The ball has come to rest. If nobody comes to take it, the play ends after a while.
void Ball::OnReachPosition(Frame& f) {
  const ZarnGameData& game = f.GetGameData();
  switch (transferType) {
    case TransferType::None:
    case TransferType::Snap:
      return;
    case TransferType::Fumble:
      f.Raise<EventMatchNotification>(Position(), MatchNotificationType::Fumble, true);
      f.Raise<EventPlayVO>(VOContainers::VOFumble);
      f.Raise<EventAddCrowdVolume>(CrowdEvents::Fumble, DefenseNumber(f));
      f.Raise<EventPlaySfx>(Sfxs::PlayBallHitGround);
      return;
    case TransferType::Kick:
      if (game.OnKickoff()) return;
      if (game.OnFieldGoal()) {
        // A good kick has already been scored in Update, so a field goal ball that comes to rest
        // has missed.
        f.Raise<EventPlayVO>(VOContainers::VOFieldGoalNoGood);
        f.Raise<EventOnFieldGoal>(RefTo(GetFieldGoalKicker(f)), false);
      }
      break;
    default:
      break;
  }
  // Hand-offs, runs, throws and all kicks but kickoffs get this time limit. Fumbles and snaps have
  // returned above without one.
  StartTimer(f, f.Globals().constants->maxTimeToCompletePass, Ref(),
             RefToAsset(AssetDatabase::Find<GameAction>("action_oncompletetransfer")));
}

// Has something kept the unit that was to catch the ball from doing so? Then somebody else must get his chance.
bool Ball::IsReceptionLost(Frame& f) const {
  const bool isCaught =
      passResolution == PassResolutionType::Complete || passResolution == PassResolutionType::Interception;
  if (!isCaught || CanCompletePassOnMovementStop()) return false;
  const ZarnUnit* receiver = f.Get(passReceiver);
  // Either sign is enough, the lock or the running behaviour, so a unit that has been locked but
  // has not yet begun to receive is not taken for lost.
  return !receiver || (receiver->lockBehaviourState.type != ReceiveBallState::Type &&
                       receiver->GetCurrentBehaviourType() != &ReceiveBallBehaviour::Class);
}

void Ball::SetPassResolution(Frame& f) {
  // A decision stands until TransferComplete, ResetState or a lost reception clears it, so a
  // receiver is not locked in again on each tick.
  if (passResolution != PassResolutionType::None) return;
  ZarnGameData& game = f.GetGameData();
  const bool atRest = !movement.IsMoving();
  // An empty receiver leaves the resolution at None, and the next Update tries again.
  auto giveTo = [&](EntityRefOf<ZarnUnit> receiver) {
    passReceiver = receiver;
    if (!receiver.IsNone()) passResolution = PassResolutionType::Complete;
  };

  switch (transferType) {
    case TransferType::HandOff:
      passReceiver = RefTo(GetHandOffReceiver(f));
      // If the thrower himself comes out as receiver, the resolution stays None, but passReceiver
      // is set, and that alone lets CanCompletePassOnMovementStop end the hand-off.
      if (passReceiver != thrower) giveTo(passReceiver);
      return;
    case TransferType::Snap:
      if (atRest) giveTo(RefTo(GetSnapReceiver(f)));
      return;
    case TransferType::Run:
      if (atRest) giveTo(thrower);
      return;
    case TransferType::Kick:
      if (game.OnFieldGoal() || !game.IsLive()) return;  // nobody runs with a missed field goal, nor after the whistle
      if (game.currentState.gamePhase == GamePhase::BallFlyingKick) {
        ZarnUnit* receiver = GetKickReceiver(f);  // another unit may be better placed by now
        game.SetBallCarrier(f, receiver);
        game.SetBallRunnerCandidate(f, receiver);
      }
      if (!IsNearTarget(f)) return;
      giveTo(RefTo(game.GetBallCarrier(f)));
      if (!passReceiver.IsNone()) ActivatePassReception(f);
      return;
    case TransferType::Fumble:
      // While the ball still rolls, this clears the receiver, and nobody is chosen until it lies
      // still.
      giveTo(atRest ? RefTo(GetFumbleReceiver(f)) : EntityRefOf<ZarnUnit>{});
      if (!passReceiver.IsNone()) ActivatePassReception(f);
      return;
    case TransferType::PassBullet:
    case TransferType::PassLob:
    case TransferType::PassHailMary:
      return ResolveThrow(f);
    case TransferType::None:
    case TransferType::PassOutOfBounds:
      return;
  }
}

// A knock-down wins even while the ball is far from its target. Otherwise nothing is decided until
// the ball is near, and then the catcher settles it: nobody means incomplete, the target complete,
// anyone else an interception.
void Ball::ResolveThrow(Frame& f) {
  if (f.Get(f.GetGameData().currentState.knockDownPassDefender)) {
    passResolution = PassResolutionType::Knockdown;
    passReceiver = {};
    ActivateKnockDown(f);
  } else if (!IsNearTarget(f)) {
    return;
  } else if (const Throw decided = GetThrowReceiver(f); !decided.catcher) {
    passResolution = PassResolutionType::Incomplete;
    passReceiver = {};
  } else {
    const bool isComplete = decided.catcher == decided.target;
    passResolution = isComplete ? PassResolutionType::Complete : PassResolutionType::Interception;
    passReceiver = decided.catcher->Ref();
    // Keeps the robbed receiver for the interception event and for MatchSystem, since passReceiver
    // now names the interceptor.
    if (!isComplete) interceptedUnit = RefTo(decided.target);
    ActivatePassReception(f);
    if (isComplete) f.Raise<EventAddCrowdVolume>(CrowdEvents::Catch, OffenseNumber(f));
  }
  // Must come after passReceiver is set, because the catcher is told apart from those who miss by
  // that field.
  ActivatePassReceptionMiss(f);
}

bool Ball::IsNearTarget(Frame& f) const {
  return !movement.IsMoving() ||
         IsWithin(Position(), f.GetGameData().currentState.ballTargetPosition, PassResolutionDistance);
}

// ---- What the units do about it

void Ball::ActivatePassReception(Frame& f) {
  if (ZarnUnit* receiver = f.Get(passReceiver)) {
    LockInto<ReceiveBallState>(f, *receiver, "receptionState");
  } else {
    Helpers::LogError(f, "No available receiver for reception");
  }
}

void Ball::ActivatePassReceptionMiss(Frame& f) {
  for (ZarnUnit& unit : f.All<ZarnUnit>()) {
    const bool reachesForBall =
        unit.GetCurrentBehaviourType() == &GoGetBallBehaviour::Class && unit.receptionParameters.active;
    // With no receiver, as after an incomplete or knocked-down pass, every unit reaching for the
    // ball misses.
    if (reachesForBall && unit.Ref() != passReceiver) LockInto<MissCatchState>(f, unit, "missCatchState");
  }
}

void Ball::ActivateKnockDown(Frame& f) {
  ZarnUnit* defender = f.Get(f.GetGameData().currentState.knockDownPassDefender);
  if (!defender) return Helpers::LogError(f, "No available knockDown defender");
  auto* state = LockInto<KnockDownState>(f, *defender, "knockDownState");
  if (state) state->targetPosition = defender->GetXZPosition();
}

void Ball::ActivateCatch(Frame& f, ZarnUnit& unit, TransferType transfer, FP transitionTime) {
  // The catch must not take longer than the flight: with 0.3 seconds left and a transition of 0.5,
  // the event carries 0.3.
  f.Raise<EventUnitWillCatchBall>(unit.Ref(), transfer, Min(transferTime, transitionTime));
}

// Stopping the ball is what ends the play: the next Update finds it at rest with the resolution
// Knockdown and goes through CompleteTransfer to PassIncomplete.
void Ball::KnockDownComplete(Frame& f) {
  f.Raise<EventPlaySfx>(Sfxs::PlayBallHitGround);
  movement.Stop(true);
}

// ---- The end of a transfer

// Kicks, throws and fumbles end with the animation of whoever catches them.
bool Ball::CanCompletePassOnMovementStop() const {
  // A failed throw has no catcher whose animation could end it, so it ends when the ball stops.
  if (passResolution == PassResolutionType::Incomplete || passResolution == PassResolutionType::Knockdown) return true;
  if (transferType == TransferType::HandOff) return !passReceiver.IsNone();
  return transferType != TransferType::Kick && transferType != TransferType::Fumble && !IsInQBPass();
}

void Ball::CompleteTransfer(Frame& f) {
  const ZarnUnit* receiver = f.Get(passReceiver);
  switch (transferType) {
    case TransferType::None:
      return;
    case TransferType::HandOff:
    case TransferType::Snap:
    case TransferType::Kick:
    case TransferType::Run:
      // Without a receiver the transfer stays open, and a later call can still complete it.
      if (receiver) TransferComplete(f);
      return;
    case TransferType::PassOutOfBounds:
      f.Raise<EventMatchNotification>(Position(), MatchNotificationType::ThrownAway, true);
      f.Raise<EventOnPassResolution>(thrower, EntityRefOf<ZarnUnit>{}, PassResolutionType::Incomplete, transferType,
                                     passYards);
      return PassIncomplete(f, StopPlayType::PassIncomplete);
    case TransferType::PassBullet:
    case TransferType::PassLob:
    case TransferType::PassHailMary:
      return CompleteThrow(f);
    case TransferType::Fumble: {
      if (!receiver) return;
      const ZarnUnit* fumbler = f.Get(thrower);
      // If the fumbler no longer exists, the recovery counts as a turnover.
      const bool turnOver = !fumbler || receiver->team != fumbler->team;
      f.Raise<EventOnFumbleRecovered>(passReceiver, thrower, turnOver);
      if (turnOver) {
        f.Raise<EventPlayCheer>(OffenseNumber(f), CheerSystem::Large);
        f.Raise<EventMatchNotification>(receiver->GetXZPosition(), MatchNotificationType::TurnOver, false);
      }
      return TransferComplete(f);
    }
  }
}

void Ball::CompleteThrow(Frame& f) {
  GameState& play = f.GetGameData().currentState;
  // A receiver who still exists means a catch by either side. The events go out before
  // TransferComplete, which wipes the resolution and type they carry.
  if (f.Get(passReceiver)) {
    if (passResolution == PassResolutionType::Interception) {
      f.Raise<EventAddCrowdVolume>(CrowdEvents::Interception, OffenseNumber(f));
      f.Raise<EventPlayVO>(VOContainers::VOInterception);
      f.Raise<EventMatchNotification>(Position(), MatchNotificationType::Interception, true);
      play.interceptionHappened = true;
      f.Raise<EventOnInterception>(thrower, interceptedUnit, passReceiver);
    }
    f.Raise<EventOnPassResolution>(thrower, passReceiver, passResolution, transferType, passYards);
    return TransferComplete(f);
  }

  const bool isIncomplete = passResolution == PassResolutionType::Incomplete;
  f.Raise<EventMatchNotification>(
      Position(), isIncomplete ? MatchNotificationType::PassIncomplete : MatchNotificationType::KnockDown, true);
  // An incomplete pass names the runner candidate as the one it was meant for, a knock-down names
  // nobody.
  f.Raise<EventOnPassResolution>(thrower, isIncomplete ? play.ballRunnerCandidate : EntityRefOf<ZarnUnit>{},
                                 passResolution, transferType, passYards);
  PassIncomplete(f, isIncomplete ? StopPlayType::PassIncomplete : StopPlayType::KnockDown);
}

void Ball::TransferComplete(Frame& f) {
  // The signal goes first because its arguments are read from the fields cleared below.
  f.Signal(&MatchSystem::OnTransferComplete, f.Get(passReceiver), transferType, f.Get(interceptedUnit));
  passResolution = PassResolutionType::None;
  transferType = TransferType::None;
}

void Ball::PassIncomplete(Frame& f, StopPlayType stopType) {
  f.Raise<EventAddCrowdVolume>(CrowdEvents::DroppedPass, DefenseNumber(f));
  f.Signal(&MatchSystem::OnStopPlay, stopType);
  // passResolution is not cleared here, but with the type at None CompleteTransfer returns at
  // once, so later ticks don't stop the play again.
  transferType = TransferType::None;
  passReceiver = {};
}

}  // namespace Kalvon::ZarnVorda
