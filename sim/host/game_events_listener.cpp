/*
 * Turns the events a match raises into named counts for cards and players. Init subscribes a
 * handler to each event type; a handler looks up the units concerned in the current frame and
 * passes them with a stat name to Collect, which finds user and card, raises the update event and
 * hands the same value to the statistics. Touchdowns and yards take more work: they are derived
 * from the game state, the coach's play type and the last quarterback event. Yards wait for the
 * dead ball, while a touchdown is counted when its event comes. Played cards and points take paths
 * of their own.
 */
#include "sim/host/game_events_listener.h"

#include <fmt/format.h>

#include "platform/base/text.h"
#include "sim/rules/match_log.h"
#include "sim/units/card_asset.h"

namespace Kalvon::ZarnVorda {
namespace {

// The cast is unchecked, so the reference has to name a ZarnCardAsset. A null stays null, and the
// callers test for it.
const ZarnCardAsset* CardOf(AssetRef<CardData> card) { return static_cast<const ZarnCardAsset*>(card.Get()); }

// A loss counts as a gain of the same size.
std::int32_t GetYards(Frame& f, FP from, FP to) { return Round(f.FieldUnitsToYards(Abs(to - from))); }

// The goal line that the unit attacks.
FP GoalPoint(Frame& f, const ZarnUnit& unit) {
  return f.GetGameData().GetOpponentTeamGameData(unit.team).GetEndZoneClosestZ(f);
}

}  // namespace

GameEventsListener::GameEventsListener(MatchGame& game, MatchStatistics& statistics) : m_statistics(statistics) {
  Init(game);
}

// The subscriptions go first, because a handler dereferences m_game. A second call finds nothing
// to do, and Init relies on that when the listener is new.
void GameEventsListener::Destroy() {
  m_subscriptions.clear();
  m_game = nullptr;
}

// The events of a match are verified when they come, and its frame is the one that raised them.
template <class E, class Handle>
void GameEventsListener::On(Handle handle) {
  // The handler captures this, so the listener has to stay at its address while it is subscribed.
  // m_game is read when the event comes, not when the handler is added, and without a current
  // frame the event is dropped.
  m_subscriptions.push_back(E::OnRaised.Add([this, handle](const E& event) {
    if (Frame* f = m_game->CurrentFrame()) handle(*f, event);
  }));
}

// Starts with Destroy, or a second call would leave the old handlers in place and count each deed
// twice. The statistics remain the same object, so the counts carry on in the new game.
void GameEventsListener::Init(MatchGame& game) {
  Destroy();
  m_game = &game;
  On<EventOnScore>([this](Frame& f, const EventOnScore& e) { AnnounceScore(f, e); });
  On<EventOnTouchdown>(
      [this](Frame& f, const EventOnTouchdown& e) { CollectTouchdown(f, e.touchdownUnit, e.mainPhase); });
  On<EventOnTackle>([this](Frame& f, const EventOnTackle& e) {
    // A tackler who isn't past the line of scrimmage gets two counts for one tackle: this one and
    // the plain tackle below.
    const ZarnUnit* tackler = f.Get(e.tackler);
    if (tackler && !tackler->IsPastLineOfScrimmage(f)) Collect(f, e.tackler, "tackleForLoS");
    Collect(f, e.tackler, "tackle");
  });
  On<EventOnInterception>([this](Frame& f, const EventOnInterception& e) {
    Collect(f, e.qbUnit, "turnover");
    Collect(f, e.interceptorUnit, "interception");
    Collect(f, e.qbUnit, "interceptionsThrown");
    Collect(f, e.interceptorUnit, "driveStop");
  });
  // Counts the fumble whoever picks the ball up. Whether it cost a turnover is settled by
  // EventOnFumbleRecovered.
  On<EventOnFumble>([this](Frame& f, const EventOnFumble& e) {
    Collect(f, e.fumbled, "fumble");
    Collect(f, e.tackler, "forcedFumbles");
  });
  On<EventOnFieldGoal>([this](Frame& f, const EventOnFieldGoal& e) {
    if (e.successful) Collect(f, e.kicker, "fieldgoal");
  });
  On<EventOnSnap>([this](Frame& f, const EventOnSnap& e) { Collect(f, e.snapper, "snap"); });
  // At the whistle: until the next play is known, a tired runner has left the field, and others have moved on.
  On<EventChangeGamePhase>([this](Frame& f, const EventChangeGamePhase& e) {
    // The event names only the new phase. The state's mainPhase tells CollectRunYards whether a
    // kick return or a run has ended.
    if (e.gamePhase == GamePhase::DeadBall) CollectYards(f, f.GetGameData().currentState.mainPhase);
  });
  On<EventOnPassThrown>([this](Frame& f, const EventOnPassThrown& e) { Collect(f, e.quarterback, "passes"); });
  On<EventOnHandoff>([this](Frame& f, const EventOnHandoff& e) { Collect(f, e.unit, "carries"); });
  On<EventOnPassResolution>([this](Frame& f, const EventOnPassResolution& e) {
    if (e.resolutionType == PassResolutionType::Complete) Collect(f, e.unit, "receptions");
  });
  On<EventOnSack>([this](Frame& f, const EventOnSack& e) {
    Collect(f, e.tackler, "sack");
    Collect(f, e.tackled, "sackAllowed");
  });
  On<EventOnTackleFailed>([this](Frame& f, const EventOnTackleFailed& e) { Collect(f, e.tackled, "brokenTackle"); });
  On<EventOnFumbleRecovered>([this](Frame& f, const EventOnFumbleRecovered& e) {
    if (e.turnOver) {
      Collect(f, e.thrower, "turnover");
      Collect(f, e.unit, "driveStop");
    }
    Collect(f, e.unit, "fumblesRecovered");
  });
  On<EventOnPunt>([this](Frame& f, const EventOnPunt& e) {
    Collect(f, e.unit, "snap");
    if (const ZarnUnit* carrier = f.GetGameData().GetBallCarrier(f)) Collect(f, carrier->Ref(), "driveStop");
  });
  On<EventOnSafety>([this](Frame& f, const EventOnSafety& e) {
    Collect(f, e.tackler, "safety");
    Collect(f, e.tackled, "safetyAllowed");
  });
  // It also comes when the play has lost the ball, which has counted, and after a missed kick. Where nobody was
  // tackled, anybody of that side stands for it: players see the sum.
  On<EventOnTurnoverOnDowns>([this](Frame& f, const EventOnTurnoverOnDowns&) {
    const GameState& state = f.GetGameData().currentState;
    if (!state.onTurnOverOnDowns) return;
    Unit stopper{};
    for (const ZarnUnit& unit : f.All<ZarnUnit>()) {
      const bool defended = unit.team == state.nextOffense;
      // The first defender found is a stand-by, and the tackler replaces him when the loop meets
      // him. With defenders A, B and C and B the tackler, stopper goes from A to B and stays
      // there, as C is neither first nor the tackler.
      if (defended && (stopper.IsNone() || unit.Ref() == state.runnerTackler)) stopper = unit.Ref();
    }
    Collect(f, stopper, "driveStop");
  });
  On<EventPlayCard>([this](Frame& f, const EventPlayCard& e) { CollectCard(f, e); });
}

// ---- Whose deed it is

void GameEventsListener::Collect(Frame& f, Unit reference, std::string_view stat, std::int32_t value) {
  // Takes user, card and team from the living unit and leaves the rest to the other overload. A
  // unit that is gone counts nothing, and this shows only in the log, if logging is on.
  if (const ZarnUnit* unit = f.Get(reference)) {
    Collect(f, {unit->cardEntityIndex, unit->team, unit->user, unit->cardData}, stat, value);
  } else if (IsLoggingEnabled(f)) {
    Helpers::LogWarning(f, fmt::format("[GameStat] Can't Collect: {} Unit is null", stat));
  }
}

// Nobody, when the play had no ball carrier.
void GameEventsListener::Collect(Frame& f, const EntityAssetRef& unit, std::string_view stat, std::int32_t value) {
  // Works from stored references to user and card, so the unit itself need not be on the field any
  // more. If either can't be found, nothing is counted or logged.
  const User* user = f.Get(unit.user);
  const ZarnCardAsset* card = CardOf(unit.cardData);
  if (!user || !card) return;
  if (IsLoggingEnabled(f)) Helpers::Log(f, fmt::format("[GameStat] Collect: {} Value: {}", stat, value));
  const MemberPlace member{TeamNumber(unit.team), user->teamMemberIdx};
  OnUnitStatUpdate.Raise(member, card->name, stat, value);
  m_statistics.CollectUnitStat(member, card->name, stat, value);
}

// Here the stat is the card's rarity in lower case, so "Rare" counts under "rare". Only the
// statistics learn which card it was; the update event carries just the rarity.
void GameEventsListener::CollectCard(Frame& f, const EventPlayCard& event) {
  const ZarnCardAsset* card = CardOf(event.card);
  if (event.type != PlayCardType::Play || !card) return;
  const std::string stat = base::ToLower(card->rarity);
  if (IsLoggingEnabled(f)) Helpers::Log(f, fmt::format("[GameStat] Collect: {} Value: 1", stat));
  const MemberPlace member{event.teamIdx, event.userTeamMemberIdx};
  OnCardStatUpdate.Raise(member, stat, 1);
  m_statistics.CollectCardStat(member, card->name, stat, 1);
}

// Points are only announced: they are no card's alone.
void GameEventsListener::AnnounceScore(Frame& f, const EventOnScore& event) {
  const ZarnUnit* unit = f.Get(event.unit);
  const User* user = f.Get(event.user);
  // Points may come without a unit; the card name is then empty. Without a user there is no member
  // to name, and nothing is announced.
  const ZarnCardAsset* card = unit ? CardOf(unit->cardData) : nullptr;
  if (!user) return;
  OnUnitStatUpdate.Raise({TeamNumber(event.team), user->teamMemberIdx}, card ? card->name : std::string_view(), "score",
                         event.points);
}

// ---- Touchdowns

void GameEventsListener::CollectTouchdown(Frame& f, Unit reference, GamePhase mainPhase) {
  // The plain touchdown counts for whoever scored. The kinds below come on top of it, so one score
  // can raise several stats.
  Collect(f, reference, "touchdown");
  const ZarnUnit* scorer = f.Get(reference);
  if (!scorer) return;
  const GameState& state = f.GetGameData().currentState;
  // Measured from where the play began to the goal line, not to where the scorer stands.
  const std::int32_t yards = GetYards(f, state.loSInitialZPosition, GoalPoint(f, *scorer));
  const PlayType playType = scorer->GetCoach(f)->playType;
  const bool attacker = !scorer->IsDefensePosition();

  if (attacker && playType == PlayType::Run) {
    // A kick return comes under the Run play type as well, so the main phase tells them apart. A
    // punt return gives puntTds and returnTds, an ordinary run only rushingTds.
    const bool punt = mainPhase == GamePhase::Punt, kickoff = mainPhase == GamePhase::Kickoff;
    Collect(f, reference, punt ? "puntTds" : kickoff ? "kickoffTds" : "rushingTds");
    if (punt || kickoff) Collect(f, reference, "returnTds");
  } else if (attacker && playType == PlayType::Pass) {
    // A quarterback who kept the ball has thrown no pass, so the score counts as a rush. Otherwise
    // it is shared: passing for the last ball carrier, receiving for the scorer.
    if (state.lastQBEvent == QBEventType::TuckAndRun) {
      Collect(f, reference, "rushingTds");
    } else {
      Collect(f, state.lastBallCarrier, "passingTds");
      Collect(f, state.lastBallCarrier, "passingTdsYards", yards);
      Collect(f, reference, "receivingTds");
    }
    Collect(f, state.lastBallCarrier, "touchdownYards", yards);
  }
  if (state.interceptionHappened) Collect(f, reference, "pick6");
  // The flag alone doesn't tell who recovered the ball, so the scorer must also play a defence
  // position.
  if (state.fumbleHappended && !attacker) Collect(f, reference, "fumble6");
}

// ---- Yards of a play that has ended

void GameEventsListener::CollectYards(Frame& f, GamePhase mainPhase) {
  const ZarnGameData& data = f.GetGameData();
  const GameState& state = data.currentState;
  // A field goal has no runner to measure. Its yards run from the line of scrimmage to the goal
  // line and go to the last ball carrier.
  if (state.stopType == StopPlayType::FieldGoal) {
    if (const ZarnUnit* carrier = data.GetBallCarrier(f)) {
      Collect(f, state.lastBallCarrier, "fieldGoalYards",
              GetYards(f, state.loSInitialZPosition, GoalPoint(f, *carrier)));
    }
    return;
  }
  const bool touchdown = state.stopType == StopPlayType::Touchdown;
  const ZarnUnit* runner = data.GetBallRunner(f);
  // Yards come only from a tackle or a touchdown, and only for a runner who doesn't play a defence
  // position; other stops leave the yard stats alone.
  if ((!touchdown && state.stopType != StopPlayType::Tackle) || !runner || runner->IsDefensePosition()) return;

  const FP end = touchdown ? GoalPoint(f, *runner) : runner->transform.position.z;
  const PlayType playType = runner->GetCoach(f)->playType;
  if (playType == PlayType::Run) CollectRunYards(f, *runner, mainPhase, end);
  // GetYards drops the sign, so a runner caught behind the line would seem to gain. The check for
  // crossing it keeps losses out. CollectRunYards makes the same check itself, because kick
  // returns have to pass without it.
  if (playType == PlayType::Pass && runner->CrossedInitialLoS(f)) CollectPassYards(f, *runner, end);
}

void GameEventsListener::CollectRunYards(Frame& f, const ZarnUnit& runner, GamePhase mainPhase, FP end) {
  const GameState& state = f.GetGameData().currentState;
  if (mainPhase == GamePhase::Kickoff || mainPhase == GamePhase::Punt) {
    const std::string_view stat = mainPhase == GamePhase::Kickoff ? "kickReturnYards" : "puntReturnYards";
    // A return starts where the kick was aimed, not at the line of scrimmage. The target is a flat
    // position whose y runs along the field, as z does for a unit.
    return Collect(f, runner.Ref(), stat, GetYards(f, state.ballTargetPosition.y, end));
  }
  if (!runner.CrossedInitialLoS(f) || state.switchTeamsDuringPlay) return;  // with a ball won back he returns it
  const std::int32_t yards = GetYards(f, state.loSInitialZPosition, end);
  Collect(f, runner.Ref(), "rushYards", yards);
  Collect(f, runner.Ref(), "yards", yards);
}

// The last quarterback event decides who gets the yards: the runner after a handoff, the last ball
// carrier after a tuck and run, and both after a pass. The caller has made sure that the runner
// crossed the line.
void GameEventsListener::CollectPassYards(Frame& f, const ZarnUnit& runner, FP end) {
  ZarnGameData& data = f.GetGameData();
  const GameState& state = data.currentState;
  const std::int32_t yards = GetYards(f, state.loSInitialZPosition, end);
  switch (state.lastQBEvent) {
    case QBEventType::Handoff:
      Collect(f, runner.Ref(), "rushYards", yards);
      return Collect(f, runner.Ref(), "yards", yards);
    case QBEventType::TuckAndRun:
      Collect(f, state.lastBallCarrier, "rushYards", yards);
      return Collect(f, state.lastBallCarrier, "yards", yards);
    default:
      break;
  }
  // Passer and receiver both get the full length of the play. From the 30, with a pass aimed at
  // the 42 and a tackle at the 47, each gets 17, and the receiver 5 more as afterCatchYards.
  Collect(f, state.lastBallCarrier, "passYards", yards);
  Collect(f, state.lastBallCarrier, "yards", yards);
  Collect(f, runner.Ref(), "receivingYards", yards);
  const FPVector2 target = state.ballTargetPosition;
  // A catch in the end zone leaves nothing to run. Since end is then the goal line, a target 5
  // yards beyond it would otherwise count as 5 yards after the catch.
  if (data.IsPointOverOpponentEndZone(f, runner, target) && data.IsPointPastOpponentEndZone(f, runner, target)) return;
  Collect(f, runner.Ref(), "afterCatchYards", GetYards(f, target.y, end));
}

}  // namespace Kalvon::ZarnVorda
