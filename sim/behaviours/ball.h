#pragma once
// The ball: where it is, what kind of transfer it is on, and how that transfer ends.

#include <cstdint>

#include "platform/simulation/assets.h"
#include "platform/simulation/entity.h"
#include "sim/behaviours/movement.h"
#include "sim/schema/enumerations.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

class ListOfUnits;

struct Ball : EntityOf<Ball, 48, 1> {
  Transform3D transform;
  Prefab prefab;
  Movement movement;
  EntityRefOf<ZarnUnit> thrower;  // who started the transfer, whatever its kind
  std::uint8_t passYards;
  FP transferTime;  // seconds left
  FP transferTimeMax;
  TransferType transferType;  // None while the ball is held or dead
  bool wasMoving;
  bool wobblyThrow;
  EntityRefOf<ZarnUnit> passReceiver;     // of any transfer
  EntityRefOf<ZarnUnit> interceptedUnit;  // whose pass another one caught
  PassResolutionType passResolution;      // None until decided
  using Fields = FieldList<&Ball::transform, &Ball::prefab, &Ball::movement, &Ball::passYards, &Ball::transferTime,
                           &Ball::transferTimeMax, &Ball::transferType, &Ball::wasMoving, &Ball::wobblyThrow,
                           &Ball::passResolution, &Ball::thrower, &Ball::passReceiver, &Ball::interceptedUnit>;

  FPVector2 Position() const { return Ground(transform.position); }
  bool IsInQBPass() const { return IsQBPass(transferType); }
  static constexpr bool IsQBPass(TransferType type) {
    return type == TransferType::PassBullet || type == TransferType::PassLob || type == TransferType::PassHailMary;
  }
  bool IsOutOfBounds(Frame& f) const;
  bool IsShortPass() const { return transferType == TransferType::HandOff || transferType == TransferType::PassBullet; }

  // ---- Between the plays

  int GetRow(Frame& f) const;
  int GetKickOffRowIdx(Frame& f) const;
  int GetKickRowIdx(Frame& f) const;
  void PlaceInKickoffPosition(Frame& f);
  void PlaceInKickPosition(Frame& f);
  void PlaceInMidColumn(Frame& f);
  void PlaceInLineOfScrimmage(Frame& f);
  void ResetState();

  // ---- Under way

  static constexpr FP PassResolutionDistance = 2;  // from its target, where it is decided who catches a pass or a kick

  void Update(Frame& f);
  void ActivateCatch(Frame& f, ZarnUnit& unit, TransferType transfer, FP transitionTime);
  void KnockDownComplete(Frame& f);
  void CompleteTransfer(Frame& f);  // by whoever takes the ball, or by the ball when it lies still

  // ---- Who gets it; none when nobody qualifies

  ZarnUnit* GetHandOffReceiver(Frame& f) const;
  ZarnUnit* GetSnapReceiver(Frame& f) const;
  ZarnUnit* GetKickReceiver(Frame& f) const;
  ZarnUnit* GetFumbleReceiver(Frame& f) const;
  ZarnUnit* GetFieldGoalKicker(Frame& f) const;
  bool CanUnitTakeBall(Frame& f, const ZarnUnit* unit, FP distanceToTake) const;

 private:
  struct Throw {
    ZarnUnit* target;   // the receiver, if he can reach the ball
    ZarnUnit* catcher;  // he, an interceptor, or nobody
  };

  void PlaceInRow(Frame& f, int row);

  bool IsNearTarget(Frame& f) const;  // or at rest
  void OnReachPosition(Frame& f);
  void ScoreFieldGoal(Frame& f);
  void SetPassResolution(Frame& f);
  void ResolveThrow(Frame& f);
  bool IsReceptionLost(Frame& f) const;
  bool CanCompletePassOnMovementStop() const;
  void CompleteThrow(Frame& f);
  void TransferComplete(Frame& f);
  void PassIncomplete(Frame& f, StopPlayType stopType);

  void ActivatePassReception(Frame& f);
  void ActivatePassReceptionMiss(Frame& f);
  void ActivateKnockDown(Frame& f);

  Throw GetThrowReceiver(Frame& f) const;
  ZarnUnit* GetInterceptionReceiver(Frame& f, ZarnUnit& target, const ListOfUnits& interceptors, FP rating) const;
  void CheckKnockDownPass(Frame& f) const;
};

}  // namespace Kalvon::ZarnVorda
