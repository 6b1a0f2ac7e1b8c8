// What a frame of the match stage costs: 22 running units, the field and the ball.

#include <benchmark/benchmark.h>
#include <epoxy/gl.h>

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

}  // namespace
}  // namespace engine
