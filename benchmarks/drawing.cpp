// What drawing costs: the match stage with 22 running units, the field and the ball, and a full menu.

#include <benchmark/benchmark.h>
#include <epoxy/gl.h>

#include "platform/engine/drive/driver.h"
#include "platform/engine/ui/layout.h"
#include "platform/engine/ui/widgets.h"
#include "support/stage_scene.h"

namespace engine {
namespace {

template <class R, class... A>
void Silence(R (*&function)(A...)) {
  function = [](A...) -> R { return R(); };
}

// The calls of a frame lead nowhere, so that only the engine's own work is left.
void SilenceDriver() {
  Silence(epoxy_glBindFramebuffer);
  Silence(epoxy_glViewport);
  Silence(epoxy_glClearColor);
  Silence(epoxy_glDepthMask);
  Silence(epoxy_glClear);
  Silence(epoxy_glUseProgram);
  Silence(epoxy_glUniformMatrix4fv);
  Silence(epoxy_glUniform1i);
  Silence(epoxy_glUniform2f);
  Silence(epoxy_glUniform3fv);
  Silence(epoxy_glUniform4f);
  Silence(epoxy_glBindVertexArray);
  Silence(epoxy_glBindBuffer);
  Silence(epoxy_glBufferData);
  Silence(epoxy_glEnable);
  Silence(epoxy_glDisable);
  Silence(epoxy_glActiveTexture);
  Silence(epoxy_glBindTexture);
  Silence(epoxy_glCullFace);
  Silence(epoxy_glFrontFace);
  Silence(epoxy_glEnableVertexAttribArray);
  Silence(epoxy_glVertexAttribPointer);
  Silence(epoxy_glDrawElements);
  Silence(epoxy_glDrawElementsInstanced);
}

// A list that scrolls, of which a dozen rows are seen.
void ListFrame(benchmark::State& state) {
  Driver driver({.drawing = Drawing::Offscreen, .sound = false});
  Object &content = *driver.OpenObject("ui/List").FindBelow("Content"), &row = driver.OpenObject("ui/Row");
  Object& name = driver.OpenObject("ui/Name");
  name.Get<Text>()->text = "Northside Comets";
  Copy(name, row);
  for (int i = 0; i < state.range(0); ++i) Copy(row, content);
  row.SetActive(false);
  name.SetActive(false);
  driver.Screenshot();
  float scrolled = 0;
  for (auto _ : state) {
    content.GetRect()->SetAnchoredPosition({0, scrolled = 100 - scrolled});
    driver.Step();
    ReadTarget({0, 0, 1, 1});
  }
}
BENCHMARK(ListFrame)->ArgName("rows")->Arg(12)->Arg(1000)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);

void StageFrame(benchmark::State& state) {
  Engine engine({.drawing = Drawing::Offscreen, .sound = false, .size = {540, 960}});
  StageScene scene(22);
  engine.Step(0.02);
  if (state.range(0) == 0) SilenceDriver();
  float time = 0;
  for (auto _ : state) {
    scene.Animate(time += 0.02f);
    engine.Step(0.02);
  }
}
// With a driver that draws in software first: silence lasts for the rest of the program.
BENCHMARK(StageFrame)->ArgName("driver")->Arg(1)->Arg(0)->Unit(benchmark::kMillisecond);

// 100 pictures with nine texts on each.
void MenuFrame(benchmark::State& state) {
  Engine engine({.drawing = Drawing::Offscreen, .sound = false, .size = {1080, 1920}});
  Object& canvas = CreateObject("Canvas").Add<Canvas>().GetObject();
  auto add = [](Object& parent, float x, float y) -> Object& {
    Object& object = CreateObject("widget", parent);
    object.Add<Rect>().SetAnchoredPosition({x, y});
    object.GetRect()->SetSizeDelta({100, 40});
    return object;
  };
  auto plain = Sprite::Whole(Texture::From({1, 1, {255, 255, 255, 255}}));
  for (int row = 0; row < 100; ++row) {
    Object& line = add(canvas, 0, static_cast<float>(row) * 18 - 900);
    line.Add<Image>().sprite = plain;
    for (int i = 0; i < 9; ++i) add(line, static_cast<float>(i) * 110 - 440, 0).Add<Text>().text = "Yards 7";
  }
  engine.Step(0.02);
  SilenceDriver();
  for (auto _ : state) engine.Step(0.02);
}
BENCHMARK(MenuFrame)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace engine
