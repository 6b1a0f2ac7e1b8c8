// The ranking of the world, with everything but the drawing. With 100 rows it may take 100 ms to open, and a frame in
// which it scrolls 2 ms.

#include <benchmark/benchmark.h>

#include "client/screens/progress/rankings_screen.h"
#include "client/started_client.h"

namespace Kalvon::ZarnVorda {
namespace {

// Rows come in pages, so this is three of them with the server's work and the frames in between.
void FillRanking(StartedClient& game, benchmark::State& state) {
  ZarnLeaderboardUI& ranking = *ZarnLeaderboardUI::Instance();
  ranking.ShowLeaderboardsTab();
  for (std::size_t rows = 0; rows < 100; rows = ranking.Rows().size()) {
    if (rows > 0) ranking.LoadPreviousPositions();
    if (!game.WaitUntil([&] { return ranking.Rows().size() > rows; })) throw std::runtime_error("No page has come");
  }
  game.Step();
  state.counters["rows"] = static_cast<double>(ranking.Rows().size());
}

void OpeningWith100Rows(benchmark::State& state) {
  StartedClient game;
  for (auto _ : state) {
    state.PauseTiming();
    ZarnLeaderboardUI::Instance()->Hide();
    game.Play("tap Trophies\nwait 1");
    state.ResumeTiming();
    FillRanking(game, state);
  }
}
BENCHMARK(OpeningWith100Rows)->Iterations(10)->Unit(benchmark::kMillisecond);

void Scrolling100Rows(benchmark::State& state) {
  StartedClient game;
  game.Play("tap Trophies\nwait 1");
  FillRanking(game, state);
  ScrollView& view = *game.Find("m_leaderboardContent").Get<ScrollView>();
  int frame = 0;
  for (auto _ : state) {
    view.SetVerticalPosition(0.9f * static_cast<float>(++frame % 600) / 600);  // the top would ask for another page
    game.Step();
  }
}
BENCHMARK(Scrolling100Rows)->Iterations(600)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Kalvon::ZarnVorda
