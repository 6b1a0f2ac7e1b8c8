/*
 * Carries out a tackle that succeeds, and the stun that follows one that is avoided. A success
 * turns and stops the tackler, brings both units down and, unless the ball is in transfer, settles
 * whether the play ends in a score or a stop. Sack records and the closing events come after that.
 */
#include "sim/behaviours/unit_tackle.h"

#include "sim/behaviours/ball.h"
#include "sim/rules/constants_data.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {
namespace {

void AddCrowdVolume(Frame& f, CrowdEvents event, const TeamGameData& team) {
  f.Raise<EventAddCrowdVolume>(event, TeamNumber(team.team));
}

// What a take-down at this place means for the play.
void EndPlay(Frame& f, ZarnUnit& tackler, ZarnUnit& target, TackleInteractionType type) {
  ZarnGameData& game = f.GetGameData();
  GameState& state = game.currentState;
  const TeamGameData& defense = game.GetDefenseTeamGameData();
  const bool hasBall = target.HasTheBall(f);

  // Where the carrier goes down decides: over the opponent's end zone his own team scores, over
  // his own the tackler's team does. Without the ball the place is ignored and it is a plain
  // tackle.
  if (hasBall && game.IsPlayerOverOpponentEndZone(f, target)) {
    f.Signal(&MatchSystem::Score, StopPlayType::Touchdown, target.team, &target);
  } else if (hasBall && game.IsPlayerOverEndZone(f, target)) {
    f.Raise<EventOnSafety>(tackler.Ref(), target.Ref());
    f.Signal(&MatchSystem::Score, StopPlayType::Safety, tackler.team, &tackler);
    AddCrowdVolume(f, CrowdEvents::Safety, defense);
  } else {
    AddCrowdVolume(f, CrowdEvents::Tackle, defense);
    f.Raise<EventOnTackle>(tackler.Ref(), target.Ref(), type, state.mainPhase, state.loSInitialZPosition,
                           target.transform.position.z);
    // Set before the signal, so that whoever handles the stop can already read it.
    state.runnerTackler = tackler.Ref();
    f.Signal(&MatchSystem::OnStopPlay, StopPlayType::Tackle);
  }
}

}  // namespace

void UnitTackle::Tackle(Frame& f, ZarnUnit& tackler, ZarnUnit& target, TackleInteractionType type) {
  // For a unit that can't be tackled nothing happens at all: no fall, no event.
  if (!target.unitTackle.canBeTackled) return;
  ZarnGameData& game = f.GetGameData();

  tackler.SetFacingPosition(target.GetXZPosition(), true);
  tackler.StopMovement();
  target.targetLooker.inverseDirection = false;
  target.SetBodyFacing(FacingState::None);

  const FPVector2 direction = Normalize(target.GetXZPosition() - tackler.GetXZPosition());
  const FPVector2 heading = target.targetLooker.heading;
  // The cross product tells on which side of the tackle's direction the target was heading. It is
  // zero for opposite directions, where a plain sign would turn half a circle into no angle.
  const FP signedAngle = Angle(direction, heading) * SignOrOne(Cross(direction, heading));

  // Chooses only the animation; the records below go by the type passed in.
  const bool isSack = !target.CrossedLoS(f) && target.IsBallCarrier(f) && !target.IsBallRunner(f);
  tackler.PlayAnimation(f, isSack ? UnitAnimationTrigger::SackDefense : UnitAnimationTrigger::Tackle);
  tackler.Fallen(FallenType::Tackler);
  target.Fallen(FallenType::Tackled);
  target.SetTackledAnimation(f, &tackler);

  // The play goes on while the ball is on its way to somebody.
  if (game.GetBall(f)->transferType == TransferType::None) EndPlay(f, tackler, target, type);

  // Independent of the ball: a sack is recorded even while a transfer keeps the play going.
  if (type == TackleInteractionType::Sack) {
    AddCrowdVolume(f, CrowdEvents::Sack, game.GetDefenseTeamGameData());
    f.Raise<EventOnSack>(tackler.Ref(), target.Ref(), game.currentState.qbPlayState);
    game.sackedQB = true;
    game.sacker = tackler.Ref();
  }
  f.Raise<EventPlaySfx>(Sfxs::PlayTackle);
  f.Raise<EventTackle>(tackler.Ref(), target.Ref(), signedAngle);
}

void UnitTackle::TackleAvoided(Frame& f, ZarnUnit& unit, const ZarnUnit& pushedBy) {
  AddCrowdVolume(f, CrowdEvents::Evasion, f.GetGameData().GetOffenseTeamGameData());
  f.Raise<EventPlaySfx>(Sfxs::PlayMissedTackle);
  const ConstantsData& constants = *f.Globals().constants;
  // The avoided tackle costs `unit` the full stun, pushed by the other one.
  unit.Stun(f, constants.tackleStunDuration, constants.tackleStunPushDuration, constants.tackleStunPushDistance,
            pushedBy, true);
}

}  // namespace Kalvon::ZarnVorda
