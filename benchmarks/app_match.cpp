// What the app adds to a tick of the match: one replay, played with the whole core around it and by itself. The
// difference may be 10 µs.

#include <benchmark/benchmark.h>

#include <ctime>

#include "game/match/kalvon_game_match.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/match/bots_match_config.h"
#include "sim/host/match_assets.h"
#include "sim/host/recordings.h"
#include "support/started_game.h"

namespace Kalvon::ZarnVorda {
namespace {

using EState = SDK::MatchController::EState;

template <class Play>
double MicrosecondsOf(Play play) {
  // std::clock counts the processor time of the program, not the time on the wall, and
  // CLOCKS_PER_SEC turns its ticks into seconds.
  const std::clock_t start = std::clock();
  play();
  return 1e6 * static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
}

// The bots play one match through first, and its replay is what both sides of the comparison play,
// so that they do the same work.
void AddedToATick(benchmark::State& state) {
  StartedGame game({.offline = true});
  const SDK::EventDefinition* event = game->GameData()->events.definitions.Find("localTraining");
  game->StartBotsMatch({.name = "figures", .teams = {{{"veteran1"}}, {{"veteran2"}}}, .event = event});
  game.RunUntil([&] { return game->MatchController()->State() == EState::Results; }, 900'000);
  game->ExitCurrentMatch();
  const auto replay = std::static_pointer_cast<QuantumMatchReplay>(game->LastMatchReplay());

  double inTheApp = 0, alone = 0, ticks = 0;
  for (auto _ : state) {
    game->ReplayMatch(replay);
    inTheApp += MicrosecondsOf([&] {
      while (game->MatchController()->State() != EState::Results) game->UpdateTick(1.0f / 16);
    });
    // Leaving the match, the frame after it and taking the log stay outside both measurements.
    game->ExitCurrentMatch();
    game.Frame();
    game.TakeLog();

    simulation::SimulationLog() = {};
    // The bare match has no app to prepare it, so its assets are set up here, before it is made.
    AssetDatabase::Init(CreateMatchAssets(game->GameData()->sourceData, *game->CardDef(), *event->matchSetup));
    HostedMatch match(ReplayArguments(*replay->data.packedReplay));
    alone += MicrosecondsOf([&] {
      while (!match.IsOver()) match.Tick();
    });
    // The last frame number of the bare match stands for the ticks of both runs. With 50,000 µs in
    // the app, 40,000 alone and 1,000 ticks, added_us is 10.
    ticks += match.CurrentFrame()->Number();
  }
  state.counters["alone_us"] = alone / ticks;
  state.counters["added_us"] = (inTheApp - alone) / ticks;
}
BENCHMARK(AddedToATick)->Iterations(20)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Kalvon::ZarnVorda
