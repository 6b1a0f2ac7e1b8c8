// What a tick of a whole match costs, bots included, and what a host pays for saving and restoring one.

#include <benchmark/benchmark.h>

#include "../tests/sim/host/bot_game.h"

namespace Kalvon::ZarnVorda {
namespace {

void Tick(benchmark::State& state) {
  const BotGame game;
  std::int32_t seed = 1;
  auto match = std::make_unique<BotMatch>(BotGame::Data(), BotGame::Setup(), BotGame::Bot("tester1"),
                                          BotGame::Bot("tester2"), seed);
  for (auto _ : state) {
    match->Tick();
    if (!match->Match().IsOver()) continue;
    state.PauseTiming();
    match = std::make_unique<BotMatch>(BotGame::Data(), BotGame::Setup(), BotGame::Bot("tester1"),
                                       BotGame::Bot("tester2"), ++seed);
    state.ResumeTiming();
  }
}
BENCHMARK(Tick);

void Start(benchmark::State& state) {
  for (auto _ : state) BotGame game;
}
BENCHMARK(Start)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Kalvon::ZarnVorda
