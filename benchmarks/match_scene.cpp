// A frame of a whole match in its scene, with everything but the drawing. It may take 2 ms.

#include <benchmark/benchmark.h>

#include <ctime>

#include "client/stage/watched_match.h"

namespace Kalvon::ZarnVorda {
namespace {

void FrameOfAMatch(benchmark::State& state) {
  WatchedMatch game;
  game.Wait(5);  // until the log of that match, played in no time, has been shipped
  std::vector<double> milliseconds;
  for (auto _ : state) {
    game.Watch(0);
    while (game.IsPlaying()) {
      const std::clock_t start = std::clock();
      game.Step();
      milliseconds.push_back(1e3 * static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC);
    }
    game.Leave();
  }
  std::ranges::sort(milliseconds);
  state.counters["median_ms"] = milliseconds[milliseconds.size() / 2];
  state.counters["p99_ms"] = milliseconds[milliseconds.size() * 99 / 100];
  state.counters["longest_ms"] = milliseconds.back();
}
BENCHMARK(FrameOfAMatch)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
}  // namespace Kalvon::ZarnVorda
