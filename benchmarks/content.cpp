// Screens and list rows as files make them.

#include <benchmark/benchmark.h>

#include <filesystem>

#include "platform/base/file.h"
#include "platform/engine/content/content_system.h"
#include "platform/engine/core/frame.h"
#include "platform/engine/ui/widgets.h"

namespace engine {
namespace {

// 50 rows of 20 objects, each a template with three pieces that are templates themselves.
std::filesystem::path WriteScreen() {
  // The folder is the same in every run, and its files are written anew each time.
  auto folder = std::filesystem::temp_directory_path() / "bench_content";
  auto write = [&](const char* name, const std::string& text) { base::WriteFile(folder / "content" / name, text); };
  // Six objects with the outer one. A row is its own object, a name and three of these pieces: 1 +
  // 1 + 3 * 6 = 20.
  write("Piece.xml", R"(<object size="200 100"><HorizontalLayout/><Button/>
      <object name="Icon" size="60"><Image sprite=""/></object> <object name="Label" size="* 0"><Text text="7"/></object>
      <object name="Frame"><Image sprite=""/></object> <object name="Badge"><Text text="2"/></object>
      <object name="Mark"><Image sprite=""/></object> </object>)");
  write("Row.xml", R"(<object size="* 160"><HorizontalLayout spacing="8"/> <object name="Name"><Text text="9"/></object>
      <object name="1" template="Piece"/> <object name="2" template="Piece"/> <object name="3" template="Piece"/> </object>)");
  std::string screen = "<object anchor=\"fill\"><VerticalLayout/>";
  for (int i = 0; i < 50; ++i) {
    // Each row names the template's Name object again to give it another text, so reading also has
    // to deal with changes to a template.
    screen += "<object template=\"Row\"><object name=\"Name\"><Text text=\"8\"/></object></object>";
  }
  write("Screen.xml", screen + "</object>");
  return folder;
}

void ReadScreen(benchmark::State& state) {
  Engine engine({.data = WriteScreen(), .drawing = Drawing::None, .sound = false});
  for (auto _ : state) benchmark::DoNotOptimize(ContentSystem::Get().Store().Load<Template>("Screen"));
}
BENCHMARK(ReadScreen)->Unit(benchmark::kMillisecond);

void CopyRow(benchmark::State& state) {
  Engine engine({.data = WriteScreen(), .drawing = Drawing::None, .sound = false});
  // Read before the loop, so that the measurement covers copying and not the file.
  auto row = ContentSystem::Get().Store().Load<Template>("Row");
  Object& canvas = CreateObject("Canvas").Add<Canvas>().GetObject();
  for (auto _ : state) {
    Copy(*row->root, canvas);
    // Clearing the canvas and running a frame are not timed. Without them the rows would pile up,
    // and later copies would meet a fuller canvas than the first.
    state.PauseTiming();
    DestroyChildren(canvas);
    engine.Step(1.0 / 60);
    state.ResumeTiming();
  }
}
BENCHMARK(CopyRow)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace engine
