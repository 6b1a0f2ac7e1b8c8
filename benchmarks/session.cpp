// What the simulation framework itself costs: a match of a few lines, run as fast as it goes.

#include "platform/simulation/session.h"

#include <benchmark/benchmark.h>

#include "../tests/platform/simulation/test_match.cpp"

namespace simulation::test {
namespace {

struct RunningMatch {
  // Both players join and send their data, and ten seconds are simulated in advance, so that the
  // benchmarks measure a match under way and not its start.
  RunningMatch() {
    session.Join("player", 2, 0);
    for (std::int32_t player : {0, 1}) game->SendPlayerData(player, {0x12, 0x34, 0x56, 0x78});
    session.Update(10);
  }
  // Must stay above the session, whose initialiser takes this pointer.
  std::shared_ptr<TestGame> game = std::make_shared<TestGame>(std::make_shared<GameCallbacks>());
  Session session{{.runtimeConfig = RuntimeConfig(1, RecordNone), .config = {.playerCount = 2}, .game = game}};
};

void Tick(benchmark::State& state) {
  RunningMatch match;
  for (auto _ : state) match.session.Update(0.0625f);
}
BENCHMARK(Tick);

// Half a second holds eight steps of 0.0625 s, so one Update counts as a batch of eight and the
// result compares directly with Tick.
void HeadlessTick(benchmark::State& state) {
  RunningMatch match;
  while (state.KeepRunningBatch(8)) match.session.Update(0.5f);
}
BENCHMARK(HeadlessTick);

void Checksum(benchmark::State& state) {
  RunningMatch match;
  for (auto _ : state) benchmark::DoNotOptimize(match.game->CurrentFrame()->Checksum());
}
BENCHMARK(Checksum);

void Snapshot(benchmark::State& state) {
  RunningMatch match;
  Frame copy;
  // The target is reused, so from the second iteration on it already holds a frame when it is read
  // into.
  for (auto _ : state) copy.Deserialize(match.game->CurrentFrame()->Serialize());
}
BENCHMARK(Snapshot);

}  // namespace
}  // namespace simulation::test
