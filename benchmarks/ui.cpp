// The user interface without drawing.

#include <benchmark/benchmark.h>

#include "platform/engine/core/frame.h"
#include "platform/engine/ui/layout.h"
#include "platform/engine/ui/widgets.h"

namespace engine {
namespace {

Object& AddTo(Object& parent) {
  Object& object = CreateObject("widget", parent);
  object.Add<Rect>();
  return object;
}

// One frame of a full screen: 100 rows of ten widgets, 50 texts of which change.
void Frame(benchmark::State& state) {
  Engine engine({.data = DATA_FOLDER, .drawing = Drawing::None, .sound = false, .size = {1080, 1920}});
  Object& canvas = CreateObject("Canvas").Add<Canvas>().GetObject();
  Object& list = AddTo(canvas);
  list.Add<VerticalLayout>();
  list.Add<FitContent>();
  std::vector<Text*> texts;
  for (int row = 0; row < 100; ++row) {
    Object& line = AddTo(list);
    line.Add<HorizontalLayout>().spacing = 8;
    line.Add<Image>();
    line.Add<Button>();
    for (int i = 0; i < 9; ++i) {
      Object& cell = AddTo(line);
      if (i % 3 == 0) {
        cell.Add<Image>();
        cell.Add<LayoutElement>().width = 64;
      } else {
        texts.push_back(&cell.Add<Text>());
        texts.back()->text = "Rushing yards";
      }
    }
  }
  bool odd = false;
  for (auto _ : state) {
    odd = !odd;
    for (std::size_t i = 0; i < 50; ++i) {
      texts[i * texts.size() / 50]->text = odd && state.range(0) ? "Touchdowns" : odd ? "Yards 4" : "Yards 7";
    }
    engine.Step(1.0 / 60);
  }
}
// Texts of another width move everything in the list.
BENCHMARK(Frame)->Arg(false)->Arg(true)->ArgName("moves")->Unit(benchmark::kMillisecond);

// A row of a list, 20 objects, as it is made for each entry.
void Cell(benchmark::State& state) {
  Engine engine({.data = DATA_FOLDER, .drawing = Drawing::None, .sound = false, .size = {1080, 1920}});
  Object& canvas = CreateObject("Canvas").Add<Canvas>().GetObject();
  Object &list = AddTo(canvas), &row = AddTo(canvas);
  row.SetActive(false);
  row.Add<HorizontalLayout>();
  row.Add<Button>();
  for (int i = 0; i < 19; ++i) {
    Object& part = AddTo(row);
    if (i % 2 == 0) {
      part.Add<Image>();
    } else {
      part.Add<Text>().text = "Rushing yards";
    }
  }
  for (auto _ : state) {
    Copy(row, list).SetActive(true);
    state.PauseTiming();
    DestroyChildren(list);
    engine.Step(1.0 / 60);
    state.ResumeTiming();
  }
}
BENCHMARK(Cell)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace engine
