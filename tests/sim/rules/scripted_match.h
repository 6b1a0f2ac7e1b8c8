/*
 * Runs a Frame tick by tick and lets a test step into the rules from two sides. Player input goes
 * through Simulate and takes one tick; what ball and units do is signalled to MatchSystem through
 * Tell, between ticks and without time passing. Both paths end in Collect, which turns new events
 * into short texts and keeps them in order until TakeEvents hands them out. All other state is
 * read and changed directly through f.
 */
#pragma once
// A match whose units stand still, so that a test can tell it what ball and units do, play by play, and look at what
// the rules make of it. Team 0 attacks towards growing Z; the goal lines lie at -10 and +10.

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "sim/rules/match_data.h"
#include "sim/schema/frame.h"
#include "sim/schema/runtime_player.h"
#include "support/match_assets.h"
#include "support/match_input.h"

namespace Kalvon::ZarnVorda {

class ScriptedMatch {
 public:
  using Configure = std::function<void(DebugConfigFields&)>;

  // Both players arrive in the same first tick with the same deck and debug settings. The assets
  // are ready by then, because members are initialised before this body runs.
  explicit ScriptedMatch(const Configure& configure = {}, const MatchAssets::Change& changeMatchType = {},
                         std::string_view matchTypeId = "localTraining", Units units = Units::StandStill)
      : m_assets(units, matchTypeId, changeMatchType) {
    f.Start(1, TicksPerSecond, 2);
    RuntimePlayer player;
    player.deck = MatchAssets::Deck();
    player.debug.enableForceWinLose = true;
    player.debugAttributes.emplace().fields.possessionStart = PossessionStart::Offense;
    // Comes after the defaults, so a test can override them; the fields exist because of the
    // emplace above.
    if (configure) configure(player.debugAttributes->fields);
    InputSet arrival;
    for (int i = 0; i < 2; ++i) {
      TickInput input;
      input.playerIndex = i;
      input.rpc = player.ToByteArray();
      arrival.inputs.push_back(input);
    }
    Simulate(arrival);
  }

  Frame f;

  ZarnGameData& Data() { return f.GetGameData(); }
  GameState& State() { return Data().currentState; }
  FP Clock() { return f.GetTimer()->value; }
  int Score(int team) { return f.GetTeam(team).score; }
  // teamsData is ordered by possession, with the offense at 0, while scores and players go by team
  // number.
  int Offense() { return Data().teamsData[0].team.index; }
  FP Line() { return Data().GetLineOfScrimmage(f)->Z(); }

  // ---- Time

  void Tick() { Simulate({}); }
  void Seconds(int seconds) {
    for (int i = 0; i < seconds * TicksPerSecond; ++i) Tick();
  }
  // Returns without a tick if the phase is already there. A failed assertion leaves this method
  // but not the calling test, which goes on in the wrong phase.
  void RunTo(GamePhase phase, int mostSeconds = 30) {
    for (int i = 0; i < mostSeconds * TicksPerSecond && State().gamePhase != phase; ++i) Tick();
    ASSERT_EQ(base::NameOf(State().gamePhase), base::NameOf(phase));
  }
  // Needed where the game phase is not enough, as with a pre-snap, which both downs and kicks
  // have.
  void RunTo(GamePhase mainPhase, GamePhase phase, int mostSeconds = 30) {
    for (int i = 0; i < mostSeconds * TicksPerSecond; ++i) {
      if (State().mainPhase == mainPhase && State().gamePhase == phase) return;
      Tick();
    }
    FAIL() << "never came to " << base::NameOf(mainPhase) << " " << base::NameOf(phase);
  }

  // ---- What the players do: one tick with this input

  void Press(int player, const Input& input) {
    TickInput turn;
    turn.dataArray = EncodeRecord(input);
    Simulate(TurnOf(player, turn));
  }
  void Select(int player, PlayType playType) {
    Input input{};
    input.selectPlayType = {true, playType};
    Press(player, input);
  }
  template <class C>
  void Send(int player, const C& command) {
    Simulate(CommandOf(player, command));
  }

  // ---- What ball and units do

  // The first unit of a side that is not the ball carrier: somebody to catch, tackle or recover.
  ZarnUnit& UnitOf(int side) {
    // A side is 0 for the offense and 1 for the defense, not a team number. The carrier is
    // skipped, so a second call can give another unit once the first one has the ball; keep the
    // reference to stay with one.
    for (EntityRefOf<ZarnUnit> reference : Data().teamsData[side].GetAllUnits()) {
      if (!Data().IsBallCarrier(reference)) return *f.Get(reference);
    }
    throw std::runtime_error("nobody there");
  }
  ZarnUnit& Receiver() { return UnitOf(0); }
  ZarnUnit& Defender() { return UnitOf(1); }

