#pragma once
// The state of the play that is going on: phase, downs, who has which part in it, and where the next play begins.

#include "platform/simulation/assets.h"
#include "platform/simulation/entity.h"
#include "sim/schema/enumerations.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

// A unit as its card, so that it can still be named when it has left the field.
struct EntityAssetRef {
  std::uint8_t entityIndex;
  EntityRefOf<Team> team;
  EntityRefOf<User> user;
  AssetRef<CardData> cardData;
  using Fields =
      FieldList<&EntityAssetRef::entityIndex, &EntityAssetRef::team, &EntityAssetRef::user, &EntityAssetRef::cardData>;
};

struct BallRunnerGlobalState {
  FP startXPosition;
  FP startTime;
  bool useStartPosition;
  using Fields = FieldList<&BallRunnerGlobalState::startXPosition, &BallRunnerGlobalState::startTime,
                           &BallRunnerGlobalState::useStartPosition>;
};

struct GameState {
  GamePhase gamePhase;
  GamePhase mainPhase;     // kind of the current play: Snap, Kickoff, Punt or SnapFieldGoal
  GamePhase resumeMethod;  // main phase of the next play
  StopPlayType stopType;   // why the last play stopped; kept until the next set-up
  QuarterbackPassingPlayState qbPlayState;
  QBEventType lastQBEvent;
  std::uint8_t downs;                   // 1 for the first; 0 on kicks
  std::uint8_t playerIncrementalIndex;  // order number of the next card played
  std::int32_t lastUnitBeforePass;
  bool canPlayCards;
  bool ballKicked;
  bool firstKickoff;  // the match's first kick-off is still to come
  bool switchTeamsDuringPlay;
  bool onTurnOverOnDowns;
  bool interceptionHappened;
  bool fumbleHappended;
  bool halfTimeActivated;
  bool halfTimePending;  // the first half is over; the show waits for the running play
  bool opening;
  bool cleanField;  // the next play begins with an empty field
  FP snapStartTime;
  FP lastDownStartTime;
  FP playStartTime;
  FP loSInitialZPosition;
  FP nextLoSZPosition;
  FPVector2 ballTargetPosition;
  EntityRefOf<ZarnUnit> unitHasBall;
  EntityRefOf<ZarnUnit> ballCarrier;
  EntityRefOf<ZarnUnit> ballRunner;
  EntityRefOf<ZarnUnit> ballRunnerCandidate;
  EntityRefOf<ZarnUnit> ballSnapper;
  EntityRefOf<ZarnUnit> touchdownUnit;
  EntityRefOf<ZarnUnit> knockDownPassDefender;
  EntityRefOf<ZarnUnit> runnerTackler;
  EntityRefOf<Team> teamScored;
  EntityRefOf<Team> nextOffense;
  EntityRefOf<Team> playOffense;  // the offence with which the play began
  EntityRefOf<Team> firstHalfOffense;
  EntityAssetRef lastBallCarrier;
  BallRunnerGlobalState ballRunnerState;

  using S = GameState;
  using Fields =
      FieldList<&S::gamePhase, &S::mainPhase, &S::resumeMethod, &S::stopType, &S::qbPlayState, &S::lastQBEvent,
                &S::downs, &S::playerIncrementalIndex, &S::lastUnitBeforePass, &S::canPlayCards, &S::ballKicked,
                &S::firstKickoff, &S::switchTeamsDuringPlay, &S::onTurnOverOnDowns, &S::interceptionHappened,
                &S::fumbleHappended, &S::halfTimeActivated, &S::halfTimePending, &S::opening, &S::cleanField,
                &S::snapStartTime, &S::lastDownStartTime, &S::playStartTime, &S::loSInitialZPosition,
                &S::nextLoSZPosition, &S::ballTargetPosition, &S::unitHasBall, &S::ballCarrier, &S::ballRunner,
                &S::ballRunnerCandidate, &S::ballSnapper, &S::touchdownUnit, &S::knockDownPassDefender,
                &S::runnerTackler, &S::teamScored, &S::nextOffense, &S::playOffense, &S::firstHalfOffense,
                &S::lastBallCarrier, &S::ballRunnerState>;
};

}  // namespace Kalvon::ZarnVorda
