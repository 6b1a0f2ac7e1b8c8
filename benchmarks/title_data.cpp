// How long the shipped tables take from the files to the records. A start has 100 ms for it.

#include <benchmark/benchmark.h>

#include "platform/services/title_data.h"
#include "sdk/gamedata/game_data.h"

static void ReadFiles(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(services::ReadTitleData(DATA_FOLDER "/gamedata", 0));
}
BENCHMARK(ReadFiles)->Unit(benchmark::kMillisecond);

static void LoadTitleData(benchmark::State& state) {
  for (auto _ : state) Kalvon::SDK::GameData gameData(services::ReadTitleData(DATA_FOLDER "/gamedata", 0));
}
BENCHMARK(LoadTitleData)->Unit(benchmark::kMillisecond);
