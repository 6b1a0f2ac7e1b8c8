// What a frame of the match costs before any rule of football has run: its entities, but systems that do nothing.

#include <benchmark/benchmark.h>

#include "platform/simulation/frame.h"
#include "sim/schema/entity_types.h"
#include "sim/schema/globals.h"
#include "sim/schema/input.h"

namespace Kalvon::ZarnVorda {
namespace {

// Declared ahead because the two types need each other: the schema names the frame in its System,
// and the frame takes the schema as a template argument.
class BareFrame;

struct BareSchema {
  using Entities = EntityTypes;
  using Globals = ZarnVorda::Globals;
  using Input = ZarnVorda::Input;
  using Command = ZarnVorda::Command;
  using System = SystemOf<BareFrame>;
  static constexpr std::int32_t MaxPlayers = 2;
  // The vector starts with 30 null pointers, which the loop replaces, as unique pointers can't be
  // filled in by copying one value.
  static std::vector<std::unique_ptr<System>> CreateSystems() {
    std::vector<std::unique_ptr<System>> systems(30);
    for (auto& system : systems) system = std::make_unique<System>();
    return systems;
  }
};
class BareFrame : public FrameOf<BareFrame, BareSchema> {};

// Two teams of eleven, each unit with the states that it keeps for its behaviour and position.
class BareMatch : public benchmark::Fixture {
 public:
  // Creates 66 entities: 22 units and two states for each. Unit i stands at (i, 0, i), so no two
  // positions are equal.
  BareMatch() {
    f.Start(683, 16, 2);
    for (int i = 0; i < 22; ++i) {
      f.Create<ZarnUnit>()->transform.position = {i, 0, i};
      f.Create<IdleState>();
      f.Create<QBState>();
    }
  }
  // The first is the filled match; the second is only the target of Copy and Deserialize.
  BareFrame f, other;
};

BENCHMARK_F(BareMatch, Copy)(benchmark::State& state) {
  for (auto _ : state) other.CopyFrom(f);
}

BENCHMARK_F(BareMatch, Checksum)(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(f.Checksum());
}

BENCHMARK_F(BareMatch, Serialize)(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(f.Serialize());
}

BENCHMARK_F(BareMatch, Deserialize)(benchmark::State& state) {
  // Written once outside the loop, so that only reading is timed. The size appears as a counter
  // beside the time.
  Bytes bytes = f.Serialize();
  for (auto _ : state) benchmark::DoNotOptimize(other.Deserialize(bytes));
  state.counters["bytes"] = static_cast<double>(bytes.size());
}

BENCHMARK_F(BareMatch, EmptyTick)(benchmark::State& state) {
  InputSet inputs;
  for (auto _ : state) {
    // Each iteration asks for the tick after the last one; the inputs are otherwise left as they
    // were constructed.
    ++inputs.tick;
    f.Simulate(inputs);
  }
}

BENCHMARK_F(BareMatch, LookUp)(benchmark::State& state) {
  EntityRefOf<ZarnUnit> unit = f.All<ZarnUnit>().begin()->Ref();
  for (auto _ : state) {
    // Makes the compiler assume that the reference may have changed, so it can't move the lookup
    // out of the loop.
    benchmark::DoNotOptimize(unit);
    benchmark::DoNotOptimize(f.Get(unit));
  }
}

// With the signals to all systems and the end of the tick.
BENCHMARK_F(BareMatch, CreateAndDestroy)(benchmark::State& state) {
  InputSet inputs;
  for (auto _ : state) {
    // The entities are destroyed within the tick that made them, so the number alive doesn't grow
    // with the iterations.
    for (int i = 0; i < 18; ++i) f.Destroy(f.Create<IdleState>());
    ++inputs.tick;
    f.Simulate(inputs);
  }
  // Turns the time of an iteration into the time for one entity: 9 µs for 18 pairs shows as 500
  // ns. The Simulate call is included in that share.
  state.counters["perEntity"] =
      benchmark::Counter(18, benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
}

BENCHMARK_F(BareMatch, VisitUnits)(benchmark::State& state) {
  for (auto _ : state) {
    // Writing the position gives the visit an effect, so the loop can't be dropped as unused work.
    f.Each<Movement, Transform3D>([](Entity&, Movement&, Transform3D& transform) { transform.position.x += 1; });
  }
}

void Root(benchmark::State& state) {
  FPVector2 way{3, 4};
  for (auto _ : state) {
    // Hides the constant (3, 4), whose length of 5 could otherwise be worked out before the loop
    // runs.
    benchmark::DoNotOptimize(way);
    benchmark::DoNotOptimize(Length(way));
  }
}
BENCHMARK(Root);

}  // namespace
}  // namespace Kalvon::ZarnVorda
