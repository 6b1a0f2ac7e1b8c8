/*
 * Prepares the match, starts it when all players' data are good, and then advances it tick by
 * tick. Each tick takes the players' input and commands first, then cards being played, clock,
 * timers and the play, and last asks whether the match can end. The match state goes from normal
 * play to the finish, with overtime in between if the scores are level. During the finish the
 * clock and the play's rules rest while the units still move.
 */
#include "sim/rules/game_system.h"

#include "platform/simulation/log.h"
#include "sim/rules/constants_data.h"
#include "sim/rules/game_params.h"
#include "sim/rules/match_data.h"
#include "sim/rules/match_start.h"
#include "sim/rules/match_type.h"
#include "sim/rules/phase_system.h"
#include "sim/rules/player_input.h"
#include "sim/schema/frame.h"
#include "sim/schema/runtime_player.h"

namespace Kalvon::ZarnVorda {
namespace {

// ---- Clock

// Energy comes faster in the last minute, so that a match ends with much going on.
void UpdateEnergySpeed(Frame& f) {
  const ZarnGameData& data = f.GetGameData();
  // The speed is worked out anew from the setup in each tick, so the factor below cannot pile up.
  FP speed = f.Globals().gameParams->manaRegeneration;
  // Without a half time the whole match counts as the last period, and so does overtime.
  bool lastPeriod = data.currentState.halfTimeActivated || !f.GetDebugConfig()->fields.activateHalfTime ||
                    f.GetMatchState()->matchState == MatchState::Overtime;
  if (f.Globals().matchTypeData->enableManaSpeedUp && lastPeriod && f.GetTimer()->value <= 60) {
    speed *= f.GetDebugConfig()->fields.manaSpeedUpFactor;
  }
  f.Globals().manaRegeneration = speed;
}

// The clock stops at half time; the running play is played out before the show.
void CheckHalfTime(Frame& f) {
  const DebugConfigFields& config = f.GetDebugConfig()->fields;
  GameState& state = f.GetGameData().currentState;
  Timer& clock = *f.GetTimer();
  FP half = config.matchTimeOverride * FP_0_50;
  // The two half-time flags let this happen only once, even though the clock stays at or below
  // half from then on.
  if (!config.activateHalfTime || state.halfTimeActivated || state.halfTimePending || clock.value > half ||
      f.GetMatchState()->matchState != MatchState::Normal) {
    return;
  }
  // The clock usually steps a little past the middle. With a match time of 240, a value of 119.9
  // is put back to 120, so the second half gets its full length.
  clock.value = half;
  clock.SetPause(true);
  state.halfTimePending = true;
}

void UpdateTimers(Frame& f) {
  for (ZarnTimer& timer : f.All<ZarnTimer>()) {
    // Update comes first in the condition, so timers that are used again are advanced too; only
    // the others are destroyed when they run out.
    if (timer.timer.Update(f) && !timer.timer.reUse) f.Destroy(&timer);
  }
  for (ZarnDeployTimer& timer : f.All<ZarnDeployTimer>()) {
    if (timer.timer.Update(f) && !timer.timer.reUse) f.Destroy(&timer);
  }
}

// ---- Units

void UpdatePositionsAndBehaviours(Frame& f, bool paused) {
  for (ZarnUnit& unit : f.All<ZarnUnit>()) unit.positionController.Update(f, unit);
  if (paused) return;  // the ball stands still, so nobody may go on counting until he kicks or throws it
  // Separate loops make every unit decide before the first one acts, so no decision depends on
  // what another unit has done in the same phase.
  for (ZarnUnit& unit : f.All<ZarnUnit>()) unit.UpdateDecisionPhase(f);
  for (ZarnUnit& unit : f.All<ZarnUnit>()) unit.UpdateActionPhase(f);
}

void UpdateWhoMayPlayCards(Frame& f, ZarnGameData& data) {
  for (TeamGameData& team : data.teamsData) {
    // With a limit of 11, a team with 11 units cannot place another until one is gone. The event
    // below is raised only when the answer changes.
    bool placeable = data.CanPlayCards() && team.GetUnitsCount() < f.GetDebugConfig()->fields.maxUnitsPerTeam;
    if (placeable == team.cardsInteractable) continue;
    team.cardsInteractable = placeable;
    f.Raise<EventSetInteractableCardSelectorUI>(placeable, TeamNumber(team.team));
  }
}

void UpdatePlay(Frame& f) {
  ZarnGameData& data = f.GetGameData();
  if (!data.canUpdateSystems) return;
  if (!data.OnFieldGoal()) data.UpdateDeploymentAreas(f);
  for (StatModifierList& modifiers : f.All<StatModifierList>()) modifiers.Update(f.DeltaTime());
  // Sides and targets are assigned before the units are updated, so that their decisions use those
  // of this tick.
  data.AssignRunningBackSides(f);
  data.AssignPlayersTargets(f);
  UpdatePositionsAndBehaviours(f, f.IsMatchPaused());
  UpdateWhoMayPlayCards(f, data);
}

// ---- End of the match

void ChangeMatchState(Frame& f, ZarnMatchState& match, MatchState next) {
  if (next == MatchState::Finish) f.GetGameData().SetCanPlayCards(f, false);  // their units would never land
  match.matchState = next;
  // The time restarts with each state, because the waits before overtime and after the finish are
  // measured with it.
  match.time = 0;
}

void StartOvertime(Frame& f, ZarnMatchState& match) {
  ZarnGameData& data = f.GetGameData();
  // The clock must be refilled before the next check: left at 0, it would end the overtime as soon
  // as the match is between plays.
  f.GetTimer()->value = f.Globals().constants->overtimeTime;
  f.Raise<EventShowOvertimeUI>();
  f.Raise<EventOnOvertimeStart>();
  ChangeMatchState(f, match, MatchState::Overtime);
  match.overtimePlayed = true;
  data.currentState.stopType = StopPlayType::None;  // or the last play would count twice
  // The upper bound is excluded, so the draw is 0 or 1, one of the two teams.
  GamePhaseSystem::SetMainPhase(f, GamePhase::Kickoff, f.GetTeam(f.RNG().NextInt(0, 2)).Ref());
}

bool CanFinishMatch(Frame& f) {
  ZarnMatchState& match = *f.GetMatchState();
  ZarnGameData& data = f.GetGameData();
  const ZarnMatchData& times = *data.matchData;
  const bool betweenPlays = GamePhaseSystem::IsBetweenPlays(f);
  const bool timeIsUp = f.GetTimer()->value <= 0;

  switch (match.matchState) {
    case MatchState::Normal:
      // A play still running when the time is up is finished first, and its points count.
      if (timeIsUp && betweenPlays) {
        ChangeMatchState(f, match, data.SameTeamScores(f) ? MatchState::SetOvertime : MatchState::Finish);
      }
      return false;
    case MatchState::SetOvertime:
      match.time += f.DeltaTime();
      if (match.time >= times.enterOvertimeDelay) StartOvertime(f, match);
      return false;
    case MatchState::Overtime:  // the first score decides
      // Overtime also ends when its time is up between plays, even with level scores.
      if (betweenPlays && (timeIsUp || !data.SameTeamScores(f))) ChangeMatchState(f, match, MatchState::Finish);
      return false;
    case MatchState::Finish:
      match.time += f.DeltaTime();
      if (match.time < times.matchFinishedDelay) return false;
      f.Raise<EventPlaySfx>(Sfxs::PlayOvertimeWhistle);
      f.Raise<EventOnEndOfGame>();
      if (match.overtimePlayed) f.GetTimer()->value = -1;  // by this the match's result is known to come from overtime
      // The caller then sets matchFinished and does not ask again, so the closing events are
      // raised only once.
      return true;
  }
  return false;
}

}  // namespace

void KalvonGameSystem::OnInit(Frame& f) { PrepareMatch(f); }

// The match starts when the last player's data have come, if all are good.
void KalvonGameSystem::OnPlayerData(Frame& f, std::int32_t sender) {
  // Data arriving after the start change nothing.
  if (f.Globals().matchStarted) return;
  std::vector<RuntimePlayer> players;
  for (int i = 0; i < f.PlayerCount(); ++i) {
    // Empty data have not arrived yet, which is no error; the match goes on waiting.
    if (f.PlayerData(i).empty()) continue;
    std::optional<RuntimePlayer> player = RuntimePlayer::FromByteArray(f.PlayerData(i));
    if (player && MayPlayWith(f, *player)) {
      players.push_back(std::move(*player));
    } else if (i == sender) {
      SimulationLog().Error(player ? "A player's deck is not allowed, the match does not start"
                                   : "Player data cannot be read, the match does not start");
    }
  }
  // Of two players, one good entry is not enough. Once the count is full nobody was skipped, so
  // each place in the list is the player's index.
  if (std::ssize(players) < f.PlayerCount()) return;
  StartMatch(f, players);
  f.Globals().matchStarted = true;
}

void KalvonGameSystem::Update(Frame& f) {
  Globals& globals = f.Globals();
  if (!globals.matchStarted) return;

  for (int i = 0; i < f.PlayerCount(); ++i) {
    User& user = f.GetUser(i);
    ProcessPlayerInput(f, user);
    ExecutePlayerCommand(f, user);
    user.Update(f);
  }
  for (PlayCardAction& action : f.All<PlayCardAction>()) action.Update(f);

  // Taken before the check at the end, so the tick in which the match reaches its finish is still
  // a full one.
  bool inProgress = f.GetMatchState()->matchState != MatchState::Finish && !globals.matchFinished;
  if (inProgress) {
    globals.simulationTime += f.DeltaTime();
    f.GetTimer()->Update(f);
    UpdateEnergySpeed(f);
    CheckHalfTime(f);
    UpdateTimers(f);
    UpdatePlay(f);
  } else {
    // Units are updated without regard to a pause or canUpdateSystems, so they keep moving after
    // the end.
    UpdatePositionsAndBehaviours(f, false);
  }
  if (!globals.matchFinished && CanFinishMatch(f)) globals.matchFinished = true;
}

void KalvonGameSystem::GameDataCurrentStateChange(Frame& f) {
  // Reached by the signal that game data sends when a ball role changes; it lets every unit
  // respond, not just the one named.
  for (ZarnUnit& unit : f.All<ZarnUnit>()) unit.behaviourController.OnGameDataCurrentStateChange(f, unit);
}

}  // namespace Kalvon::ZarnVorda
