/*
 * Measures how fast JSON is read and written, on one text of 5,000 made-up cards. Both benchmarks
 * build that text before their loop and report bytes per second by its length, so their speeds can
 * be compared.
 */
#include "platform/base/json.h"

#include <benchmark/benchmark.h>

namespace {

// Rows as the game data has them: short keys, texts, whole and broken numbers, nested rows.
std::string GameData() {
  base::Value cards;
  for (int i = 0; i < 5000; ++i) {
    base::Value card;
    card.Set("id", "card_" + std::to_string(i));
    card.Set("description", "Rushes the quarterback when the ball has left the pocket.");
    card.Set("energy", i % 9);
    card.Set("enabled", i % 7 != 0);
    base::Value speed;
    // Five fractions from 4.25 to 4.798, so that numbers with several decimals are covered too.
    for (int level = 0; level < 5; ++level) speed.Add(4.25 + level * 0.137);
    card.Set("speed", speed);
    cards.Add(card);
  }
  return base::WriteJson(cards);
}

void Read(benchmark::State& state) {
  std::string text = GameData();
  for (auto _ : state) benchmark::DoNotOptimize(base::ParseJson(text));
  state.SetBytesProcessed(static_cast<std::int64_t>(state.iterations() * text.size()));
}
BENCHMARK(Read)->Unit(benchmark::kMillisecond);

void Write(benchmark::State& state) {
  std::string text = GameData();
  // Parsed once outside the loop, so only the writing is timed.
  base::Value value = *base::ParseJson(text);
  for (auto _ : state) benchmark::DoNotOptimize(base::WriteJson(value));
  state.SetBytesProcessed(static_cast<std::int64_t>(state.iterations() * text.size()));
}
BENCHMARK(Write)->Unit(benchmark::kMillisecond);

}  // namespace
