#pragma once
// The quarterback's head: in every tick in which he holds the ball he reads the defence, and gets rid of the ball as
// soon as the rules give him somebody for it.
//
//   InPocket --> RollOut --> ReachedEdge     a pass play only goes forward, and a new state decides in the same tick
//
// What he decides for, the quarterback behaviours carry out. While he passes or hands off he decides nothing.

#include "sim/positions/base_position.h"
#include "sim/rules/receivers.h"

namespace Kalvon::ZarnVorda {

class Quarterback : public FamilyOf<Quarterback, ZarnBasePosition, QBState> {
 public:
  PlayCall GetPlayType(Frame& f, const IUnit& unit, std::span<const IUnit* const> tempUnits) const override;

  // Who is free to come at him from the front, and near.
  static ListOfUnits GetTacklersNearPocket(Frame& f, const ZarnUnit& unit);
  // One who is rolling out stands still, as he would at the edge of the field.
  static void StopRollOutBehaviourRunning(Frame& f, ZarnUnit& unit);

 protected:
  // ---- What the archetypes decide in their own way (quarterback.cpp)

  virtual void UpdateInPocket(Frame& f, ZarnUnit& unit, QBState& state) const;
  virtual bool TryWithNobodyWideOpen(Frame& f, ZarnUnit& unit, const QBState& state,
                                     const std::optional<OpenReceiverResult>& open) const;  // rolling out
  virtual void UpdateRollOutReachedEdgeOfField(Frame& f, ZarnUnit& unit, QBState& state) const;
  virtual bool CheckForTuckAndRun(Frame& f, const ZarnUnit& unit, const QBState& state) const;
  virtual bool CanPassMove(Frame&) const { return false; }  // throws while he runs

  // The play when neither pass nor run is clearly better. The differences say by how many players each side of the
  // line favours a pass; there may be no valid running back.
  virtual PlayCall GetFallBackOptionPlayType(Frame& f, const IUnit& unit, int passLeftDiff, int passRightDiff,
                                             const IUnit* validRb) const;

  // ---- The pocket and the way out of it (pocket.cpp)

  static bool CheckForCollapedPocket(Frame& f, const ZarnUnit& unit, const QBState& state);
  static bool CheckForReachedFieldEdge(Frame& f, const ZarnUnit& unit);
  static void SetInPocketBehaviour(Frame& f, ZarnUnit& unit);
  static void SetRollOutBehaviour(Frame& f, ZarnUnit& unit, const QBState& state, bool stopOnSafe);
  void SetRollOutState(Frame& f, ZarnUnit& unit, QBState& state) const;
  void SetNewPassingPlayState(Frame& f, ZarnUnit& unit, QBState& state, QuarterbackPassingPlayState newState) const;

  // ---- Getting rid of the ball (passing.cpp)

  struct OpenReceiver {
    std::optional<OpenReceiverResult> wideOpen, open;
  };
  // The nearest to the goal of the most open ones. Rolling out he would have to turn for the other side's receivers.
  static OpenReceiver CheckForOpenReceiver(Frame& f, ZarnUnit& unit, const QBState& state, bool prioritizeSameSide);
  static bool MayThrowBallAway(Frame& f, const ZarnUnit& unit);
  static std::optional<FPVector2> CheckForThrowBallAway(Frame& f, const ZarnUnit& unit,
                                                        const QBState& state);  // where to
  static FPVector2 NearestSideline(Frame& f, const ZarnUnit& unit);             // on the line of scrimmage

  // Each does nothing and answers false without somebody to give the ball to, or room to run.
  // The reason goes to the match's log.
  bool TryPass(Frame& f, ZarnUnit& unit, const QBState& state, const std::optional<OpenReceiverResult>& receiver,
               std::string_view reason) const;
  bool TryHandoff(Frame& f, ZarnUnit& unit, std::string_view reason) const;
  bool TryTuckAndRun(Frame& f, ZarnUnit& unit, const QBState& state, std::string_view reason) const;

  void StartTuckAndRun(Frame& f, ZarnUnit& unit, const QBState& state) const;
  void ThrowBallAway(Frame& f, ZarnUnit& unit, const QBState& state, FPVector2 throwPosition) const;

 private:
  void OnSnapCatcher(Frame& f, ZarnUnit& unit) const override;
  void OnBallCarrier(Frame& f, ZarnUnit& unit) const override;
  void OnPickAPlayPhase(Frame& f, ZarnUnit& unit) const override;
  void OnBallFlyingPhase(Frame& f, ZarnUnit& unit) const override;
  void OnPlayResolutionPhase(Frame& f, ZarnUnit& unit) const override;

  void OnUpdateRunPlay(Frame& f, ZarnUnit& unit, QBState& state, const ZarnUnit* target) const;
  void OnUpdatePassPlay(Frame& f, ZarnUnit& unit, QBState& state) const;
  void UpdatePassState(Frame& f, ZarnUnit& unit, QBState& state) const;
  void UpdateRollOut(Frame& f, ZarnUnit& unit, QBState& state) const;
  static void UpdateSafetyLevel(Frame& f, const ZarnUnit& unit, QBState& state);

  void PassToReceiver(Frame& f, ZarnUnit& unit, const QBState& state, const OpenReceiverResult& target) const;
  void HandoffBallToUnit(Frame& f, ZarnUnit& unit, const ZarnUnit& target) const;
  void SetTransferBallBehaviour(Frame& f, ZarnUnit& unit, const ZarnUnit* target, TransferType type,
                                FPVector2 position = {}, bool wobblyThrow = false) const;
};

}  // namespace Kalvon::ZarnVorda
