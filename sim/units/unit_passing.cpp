// How a unit passes the ball on.

#include "sim/positions/position.h"
#include "sim/rules/constants_data.h"
#include "sim/schema/frame.h"
#include "sim/units/play_field.h"
#include "sim/units/unit.h"

namespace Kalvon::ZarnVorda {

// transferType is read and written: None comes back as PassBullet, so TransferBall throws and
// reports the settled type. A hand-off returns before that with the receiver's own position and
// leaves his intendedDirection alone.
FPVector2 ZarnUnit::GetTransferPosition(Frame& f, ZarnUnit& receiver, TransferType& transferType) {
  if (transferType == TransferType::HandOff) return receiver.GetXZPosition();

  ZarnGameData& game = f.GetGameData();
  // A zero vector counts as no direction yet. The fallback is stored in the receiver and so
  // outlasts this call.
  if (receiver.intendedDirection == FPVector2{}) {
    receiver.intendedDirection = game.GetDirectionToOpponentEndZone(f, receiver);
  }
  // This must come before GetBallSpeed, which is asked for the speed of the settled type.
  if (transferType == TransferType::None) transferType = TransferType::PassBullet;
  return receiver.positionController.position->GetPassTargetPosition(f, receiver,
                                                                     game.GetBallSpeed(f, transferType, this));
}

FPVector2 ZarnUnit::TransferBall(Frame& f, TransferType type, ZarnUnit& target, bool wobblyThrow) {
  ZarnGameData& game = f.GetGameData();
  FPVector2 point = GetTransferPosition(f, target, type);

  bool isPass = game.IsInQBPass(f, type);
  if (isPass) {
    UnitStamina::ReceivePassDamage(f, *this);
    SetInvolvedReactionDelays(f, target);
  }
  if (isPass || type == TransferType::HandOff) {
    // With an index of 7 this stores 6; the max keeps an index of 0 from giving -1.
    game.currentState.lastUnitBeforePass = std::max(game.currentState.playerIncrementalIndex - 1, 0);
  }

  if (type == TransferType::PassHailMary || wobblyThrow) {
    const ConstantsData& constants = *f.Globals().constants;
    FP x = f.RNG().NextFP(-1, 1);
    FP z = f.RNG().NextFP(-1, 1);
    // The direction and the length of the miss are drawn apart. Draws of 0.3 and 0.4 normalize to
    // (0.6, 0.8), and a length of 2 then moves the point by (1.2, 1.6).
    point += Normalize({x, z}) * f.RNG().NextFP(constants.wooblyMinScatter, constants.wooblyMaxScatter);
  }

  ThrowBall(f, type, &target, point, false, wobblyThrow);

  f.Raise<EventTogglePassCone>(false, Ref(), FP(0));
  StopMovement();
  targetLooker.inverseDirection = false;
  game.AssignPlayersTargets(f);
  f.Raise<EventTransferBallToUnit>(GetXZPosition(), point, game.GetBall(f)->transferTime, type, Ref(), target.Ref());
  return point;
}

// The target may be null, as ThrowBallAway allows; the unit then faces the pass position instead.
// The receiver is stored in the ball before the ball is sent.
void ZarnUnit::ThrowBall(Frame& f, TransferType type, ZarnUnit* target, FPVector2 passPosition, bool lookAtUnit,
                         bool wobblyThrow) {
  if (lookAtUnit) SetFacingPosition(target ? target->GetXZPosition() : passPosition);
  f.Raise<EventPlaySfx>(Sfxs::PlayThrow);

  ZarnGameData& game = f.GetGameData();
  game.GetBall(f)->passReceiver = RefTo(target);
  game.SendBallToPosition(f, passPosition, Ref(), type, true, wobblyThrow);
  f.Signal(&MatchSystem::OnThrowBall, passPosition, target);
}

FPVector2 ZarnUnit::ThrowBallAway(Frame& f, FPVector2 position, ZarnUnit* passTarget) {
  UnitStamina::ReceivePassDamage(f, *this);
  // One unit beyond the wanted point on the line from the thrower: from (0, 0), (3, 4) becomes
  // (3.6, 4.8). The clamp to the play field comes after it.
  const FPVector2 furtherOut = position + Normalize(position - GetXZPosition());
  FPVector2 point = f.Globals().playField->ClampPosition(furtherOut);
  ThrowBall(f, TransferType::PassOutOfBounds, passTarget, point, false, false);
  f.Raise<EventTransferBallToUnit>(GetXZPosition(), point, f.GetGameData().GetBall(f)->transferTime,
                                   TransferType::PassOutOfBounds, Ref(), RefTo(passTarget));
  return point;
}

}  // namespace Kalvon::ZarnVorda
