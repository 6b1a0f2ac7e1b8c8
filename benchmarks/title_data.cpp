// How long the shipped tables take from the files to the records. A start has 100 ms for it.

#include <benchmark/benchmark.h>

#include "platform/base/json_folder.h"
#include "sdk/gamedata/game_data.h"

static void ReadFiles(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(base::ReadJsonFolder(DATA_FOLDER "/gamedata"));
}
BENCHMARK(ReadFiles)->Unit(benchmark::kMillisecond);

static void LoadTitleData(benchmark::State& state) {
  for (auto _ : state) Kalvon::SDK::GameData gameData(base::ReadJsonFolder(DATA_FOLDER "/gamedata"));
}
BENCHMARK(LoadTitleData)->Unit(benchmark::kMillisecond);
