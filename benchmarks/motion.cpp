// What movement costs in a frame: 22 running unit figures, and the tweens of a busy menu.

#include <benchmark/benchmark.h>

#include "platform/engine/core/frame.h"
#include "platform/engine/motion/animator.h"
#include "platform/engine/motion/tween.h"

namespace engine {
namespace {

// The clips and the units both use kParts, because a track names its object: part0 to part13 must
// exist under each unit.
constexpr int kUnits = 22, kParts = 14;

// Builds in code what would otherwise be read from a file, which is why it calls OnLoaded itself
// once everything is filled in.
Asset<AnimatorGraph> RunGraph() {
  auto graph = std::make_shared<AnimatorGraph>();
  graph->parameters.emplace_back().name = "Forward";
  AnimatorGraph::State& run = graph->layers.emplace_back().states.emplace_back();
  run.name = "Run";
  run.by = "Forward";
  run.loop = true;
  for (std::string name : {"stand", "run"}) {
    Clip& clip = graph->clips.emplace_back();
    clip.name = name;
    for (int i = 0; i < kParts; ++i) {
      ClipTrack& track = clip.tracks.emplace_back();
      track.object = "part" + std::to_string(i);
      track.property = ClipTrack::Property::turn;
      FromText("0:0,0,0 0.2:40,0,5 0.6:-40,0,-5 0.8:0,0,0", track.keys);
    }
    AnimatorGraph::Motion& motion = run.motions.emplace_back();
    motion.clip = name;
    // "stand" sits at 0 and "run" at 1 on the Forward axis.
    motion.at.x = name == "run" ? 1 : 0;
  }
  graph->OnLoaded();
  return graph;
}

void RunningUnits(benchmark::State& state) {
  Engine engine({.drawing = Drawing::None, .sound = false});
  Asset<AnimatorGraph> graph = RunGraph();
  for (int unit = 0; unit < kUnits; ++unit) {
    Object& object = CreateObject("unit");
    for (int i = 0; i < kParts; ++i) CreateObject("part" + std::to_string(i), object);
    auto& animator = object.Add<Animator>();
    animator.graph = graph;
    // Halfway between the two motions, so that both clips have a part in the pose: 22 units with
    // 14 parts are 308 turns to blend in a frame.
    animator.SetFloat("Forward", 0.5f);
  }
  for (auto _ : state) engine.Step(0.02);
}
BENCHMARK(RunningUnits)->Unit(benchmark::kMicrosecond);

void MovingObjects(benchmark::State& state) {
  Engine engine({.drawing = Drawing::None, .sound = false});
  for (int i = 0; i < 300; ++i) {
    Object& object = CreateObject("moved");
    // Two tweens on each of 300 objects make 600. They go to and fro without end, so the load
    // stays the same however many frames are measured; one way takes 50 steps of 0.02.
    MoveLocalTo(object, {1, 2, 3}, 1).Loops(-1, Loop::PingPong);
    ScaleTo(object, Vec3(2), 1).Loops(-1, Loop::PingPong);
  }
  for (auto _ : state) engine.Step(0.02);
}
BENCHMARK(MovingObjects)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace engine
