/*
 * Watches the simulation tick by tick and condenses each play into a PlayRecord, which goes out
 * through OnPlayEnded. Observe compares the live state with that of the previous tick: going live
 * fills in the situation at the start, Note adds the tick's events, and going dead works out the
 * yards and sends the record. The record stays open between plays, so cards played before the snap
 * belong to the play that follows. Halftime, overtime and turnovers on downs are raised at once,
 * ahead of the end of a play in the same tick.
 */
#include "sim/host/play_recorder.h"

#include "platform/base/text.h"
#include "sim/rules/phase_system.h"
#include "sim/units/card_asset.h"

namespace Kalvon::ZarnVorda {
namespace {

using Kind = PlayMoment::Kind;

std::string NameOf(Frame& f, EntityRefOf<ZarnUnit> reference) {
  const ZarnUnit* unit = f.Get(reference);
  if (!unit) return {};
  const ZarnCardAsset& card = *unit->GetCard();
  return card.IsFreeUnit() ? "the stand-in " + base::ToLower(card.onFieldName) : card.onFieldName;
}

std::int32_t Yards(Frame& f, FP units) { return Round(f.FieldUnitsToYards(units)); }

template <class E>
const E* As(const EventBase& event) {
  return event.Id() == E::TypeId ? static_cast<const E*>(&event) : nullptr;
}

std::optional<Kind> KindOf(QBEventType type) {
  switch (type) {
    case QBEventType::Rollout:
      return Kind::RollOut;
    case QBEventType::TuckAndRun:
      return Kind::TuckAndRun;
    case QBEventType::ThrowAway:
      return Kind::ThrowAway;
    default:
      return std::nullopt;
  }
}

Kind KindOf(PassResolutionType resolution) {
  switch (resolution) {
    case PassResolutionType::Complete:
      return Kind::Catch;
    case PassResolutionType::Interception:
      return Kind::Interception;
    case PassResolutionType::Knockdown:
      return Kind::KnockDown;
    default:
      return Kind::Incomplete;
  }
}

}  // namespace

// Gives the first such moment of the play. The pointer goes into the vector and may dangle once
// another moment is added.
const PlayMoment* PlayRecord::Find(Kind wanted) const {
  auto found = std::ranges::find(moments, wanted, &PlayMoment::kind);
  return found == moments.end() ? nullptr : &*found;
}

int PlayRecord::Count(Kind wanted) const {
  return static_cast<int>(std::ranges::count(moments, wanted, &PlayMoment::kind));
}

void PlayRecorder::Observe(Frame& f) {
  ZarnGameData* data = f.GetGameDataInstance();
  if (!data) return;
  const bool live = data->IsLive();
  if (live && !m_live) BeginPlay(f, *data);

  std::vector<const EventBase*> events;
  // The chain runs from newest to oldest, so A, B, C is collected as C, B, A and walked backwards.
  // Note needs the true order, as the outcome of a pass depends on what was noted before it.
  for (const EventBase* event = f.NewestEvent(); event; event = event->tail) events.push_back(event);
  for (auto event = events.rbegin(); event != events.rend(); ++event) Note(f, **event);

  // Uses the phase and live flag of the previous tick, both updated further down, so that a play
  // which ends in this very tick is still measured against the limit it ran under.
  const bool inSnap = m_lastPhase == GamePhase::Snap || m_lastPhase == GamePhase::SnapFieldGoal;
  const FP played = f.Globals().simulationTime - data->currentState.playStartTime;
  m_play.stuck |=
      m_live && (played > GamePhaseSystem::LongestPlay || (inSnap && played > GamePhaseSystem::LongestSnap));
  m_lastPhase = data->currentState.gamePhase;
  // Comes after the events, so that those of the last tick are still in the record.
  if (m_live && !live) EndPlay(f, *data);
  m_live = live;
}

void PlayRecorder::Note(Frame& f, const EventBase& event) {
  auto note = [&](Kind kind, EntityRefOf<ZarnUnit> unit = {}, EntityRefOf<ZarnUnit> other = {}) {
    m_play.moments.push_back({kind, NameOf(f, unit), NameOf(f, other)});
  };
  if (auto* e = As<EventPlayCard>(event)) {
    if (e->type == PlayCardType::Play) {
      m_play.cards.push_back({e->teamIdx, static_cast<const ZarnCardAsset*>(e->card.Get())});
    }
  } else if (As<EventOnHalftime>(event)) {
    OnHalftime.Raise();
  } else if (As<EventOnOvertimeStart>(event)) {
    OnOvertime.Raise();
  } else if (As<EventOnTurnoverOnDowns>(event)) {
    if (f.GetGameData().currentState.onTurnOverOnDowns) OnTurnoverOnDowns.Raise();
  } else if (auto* e = As<EventOnKickoff>(event)) {
    if (!f.GetGameData().OnFieldGoal()) note(Kind::Kickoff, e->unit);  // a missed field goal raises it too
  } else if (auto* e = As<EventOnPunt>(event)) {
    note(Kind::Punt, e->unit);
  } else if (auto* e = As<EventOnFieldGoal>(event)) {
    note(e->successful ? Kind::FieldGoalGood : Kind::FieldGoalMissed, e->kicker);
  } else if (auto* e = As<EventOnHandoff>(event)) {
    note(Kind::Handoff, e->quarterback, e->unit);
  } else if (auto* e = As<EventOnQuarterback>(event)) {
    if (auto kind = KindOf(e->eventType)) note(*kind, e->quarterback);
  } else if (auto* e = As<EventOnPassThrown>(event)) {
    note(Kind::Pass, e->quarterback, e->unit);
  } else if (auto* e = As<EventOnPassResolution>(event)) {
    // A pass thrown away already has its moment; without this test its resolution would add a
    // second, such as Incomplete.
    if (!m_play.Find(Kind::ThrowAway)) note(KindOf(e->resolutionType), e->unit, e->quarterback);
  } else if (auto* e = As<EventOnTackleFailed>(event)) {
    note(Kind::TackleBroken, e->tackled, e->tackler);
  } else if (auto* e = As<EventOnTackle>(event)) {
    note(Kind::Tackle, e->tackler, e->tackled);
  } else if (auto* e = As<EventOnSack>(event)) {
    note(Kind::Sack, e->tackler, e->tackled);
  } else if (auto* e = As<EventOnFumble>(event)) {
    note(Kind::Fumble, e->fumbled, e->tackler);
  } else if (auto* e = As<EventOnFumbleRecovered>(event)) {
    note(Kind::FumbleRecovered, e->unit, e->thrower);
  } else if (auto* e = As<EventOnTouchdown>(event)) {
    note(Kind::Touchdown, e->touchdownUnit);
  } else if (auto* e = As<EventOnSafety>(event)) {
    note(Kind::Safety, e->tackler, e->tackled);
  } else if (auto* e = As<EventOnTouchback>(event)) {
    note(Kind::Touchback, e->unit);
  }
}

void PlayRecorder::BeginPlay(Frame& f, ZarnGameData& data) {
  const GameState& state = data.currentState;
  // On a kick the side called offence is the one that will run with the ball.
  const TeamGameData& team = data.teamsData[data.OnKickoffTypeMainPhase() ? 1 : 0];
  // Direction and line are kept from the start because EndPlay measures from them, when the state
  // may have moved on.
  m_direction = team.Direction();
  m_lineZ = data.GetLineOfScrimmage(f)->Z();
  m_play.kind = state.mainPhase;
  m_play.offense = team.team.index;
  m_play.down = state.downs;
  m_play.clock = f.GetTimer()->value;
  m_play.call = data.GetOffenseCoach(f)->playType;
  // Multiplying by the direction makes the distance count upwards for both teams: from a goal line
  // at -50 to a ball at -20 with direction 1, or from 50 to 20 with -1, it is 30 units.
  m_play.line = Yards(f, (m_lineZ - team.GetEndZoneClosestZ(f)) * m_direction);
}

void PlayRecorder::EndPlay(Frame& f, ZarnGameData& data) {
  const GameState& state = data.currentState;
  const ZarnUnit* runner = data.GetBallRunner(f);
  const bool ballIsDead = state.stopType == StopPlayType::PassIncomplete || state.stopType == StopPlayType::KnockDown;
  // An incomplete or knocked down pass is spotted at the line, which makes the gain 0.
  FP spot = ballIsDead ? m_lineZ : data.GetBall(f)->transform.position.z;
  // The ball may be well inside the end zone by now; the goal line caps the gain.
  if (state.stopType == StopPlayType::Touchdown && runner) {
    spot = data.GetOpponentTeamGameData(runner->team).GetEndZoneClosestZ(f);
  }

  m_play.changedHands = state.switchTeamsDuringPlay;
  if (m_play.kind == GamePhase::Snap && !m_play.changedHands) m_play.yards = Yards(f, (spot - m_lineZ) * m_direction);
  if (runner && (m_play.changedHands || data.OnKickoffTypeMainPhase())) {
    // A returner runs against m_direction, so his own team's direction has to decide the sign.
    const int direction = data.GetTeamGameData(runner->team).Direction();
    m_play.returnYards = Yards(f, (spot - runner->startZPositionAsBallRunner) * direction);
  }
  if (runner) m_play.runner = NameOf(f, runner->Ref());
  m_play.stopType = state.stopType;
  m_play.score = {f.GetTeam(0).score, f.GetTeam(1).score};
  OnPlayEnded.Raise(m_play);
  // Listeners get a reference to this record, so one that keeps it must copy. Clearing comes after
  // the call and opens the record for the next play.
  m_play = {};
}

}  // namespace Kalvon::ZarnVorda
