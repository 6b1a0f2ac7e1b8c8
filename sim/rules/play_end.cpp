// The whistle: points, the next play, and what the players are told about it.

#include "sim/rules/constants_data.h"
#include "sim/rules/match_data.h"
#include "sim/rules/phase_system.h"
#include "sim/schema/frame.h"
#include "sim/units/play_field.h"

namespace Kalvon::ZarnVorda {
namespace {

// Stops that are not listed, such as a tackle or a touchback, bring no points.
int PointsOf(Frame& f, StopPlayType stopType) {
  const ConstantsData& constants = *f.Globals().constants;
  switch (stopType) {
    case StopPlayType::Touchdown:  // the extra point is always good
      return constants.touchdownPoints;
    case StopPlayType::FieldGoal:
      return constants.fieldGoalPoints;
    case StopPlayType::Safety:
      return constants.safetyPoints;
    default:
      return 0;
  }
}

// Stops after which the clock waits for the next play and the players see a banner.
bool IsSpecial(StopPlayType stopType) {
  return stopType == StopPlayType::Touchdown || stopType == StopPlayType::Safety ||
         stopType == StopPlayType::Touchback || stopType == StopPlayType::FieldGoal;
}

// A play does not begin closer than this to a goal line.
constexpr FP LeastDistanceToGoal = FP_0_50;

// Taking the smaller and the larger goal line makes this work whichever way the teams play. With
// goal lines at 0 and 100, a spot at 103 becomes 100 less the least distance.
FP KeepOffGoalLines(Frame& f, const ZarnGameData& data, FP line) {
  FP a = data.teamsData[0].GetEndZoneClosestZ(f), b = data.teamsData[1].GetEndZoneClosestZ(f);
  return Clamp(line, Min(a, b) + LeastDistanceToGoal, Max(a, b) - LeastDistanceToGoal);
}

}  // namespace

// Books the points and then ends the play through OnStopPlay. teamScored has to be set before that
// signal, since ChooseNextPlay derives the next kick-off from it. Outside a live play, or without
// a team, nothing is booked.
void GamePhaseSystem::Score(Frame& f, StopPlayType stopType, EntityRefOf<Team> teamRef, ZarnUnit* unit) {
  ZarnGameData& data = f.GetGameData();
  Team* team = f.Get(teamRef);
  if (!data.IsLive() || !team) return;
  const bool touchdown = stopType == StopPlayType::Touchdown;
  if (touchdown) f.Raise<EventAddCrowdVolume>(CrowdEvents::Touchdown, TeamNumber(data.teamsData[0].team));

  int points = PointsOf(f, stopType);
  team->score += points;
  for (int i = 0; i < team->membersCount; ++i) {
    f.Raise<EventOnScore>(RefTo(unit), team->members[i], teamRef, static_cast<std::int16_t>(points));
  }
  data.currentState.teamScored = teamRef;
  if (touchdown) {
    data.currentState.touchdownUnit = RefTo(unit);
    // Counts touchdowns, one for each, and not their points.
    ++data.GetTeamGameData(teamRef).touchDownPoints;
    f.Raise<EventOnTouchdown>(RefTo(unit), data.currentState.mainPhase);
    f.Raise<EventShowTouchDownCinematic>(EntityRef(RefTo(unit)));
  }
  f.Signal(&MatchSystem::OnStopPlay, stopType);
}

void GamePhaseSystem::OnStopPlay(Frame& f, StopPlayType stopType) {
  ZarnGameData& data = f.GetGameData();
  GameState& state = data.currentState;
  const ZarnMatchData& times = *data.matchData;
  // The first stop wins: it leads to DeadBall, and a second one for the same play changes nothing.
  if (!data.IsLive()) return;

  state.stopType = stopType;
  for (ZarnUnit& unit : f.All<ZarnUnit>()) unit.OnStopPlay(f);
  // A kicked field goal that nobody holds flies on after the whistle. In other cases the ball is
  // stopped before ChooseNextPlay reads its position.
  bool fieldGoalFlies = data.OnFieldGoal() && !f.Get(state.unitHasBall);
  if (!fieldGoalFlies) data.GetBall(f)->movement.Stop(true);
  ChooseNextPlay(f);

  FP showTime = times.playPhaseUITime;
  // A tackle before there was a ball runner has a display time of its own.
  if (stopType == StopPlayType::Tackle && !data.GetBallRunner(f)) showTime = times.sackTime;
  if (IsSpecial(stopType)) {
    showTime = times.scoreUITime;
    f.Raise<EventPlayCheer>(TeamNumber(data.teamsData[0].team), CheerSystem::Medium);
    f.Raise<EventPlaySfx>(Sfxs::PlayTDFireworksAndVO);
    if (stopType == StopPlayType::Touchback) {
      f.Raise<EventShowPlayPhaseUI>(PlayPhaseMessage::Touchback, showTime, FP(0));
    } else {
      f.Raise<EventShowScoreUI>(stopType, showTime);
    }
  }
  // BeginPlay lets the clock run again, except at a kick-off, where it waits for the catch.
  if (IsSpecial(stopType) || f.GetDebugConfig()->fields.stopTimerOnDeadBall) f.GetTimer()->SetPause(true);

  // Old calls go before a new choice is offered; otherwise Update would take the last one for a
  // kick called just now.
  data.GetOffenseCoach(f)->forcedPlay = data.GetDefenseCoach(f)->forcedPlay = PlayType::None;
  // Relies on resumeMethod and nextOffense, which ChooseNextPlay has just written.
  if (KeepsBallForAnotherDown(f)) {
    OfferPlayDecision(f, showTime);
  } else {
    data.SetCanPlayCards(f, false);
  }
  ChangePhase(f, GamePhase::DeadBall);
  data.phaseTimer.time = showTime;
}

// There is no distance to gain: an offence keeps the ball until it scores, loses it or has used up its downs.
void GamePhaseSystem::ChooseNextPlay(Frame& f) {
  ZarnGameData& data = f.GetGameData();
  GameState& state = data.currentState;
  // These are the sides as they stand now: after a change during the play, the first entry is the
  // team that has won the ball.
  const TeamGameData& offense = data.teamsData[0];
  const EntityRefOf<Team> defense = data.teamsData[1].team;
  const FP line = state.loSInitialZPosition, spot = data.GetBall(f)->transform.position.z;

  auto next = [&](GamePhase phase, EntityRefOf<Team> team, FP z) {
    state.resumeMethod = phase;
    state.nextOffense = team;
    state.nextLoSZPosition = KeepOffGoalLines(f, data, z);
  };

  switch (state.stopType) {
    case StopPlayType::Touchdown:
    case StopPlayType::FieldGoal:
      // The next offence receives the kick, so the team that did not score is named here.
      return next(GamePhase::Kickoff, data.GetOpponentTeam(state.teamScored), line);
    case StopPlayType::Safety:  // who has conceded it kicks the ball away as well
      return next(GamePhase::Kickoff, state.teamScored, line);
    case StopPlayType::Touchback: {
      // Counted from the offence's own goal line up the field: 20 rows of size 1 from a goal line
      // at 50 in direction -1 lead to 30.
      FP rows = data.matchData->touchbackRows * f.Globals().playField->NodeSize * offense.Direction();
      return next(GamePhase::Snap, offense.team, offense.GetEndZoneClosestZ(f) + rows);
    }
    default:
      break;
  }

  const bool ballIsDead = state.stopType == StopPlayType::PassIncomplete || state.stopType == StopPlayType::KnockDown;
  // A pass that nobody caught brings the ball back to where the play began; otherwise play goes on
  // from where the ball lies.
  const FP from = ballIsDead ? line : spot;
  if (data.OnFieldGoal()) {  // any attempt is the possession's last play
    // The defence takes over at the old line and not where the kick came down.
    next(GamePhase::Snap, defense, line);
  } else if (!data.OnSnap() || state.switchTeamsDuringPlay) {
    // After a return or a change of sides the team now on offence keeps the ball, whatever the
    // count of downs says.
    next(GamePhase::Snap, offense.team, from);
  } else {
    // The limit is one above the number of downs played. With 5, the third down gives 4 < 5 and a
    // fourth follows; the fourth gives 5 < 5, and the ball goes over.
    bool downsLeft = state.downs + 1 < data.matchData->downsToChangePossession;
    next(GamePhase::Snap, downsLeft ? offense.team : defense, from);
  }
}

// Update asks this as well before it lets a called kick replace the next down, so a call cannot
// count once the possession is over.
bool GamePhaseSystem::KeepsBallForAnotherDown(Frame& f) {
  const ZarnGameData& data = f.GetGameData();
  const GameState& state = data.currentState;
  return data.OnSnap() && state.resumeMethod == GamePhase::Snap && state.nextOffense == state.playOffense &&
         !state.switchTeamsDuringPlay;
}

void GamePhaseSystem::OfferPlayDecision(Frame& f, FP showTime) {
  ZarnGameData& data = f.GetGameData();
  const GameState& state = data.currentState;
  const DebugConfigFields& config = f.GetDebugConfig()->fields;
  const std::uint8_t offense = TeamNumber(data.teamsData[0].team);
  // The same limit seen one down earlier: with 5, the third down has just ended and the fourth is
  // the last.
  const bool lastDownComes = state.downs + 2 == data.matchData->downsToChangePossession;
  if ((config.playCallOnLastDownOnly && !lastDownComes) || f.GetTimer()->value <= 0 || state.halfTimePending) return;

  if (lastDownComes) {
    f.Raise<EventPlayVO>(VOContainers::VO4thDown);
    f.Raise<EventShowVFXOnFourthDown>(offense);
  }
  // One kind of kick is offered, depending on the distance. The event takes it as a bit mask, so a
  // value of 3 would be sent as 8.
  PlayType kick = data.GetOffenseCoach(f)->IsCloseEnoughToKick(f) ? PlayType::Kick : PlayType::Punt;
  f.Raise<EventShowPlayDecisionUI>(offense, PlayType::None, 1 << static_cast<int>(kick),
                                   config.presnapDuration + showTime);
  f.Raise<EventShowFieldGoalHelpers>();
}

}  // namespace Kalvon::ZarnVorda