  void Move(ZarnUnit& unit, FP z) { unit.transform.position.z = z; }
  void Kick() {
    Tell([&] { f.Signal(&MatchSystem::OnBallKicked); });
  }
  // The snap is told as completed, with the current ball carrier as the one who gets it.
  void Snap() { Complete(*Data().GetBallCarrier(f), TransferType::Snap); }
  void Throw(ZarnUnit& target) {
    Tell([&] { f.Signal(&MatchSystem::OnThrowBall, target.GetXZPosition(), &target); });
  }
  void Complete(ZarnUnit& unit, TransferType type, ZarnUnit* intercepted = nullptr) {
    Tell([&] { f.Signal(&MatchSystem::OnTransferComplete, &unit, type, intercepted); });
  }
  void Stop(StopPlayType stopType) {
    Tell([&] { f.Signal(&MatchSystem::OnStopPlay, stopType); });
  }
  void StopAt(StopPlayType stopType, FP z) {
    // The ball is moved first, because the rules read its position when the play stops.
    Data().GetBall(f)->transform.position.z = z;
    Stop(stopType);
  }
  void Scores(StopPlayType stopType, int team, ZarnUnit* unit = nullptr) {
    Tell([&] { f.Signal(&MatchSystem::Score, stopType, f.GetTeam(team).Ref(), unit); });
  }

  // The match's first kick-off is caught and run back to z.
  void KickOffAndReturnTo(FP z) {
    // Leaves the match in the dead ball after the tackle, with team 0 in possession and the line
    // of the next play not yet set up.
    RunTo(GamePhase::Kickoff, GamePhase::Kickoff);
    Kick();
    Complete(Receiver(), TransferType::Kick);
    StopAt(StopPlayType::Tackle, z);
  }
  // A snap that ends with a tackle at z.
  void PlayDownTo(FP z) {
    RunTo(GamePhase::Snap);
    Snap();
    StopAt(StopPlayType::Tackle, z);
  }

  // ---- What was told to the outside, in the order in which it was raised

  std::vector<std::string> TakeEvents() { return std::exchange(m_events, {}); }
  // Looks at the events since the last TakeEvents and leaves them in place.
  bool Saw(std::string_view event) { return std::find(m_events.begin(), m_events.end(), event) != m_events.end(); }

 private:
  static constexpr int TicksPerSecond = 16;

  template <class What>
  void Tell(What what) {
    what();
    // Collected at once, before the next tick starts a new list of events.
    Collect();
  }

  void Simulate(const InputSet& inputs) {
    f.Simulate(inputs);
    // The mark belongs to the list from before the tick. Without it the walk takes in the whole
    // new list, which relies on a tick not keeping older events.
    m_newest = nullptr;
    Collect();
  }

  void Collect() {
    std::vector<std::string> events;
    // The list runs from the newest event back. With A, then B raised, it yields B, A and stops at
    // the last event already taken; the reversed insert below restores A, B.
    for (const EventBase* event = f.NewestEvent(); event && event != m_newest; event = event->tail) {
      std::string text = Describe(*event);
      // Events without a text are dropped here, so a test that needs one has to walk the list
      // itself.
      if (!text.empty()) events.push_back(std::move(text));
    }
    m_newest = f.NewestEvent();
    m_events.insert(m_events.end(), events.rbegin(), events.rend());
  }

  template <class E>
  static const E* As(const EventBase& event) {
    return event.Id() == E::TypeId ? static_cast<const E*>(&event) : nullptr;
  }
  template <class... E>
  static std::string NameOfAny(const EventBase& event, TypeList<E...>) {
    // Stays empty if no type fits. The fold stops at the first match, and substr(5) cuts off the
    // leading "Event".
    std::string name;
    ((As<E>(event) && (name = TypeName<E>().substr(5), true)) || ...);
    return name;
  }

  static std::string Describe(const EventBase& event) {
    if (auto* e = As<EventShowPlayPhaseUI>(event)) return "Banner " + std::string(base::NameOf(e->message));
    if (auto* e = As<EventOnScore>(event)) return fmt::format("Score {} team {}", e->points, e->team.index);
    if (auto* e = As<EventShowScoreUI>(event)) return "Banner " + std::string(base::NameOf(e->scoreType));
    if (auto* e = As<EventOnPlayResult>(event)) {
      return fmt::format("Result {} {}{}", base::NameOf(e->currentGamePhase), base::NameOf(e->nextGamePhase),
                         e->turnOver ? " turnover" : "");
    }
    if (auto* e = As<EventShowPlayDecisionUI>(event)) return e->playTypes == 16 ? "Decide Kick" : "Decide Punt";
    // To make another event visible to the tests, add it to this list; existing comparisons with
    // ElementsAre will then see it too.
    return NameOfAny(event, TypeList<EventOnTurnoverOnDowns, EventOnTouchdown, EventOnTouchback, EventOnHalftime,
                                     EventCleanField, EventShowOvertimeUI, EventOnOvertimeStart, EventOnEndOfGame,
                                     EventShowEndCinematic, EventShowVFXOnFourthDown, EventShowFumbleNotificationUI>{});
  }

  MatchAssets m_assets;
  std::vector<std::string> m_events;
  // The newest event already recorded; null means that none of the current list has been.
  const EventBase* m_newest = nullptr;
};

}  // namespace Kalvon::ZarnVorda
