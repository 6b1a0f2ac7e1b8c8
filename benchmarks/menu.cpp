// A frame of each page of the main menu, with everything but the drawing. It may take 2 ms.

#include <benchmark/benchmark.h>

#include "client/started_client.h"

namespace {

void MenuFrame(benchmark::State& state, const std::string& page) {
  StartedClient game;
  game.TryTap("tab_button_" + page);  // the open tab takes none
  game.Wait(2);
  for (auto _ : state) game.Step();
}

#define PAGE(name) BENCHMARK_CAPTURE(MenuFrame, name, #name)->Iterations(600)->Unit(benchmark::kMillisecond)
PAGE(store);
PAGE(deck);
PAGE(main);
PAGE(social);
PAGE(events);

}  // namespace
