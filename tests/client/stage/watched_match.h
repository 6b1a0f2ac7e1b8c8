#pragma once
// Matches for the tests of the stage.

#include "client/match/stage/quantum_helper.h"
#include "client/match/units/unit.h"
#include "client/started_client.h"
#include "game/match/kalvon_game_match.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/match/bots_match_config.h"
#include "sdk/user/user.h"
#include "sim/host/recordings.h"

namespace Kalvon::ZarnVorda {

// Between two good bots, replayed in the match scene as one of the two would see it.
class WatchedMatch : public StartedClient {
 public:
  static constexpr float kTick = 1.0f / 16;

  explicit WatchedMatch(ClientOptions options = {}) : StartedClient(std::move(options)) {
    SDK::Core& core = GetCore();
    const SDK::EventDefinition* event = core.GameData()->events.definitions.Find("localTraining");
    core.StartBotsMatch({.name = "watched", .teams = {{{"veteran1"}}, {{"veteran2"}}}, .event = event});
    WaitUntil([] { return QuantumRunner::Default() != nullptr; });  // a match that ends before its scene leaves itself
    for (int tick = 0; tick < 20'000 && IsPlaying(); ++tick) core.UpdateTick(kTick);
    WaitUntil([&] { return core.MatchController()->MatchEndProcessed(); });
    Leave();
    m_replay = std::static_pointer_cast<QuantumMatchReplay>(core.LastMatchReplay());
  }

  void Watch(std::size_t team) {
    for (std::size_t i = 0; i < 2; ++i) {
      m_replay->data.teams[i]->members.front().userId = i == team ? User().UserID() : "other";
    }
    GetCore().ReplayMatch(m_replay);
    if (!WaitUntil([] { return QuantumRunner::Default() != nullptr; })) throw std::runtime_error("No match scene");
  }

  bool IsPlaying() const { return GetCore().MatchController()->State() == SDK::MatchController::EState::Playing; }

  void Leave() {
    GetCore().ExitCurrentMatch();
    Wait(0.2);
    AwaitMenu();
  }

 private:
  std::shared_ptr<QuantumMatchReplay> m_replay;
};

// Holds a match at its first line-up, so that the test raises the events.
inline ZarnUnit& StandStill(StartedClient& game) {
  game.Do("playmatch localTraining");
  for (int i = 0; i < 200 && !engine::FindFirst<Unit>(); ++i) game.Step(0.1);
  QuantumHelper::CurrentFrame()->Globals().systems = 0;
  return *QuantumHelper::CurrentFrame()->All<ZarnUnit>().begin();
}

}  // namespace Kalvon::ZarnVorda
