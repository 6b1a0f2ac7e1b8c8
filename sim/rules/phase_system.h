#pragma once
// The system that leads every play through its phases:
//
//   Setup -> PreSnap -> Snap         -> PickAPlay -> BallFlying -> PlayResolution -> DeadBall -> Setup of the next play
//                       Kickoff, Punt -> BallFlyingKick         -> PlayResolution -> DeadBall
//                       SnapFieldGoal -> FieldGoalAttempt                         -> DeadBall
//
// A loose ball adds Fumble. What units and ball do comes in by signals; outside a live play those change nothing.

#include <span>

#include "sim/schema/systems.h"

namespace Kalvon::ZarnVorda {

struct FreeUnitDropPosition;

class GamePhaseSystem : public MatchSystem {
 public:
  // Seconds after which a play, or the way from the snap to the hand, has got stuck: a unit has been lost on the way.
  static constexpr FP LongestPlay = 30;
  static constexpr FP LongestSnap = 5;

  void Update(Frame& f) override;

  void OnMatchStarted(Frame& f) override;
  void OnPlayTypeSelected(Frame& f, EntityRefOf<Team> team, PlayType playType) override;
  void OnUnitDeploy(Frame& f, ZarnUnit& unit) override;
  void OnThrowBall(Frame& f, FPVector2 position, ZarnUnit* target) override;
  void OnTransferComplete(Frame& f, ZarnUnit* unit, TransferType type, ZarnUnit* interceptedUnit) override;
  void OnBallKicked(Frame& f) override;
  void OnFumble(Frame& f) override;
  void Score(Frame& f, StopPlayType stopType, EntityRefOf<Team> team, ZarnUnit* unit) override;
  void OnStopPlay(Frame& f, StopPlayType stopType) override;

  // When a half may end. A field goal that has been called is a play already: it is kicked, whatever the clock says.
  static bool IsBetweenPlays(Frame& f);

  // Ends the current kind of play and prepares the next one.
  static void SetMainPhase(Frame& f, GamePhase next, EntityRefOf<Team> nextOffense);
  static void AddPhaseFreeUnits(Frame& f, Coach& coach, std::span<const FreeUnitDropPosition* const> drops);

 private:
  static void ChangePhase(Frame& f, GamePhase phase);
  static void ResumeClock(Frame& f);
  static void StartHalfTime(Frame& f);
  static bool StartCalledKick(Frame& f);
  static void ChangeToPreSnapPhase(Frame& f);
  static void StartMainPhase(Frame& f);
  static void BeginPlay(Frame& f);
  static void EndStuckPlay(Frame& f);

  static void SetupMainPhase(Frame& f);  // play_setup.cpp
  static void CleanGameState(Frame& f);
  static void ReleaseLockBehaviours(Frame& f);
  static void SetupSnap(Frame& f);
  static void SetupKickoff(Frame& f);
  static void SetupPunt(Frame& f);
  static void SetupFieldGoal(Frame& f);

  static void CatchSnap(Frame& f, ZarnUnit& unit);  // live_play.cpp
  static void TakeBall(Frame& f, ZarnUnit& unit, TransferType type, ZarnUnit* interceptedUnit);

  static void ChooseNextPlay(Frame& f);  // play_end.cpp
  static bool KeepsBallForAnotherDown(Frame& f);
  static void OfferPlayDecision(Frame& f, FP showTime);
};

}  // namespace Kalvon::ZarnVorda
