#pragma once
// A match of the shipped game data, in which a test puts the units on the field itself, lets single rules or whole
// ticks act on them, and looks at the outcome. Team 0 attacks towards growing Z and has the ball.

#include <stdexcept>
#include <vector>

#include "sim/rules/match_start.h"
#include "sim/schema/frame.h"
#include "sim/schema/runtime_player.h"
#include "support/lost_states.h"
#include "support/match_assets.h"

namespace Kalvon::ZarnVorda {

class MatchScene {
 public:
  using Deck = std::vector<std::optional<std::string>>;

  explicit MatchScene(const Deck& deckOfBoth = {}, std::string_view matchType = "localTraining")
      : assets(Units::Think, matchType) {
    f.Start(1, 16, 2);
    std::vector<RuntimePlayer> players(2);
    players[0].deck = players[1].deck = deckOfBoth;
    players[0].debugAttributes.emplace();
    players[0].debugAttributes->fields.possessionStart = PossessionStart::Offense;
    StartMatch(f, players);
    f.Globals().matchStarted = true;
    Game().canUpdateSystems = true;
    Game().currentState.mainPhase = GamePhase::Snap;
    SetPhase(GamePhase::PlayResolution);
    f.Reset();
  }

  MatchAssets assets;
  Frame f;

  ZarnGameData& Game() { return f.GetGameData(); }
  void SetPhase(GamePhase phase) { Game().currentState.gamePhase = phase; }

  // A landed unit of the first card with this archetype.
  ZarnUnit& AddUnit(int team, std::string_view archetype, FPVector2 position) {
    ZarnUnit& unit = *f.Create<ZarnUnit>();
    unit.cardData = &MatchAssets::CardOf(archetype);
    unit.Init(f);
    unit.transform = {{position.x, 0, position.y}, LookRotation({0, 1})};
    const UnitAttributes& attributes = *unit.GetAttributes();
    unit.movement.Init(attributes.GetBaseAttributeValue(UnitAttributeEnum::Speed), attributes.Acceleration());
    unit.entityPhysics.config = AssetDatabase::Find<EntityPhysicsConfig>("entity_physics_config");
    unit.team = f.GetTeam(team).Ref();
    unit.AssignPosition(f);
    Game().RegisterUnitInTeam(f, unit, unit.team);
    unit.PutOnField(f);
    unit.deployed = true;
    return unit;
  }

  // The play has come to the point where this unit runs with the ball.
  void RunWithBall(ZarnUnit& unit) {
    Game().GiveBallToUnit(f, unit.Ref(), true);
    Game().SetBallCarrier(f, &unit);
    Game().SetBallRunner(f, &unit);
    SetPhase(GamePhase::PlayResolution);
  }

  void Tick() { f.Simulate({}); }

  // Plays on until the play stops, and tells why. A play that lasts longer than any should gives None.
  StopPlayType PlayToTheWhistle() {
    for (int ticks = 20 * 16; ticks > 0 && Game().IsLive(); --ticks) Tick();
    return Game().IsLive() ? StopPlayType::None : Game().currentState.stopType;
  }

  // Chance decides how the scene goes on: plays it with one seed after the other until a tick raises an event that
  // fits, and stops after that tick. Without such an event the test fails.
  template <class E, class Fits>
  E PlayUntil(Fits fits) {
    Frame start;
    start.CopyFrom(f);
    for (std::uint64_t seed = 1; seed <= 500; ++seed) {
      f.CopyFrom(start);
      f.RNG().state = seed;
      for (int ticks = 10 * 16; ticks > 0 && Game().IsLive(); --ticks) {
        Tick();
        for (const E* event : Events<E>()) {
          if (fits(*event)) return *event;
        }
      }
    }
    throw std::runtime_error("no seed leads to the event");
  }
  template <class E>
  E PlayUntil() {
    return PlayUntil<E>([](const E&) { return true; });
  }

  int LostStates() { return ZarnVorda::LostStates(f); }

  // The events of one type since the last tick, the oldest first.
  template <class E>
  std::vector<const E*> Events() {
    std::vector<const E*> events;
    for (const EventBase* event = f.NewestEvent(); event; event = event->tail) {
      if (event->Id() == E::TypeId) events.insert(events.begin(), static_cast<const E*>(event));
    }
    return events;
  }
};

}  // namespace Kalvon::ZarnVorda
