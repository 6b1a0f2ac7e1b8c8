/*
 * Steers the quarterback from the snap until the ball leaves him. The snap resets his state and
 * settles the play type; after that each update as ball carrier either hands off or runs at once,
 * or works through a pass play. A pass play first updates timers and safety level, since the
 * choices that follow read them, and then runs the handler of its state. The states go from pocket
 * to roll-out to the edge of the field and not back until the next snap. Ways of giving up the
 * ball end in a lock, which shows that he no longer decides.
 */
#include "sim/positions/quarterback/quarterback.h"

#include "sim/positions/quarterback/quarterback_log.h"
#include "sim/rules/constants_data.h"
#include "sim/rules/tutorial_rules.h"

namespace Kalvon::ZarnVorda {

namespace {

GamePhase PhaseOf(Frame& f) { return f.GetGameData().currentState.gamePhase; }

void WarnOfPlayType(Frame& f, PlayType playType) {
  if (IsLoggingEnabled(f)) Helpers::LogWarning(f, fmt::format("Unsupported type for a QB! {}", base::NameOf(playType)));
}

void InitializeStateData(Frame& f, ZarnUnit& unit, QBState& state) {
  state.playState = QuarterbackPassingPlayState::InPocket;
  state.startTime = f.Globals().simulationTime;
  state.safeLevel = SafeLevel::Safe;
  state.pocketIntegrityScore = 100;
  // Until this has run out the pocket counts as intact, whoever is near.
  state.timeRemainingBeforePocketIntegrityCheck = f.Globals().constants->timeBeforePocketIntegrityCheck;
  state.closestBlitzer = state.passTargetUnit = {};
  state.outsidePocket = state.throwBallAway = state.reachedFieldEdge = false;
  state.pickedSideDirection = state.throwBallPosition = {};
  state.passStartTime = state.timeWithoutReceivers = state.inPocketTimeElapsed = state.rollOutTimeElapsed = 0;
  unit.unitTackle.canBeTackled = true;
}

void UpdateTimers(Frame& f, const ZarnUnit& unit, QBState& state) {
  const bool hasReceivers = !GetCurrentReceivers(f, unit.team, false, false).IsEmpty();
  // One update with a receiver wipes out the whole count, so the limits that read it mean an
  // unbroken time without any.
  state.timeWithoutReceivers = hasReceivers ? 0 : state.timeWithoutReceivers + f.DeltaTime();
  // Time at the edge of the field counts as roll-out time as well.
  const bool inPocket = state.playState == QuarterbackPassingPlayState::InPocket;
  (inPocket ? state.inPocketTimeElapsed : state.rollOutTimeElapsed) += f.DeltaTime();
}

}  // namespace

// ---- Without the ball a quarterback blocks

void Quarterback::OnPickAPlayPhase(Frame& f, ZarnUnit& unit) const {
  unit.ChangeBehaviour(f, BlockUnitBehaviour::Class);
}
void Quarterback::OnBallFlyingPhase(Frame& f, ZarnUnit& unit) const {
  unit.ChangeBehaviour(f, BlockUnitBehaviour::Class);
}
void Quarterback::OnPlayResolutionPhase(Frame& f, ZarnUnit& unit) const {
  unit.ChangeBehaviour(f, BlockUnitBehaviour::Class);
}

// ---- From the snap on

void Quarterback::OnSnapCatcher(Frame& f, ZarnUnit& unit) const {
  QBState* state = StateOf(f, unit);
  Coach* coach = unit.GetCoach(f);
  if (!state || !coach) return;
  QuarterbackLogging(f, "[QB AI] : OnSnapCatcher: {}", PhaseOf(f));
  // Comes before the play type is looked at, so nothing of the last play is left even when the
  // type turns out to be unsupported.
  InitializeStateData(f, unit, *state);

  const TutorialRules* tutorial = TutorialRules::Current();
  const PlayType forced = tutorial ? tutorial->forcedPlayType.value_or(PlayType::None) : PlayType::None;
  // Written to the coach and not kept locally, so that OnBallCarrier finds the forced type in
  // later updates.
  if (forced != PlayType::None) coach->playType = forced;

  // For other types he gets no new behaviour here, just the warning.
  if (coach->playType != PlayType::Pass && coach->playType != PlayType::Run) return WarnOfPlayType(f, coach->playType);
  QuarterbackLogging(f, "[QB AI] : OnSnap{}Play", coach->playType);
  unit.ChangeBehaviour(f, CatchSnapBehaviour::Class);
}

void Quarterback::OnBallCarrier(Frame& f, ZarnUnit& unit) const {
  QBState* state = StateOf(f, unit);
  Coach* coach = unit.GetCoach(f);
  if (!state || !coach) return;
  QuarterbackLogging(f, "[QB AI] : OnBallCarrier: {}", PhaseOf(f));

  // A back who has left the hand-off area makes a pass play of the run.
  const ZarnUnit* target = f.Get(coach->playTargetUnit);
  // A run without a target is left alone here: it is not a failed hand-off but a run of his own,
  // which OnUpdateRunPlay starts.
  if (coach->playType == PlayType::Run && target && !IsHandoffValidTarget(f, UnitView(target->Ref()), &unit)) {
    coach->playType = PlayType::Pass;
    coach->playTargetUnit = {};
  }

  if (coach->playType == PlayType::Run) return OnUpdateRunPlay(f, unit, *state, target);
  // Types other than a run are played as a pass, and the warning follows for those that are not
  // one.
  OnUpdatePassPlay(f, unit, *state);
  if (coach->playType != PlayType::Pass) WarnOfPlayType(f, coach->playType);
}

void Quarterback::OnUpdateRunPlay(Frame& f, ZarnUnit& unit, QBState& state, const ZarnUnit* target) const {
  target ? HandoffBallToUnit(f, unit, *target) : StartTuckAndRun(f, unit, state);
  state.handOffTarget = {};
}

void Quarterback::OnUpdatePassPlay(Frame& f, ZarnUnit& unit, QBState& state) const {
  QuarterbackLogging(f, "[QB AI] : Passing PlayState: {}", state.playState);
  // The order matters: receivers' waiting times and the tuck-and-run limits read the timers, and
  // the collapse of the pocket and the throw-away read the level.
  UpdateTimers(f, unit, state);
  UpdateSafetyLevel(f, unit, state);
  UpdatePassState(f, unit, state);

  // Behind a good line nobody drives him out of the pocket, and his receivers may stay covered.
  const FP longestWait = f.Globals().constants->qbLongestWait;
  // Read after the state update, because that may just have started a pass or a hand-off, and a
  // second way must not follow on top of it.
  const bool stillHolds = unit.lockBehaviourState.IsNone();
  // A limit of 0 switches this off. With a limit of 8, 5 seconds in the pocket and 3 rolling out
  // are enough.
  if (stillHolds && longestWait > 0 && state.inPocketTimeElapsed + state.rollOutTimeElapsed >= longestWait) {
    MayThrowBallAway(f, unit) ? ThrowBallAway(f, unit, state, NearestSideline(f, unit))
                              : StartTuckAndRun(f, unit, state);
  }
}

// ---- The states of a pass play

void Quarterback::SetNewPassingPlayState(Frame& f, ZarnUnit& unit, QBState& state,
                                         QuarterbackPassingPlayState newState) const {
  // The game data keeps a copy of the state, so both are set together. The new state is then
  // handled in the same update, which can lead from the pocket through the roll-out to the edge in
  // one go.
  state.playState = f.GetGameData().currentState.qbPlayState = newState;
  UpdatePassState(f, unit, state);
}

void Quarterback::UpdatePassState(Frame& f, ZarnUnit& unit, QBState& state) const {
  switch (state.playState) {
    case QuarterbackPassingPlayState::InPocket:
      return UpdateInPocket(f, unit, state);
    case QuarterbackPassingPlayState::RollOut:
      return UpdateRollOut(f, unit, state);
    case QuarterbackPassingPlayState::ReachedEdge:
      return UpdateRollOutReachedEdgeOfField(f, unit, state);
  }
  // Reached only by a value outside the three cases, as each of them returns.
  Helpers::LogError(f, fmt::format("Unsupported Play State: {}", base::NameOf(state.playState)));
}

void Quarterback::UpdateInPocket(Frame& f, ZarnUnit& unit, QBState& state) const {
  // In the pocket he looks to both sides alike, so the side he stands on does not matter.
  const OpenReceiver receiver = CheckForOpenReceiver(f, unit, state, false);
  if (TryPass(f, unit, state, receiver.wideOpen, "InPocket: CheckForWideOpenReceiver")) return;
  if (TryPass(f, unit, state, receiver.open, "InPocket: CheckForDeepestOpenReceiver")) return;
  // Asked after the passes, so an open receiver still gets the ball from a collapsing pocket.
  if (CheckForCollapedPocket(f, unit, state)) {
    QuarterbackLogging(f, "[QB AI] : InPocket: CheckForCollapedPocket -- SUCCESS -- transition to RollOut");
    return SetRollOutState(f, unit, state);
  }
  SetInPocketBehaviour(f, unit);
}

void Quarterback::UpdateRollOut(Frame& f, ZarnUnit& unit, QBState& state) const {
  // Comes before any look at the receivers: at the edge he no longer passes, and the next state
  // makes him run.
  if (CheckForReachedFieldEdge(f, unit)) {
    QuarterbackLogging(f, "[QB AI] : RollOut: CheckForReachedFieldEdge -- SUCCESS -- transition to ReachedEdge");
    return SetNewPassingPlayState(f, unit, state, QuarterbackPassingPlayState::ReachedEdge);
  }
  // On the run he prefers the receivers on his own side and turns to the other when his own has
  // none in that group.
  const OpenReceiver receiver = CheckForOpenReceiver(f, unit, state, true);
  if (TryPass(f, unit, state, receiver.wideOpen, "RollOut: CheckForWideOpenReceiver")) return;
  if (TryHandoff(f, unit, "RollOut: CheckForRBToHandoff")) return;
  if (TryWithNobodyWideOpen(f, unit, state, receiver.open)) return;
  // The last resort before he keeps rolling, since a hand-off or a run can still gain yards.
  if (auto away = CheckForThrowBallAway(f, unit, state)) return ThrowBallAway(f, unit, state, *away);
  SetRollOutBehaviour(f, unit, state, false);
}

bool Quarterback::TryWithNobodyWideOpen(Frame& f, ZarnUnit& unit, const QBState& state,
                                        const std::optional<OpenReceiverResult>&) const {
  // The open receiver is left aside here, so on a roll-out he throws to a wide open one or tries
  // to run.
  return TryTuckAndRun(f, unit, state, "RollOut: CheckForTuckAndRun");
}

void Quarterback::UpdateRollOutReachedEdgeOfField(Frame& f, ZarnUnit& unit, QBState& state) const {
  QuarterbackLogging(f, "[QB AI] : UpdateRollOutReachedEdgeOfField: Safety Level (tuck and run no matter what): {}",
                     state.safeLevel);
  // There is no further condition: neither defenders nor the level can hold the run back here.
  StartTuckAndRun(f, unit, state);
}

}  // namespace Kalvon::ZarnVorda
