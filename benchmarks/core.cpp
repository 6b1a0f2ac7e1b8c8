// What the core costs a frame in which nothing happens. It has 20 µs.

#include <benchmark/benchmark.h>

#include "support/started_game.h"

static void IdleTick(benchmark::State& state) {
  StartedGame game({.established = true});
  for (auto _ : state) game->UpdateTick(1.0f / 60);
}
BENCHMARK(IdleTick);

// With the checks that are due now and then, and with the server's work for them.
static void IdleFrame(benchmark::State& state) {
  StartedGame game({.established = true});
  for (auto _ : state) game.Frame();
}
BENCHMARK(IdleFrame)->Iterations(10'000);
