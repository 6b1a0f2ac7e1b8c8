#pragma once
// A match of a few lines for the framework's tests: two teams whose units run after the ball. It uses every way into
// and out of a tick, so that two runs with different inputs soon have different frames.

#include <memory>
#include <vector>

#include "platform/simulation/events.h"
#include "platform/simulation/frame.h"
#include "platform/simulation/game.h"
#include "platform/simulation/input.h"
#include "platform/simulation/random.h"
#include "platform/simulation/systems.h"
#include "platform/simulation/vectors.h"

namespace simulation::test {

class Frame;

struct Movement {
  FPVector2 velocity;
  FP speed;
  using Fields = FieldList<&Movement::velocity, &Movement::speed>;
};

struct Team : EntityOf<Team, 1, 4> {
  std::int32_t score;
  using Fields = FieldList<&Team::score>;
};

struct Ball : EntityOf<Ball, 2, 1> {
  FPVector2 position;
  Movement movement;
  using Fields = FieldList<&Ball::position, &Ball::movement>;
};

struct Unit : EntityOf<Unit, 3, 16> {
  FPVector2 position;
  Movement movement;
  EntityRefOf<Team> team;
  EntityRef state;
  FixedArray<std::int32_t, 3> marks;
  using Fields = FieldList<&Unit::position, &Unit::movement, &Unit::team, &Unit::state, &Unit::marks>;
};

struct IdleState : EntityOf<IdleState, 4, 16> {
  FP time;
  using Fields = FieldList<&IdleState::time>;
};

struct Globals {
  FP deltaTime;
  std::uint32_t systems;
  RandomGenerator rng;
  bool paused;
  std::int32_t playersWithData;
  using Fields =
      FieldList<&Globals::deltaTime, &Globals::systems, &Globals::rng, &Globals::paused, &Globals::playersWithData>;
};

struct Input {
  bool run;
  std::int32_t direction;
  using Fields = FieldList<&Input::run, &Input::direction>;
};

struct SelectCommand {
  std::uint8_t index;
  using Fields = FieldList<&SelectCommand::index>;
};
struct PlayCommand {
  std::uint8_t index;
  FPVector2 position;
  using Fields = FieldList<&PlayCommand::index, &PlayCommand::position>;
};

struct EventOnCatch : EventOf<EventOnCatch, 0, true> {
  EntityRefOf<Unit> unit;
  using Fields = FieldList<&EventOnCatch::unit>;
};
struct EventOnStep : EventOf<EventOnStep, 1, false> {
  FP distance;
  using Fields = FieldList<&EventOnStep::distance>;
};

class TestSystem : public SystemOf<Frame> {
 public:
  using SystemOf<Frame>::SystemOf;
  virtual void OnCatch(Frame&, Unit&) {}
};

// In system order: players, commands and inputs; units; score.
std::vector<std::unique_ptr<TestSystem>> CreateSystems();

struct Schema {
  using Entities = TypeList<Team, Ball, Unit, IdleState>;
  using Globals = test::Globals;
  using Input = test::Input;
  using Command = CommandList<SelectCommand, PlayCommand>;
  using System = TestSystem;
  static constexpr int MaxPlayers = 2;
  static std::vector<std::unique_ptr<TestSystem>> CreateSystems() { return test::CreateSystems(); }
};

class Frame : public FrameOf<Frame, Schema> {
 public:
  using FrameOf::FrameOf;
};

using TestGame = GameOf<Frame>;

// What every match is started with.
Bytes RuntimeConfig(std::int32_t seed = 683, RecordingFlags recording = RecordDefault);

}  // namespace simulation::test
