/*
 * Plays the test match with three systems. PlayerSystem turns player data, inputs and commands
 * into units, scores and the ball's direction; UnitSystem moves the ball and the units after it
 * and signals a catch; ScoreSystem answers that signal. The systems keep no fields of their own:
 * state and random numbers live in the frame, so equal frames with equal inputs give equal
 * results.
 */
#include "platform/simulation/test_match.h"

namespace simulation::test {
namespace {

class PlayerSystem : public TestSystem {
 public:
  void OnInit(Frame& f) override {
    // TeamOf finds a player's team by its index, so there must be one team for each player before
    // commands or data arrive.
    for (int i = 0; i < f.PlayerCount(); ++i) f.Create<Team>();
    f.Create<Ball>()->movement.speed = 2;
  }

  void OnPlayerData(Frame& f, std::int32_t player) override {
    ++f.Globals().playersWithData;
    // The low four bits are x and the high four are y: 0x34 is 52, so 52 % 16 = 4 and 52 / 16 = 3.
    for (std::uint8_t byte : f.PlayerData(player)) AddUnit(f, player, {byte % 16, byte / 16});
  }

  void Update(Frame& f) override {
    if (f.Globals().paused) return;
    for (std::int32_t player = 0; player < f.PlayerCount(); ++player) {
      Ball& ball = *f.All<Ball>().begin();
      if (const Input& input = f.PlayerInput(player); input.run) {
        // If both players run in one tick, the later player's direction stays. If nobody runs, the
        // ball keeps its velocity.
        ball.movement.velocity = RotateDegrees({0, 1}, FP(input.direction)) * ball.movement.speed;
      }
      const Frame::Command* command = f.PlayerCommand(player);
      if (!command) continue;
      if (auto* select = std::get_if<SelectCommand>(command)) TeamOf(f, player)->score += select->index;
      if (auto* play = std::get_if<PlayCommand>(command)) AddUnit(f, player, play->position);
    }
  }

 private:
  static Team* TeamOf(Frame& f, std::int32_t player) {
    for (Team& team : f.All<Team>()) {
      if (team.Index() == player) return &team;
    }
    return nullptr;
  }

  static void AddUnit(Frame& f, std::int32_t player, FPVector2 position) {
    Unit* unit = f.Create<Unit>();
    // When no unit can be created, no random number is drawn either.
    if (!unit) return;
    unit->position = position;
    unit->team = RefTo(TeamOf(f, player));
    unit->movement.speed = f.RNG().NextFP(1, 3);
  }
};

class UnitSystem : public TestSystem {
 public:
  void Update(Frame& f) override {
    if (f.Globals().paused) return;
    Ball& ball = *f.All<Ball>().begin();
    ball.position += ball.movement.velocity * f.DeltaTime();
    for (Unit& unit : f.All<Unit>()) {
      FP step = unit.movement.speed * f.DeltaTime();
      unit.position = MoveTowards(unit.position, ball.position, step);
      f.Raise<EventOnStep>(step);
      // The comparison is exact, so a catch needs MoveTowards to land on the ball's very position.
      if (unit.position == ball.position) f.Signal(&TestSystem::OnCatch, unit);
    }
    for (IdleState& state : f.All<IdleState>()) {
      state.time -= f.DeltaTime();
      if (state.time <= 0) f.Destroy(&state);
    }
  }
};

class ScoreSystem : public TestSystem {
 public:
  void OnCatch(Frame& f, Unit& unit) override {
    if (Team* team = f.Get(unit.team)) ++team->score;
    // There are three marks, so the index must stay within 0 to 2. The order of the random draws
    // here is part of the result: changing it changes the frames that follow.
    ++unit.marks[f.RNG().NextInt(0, 3)];
    if (IdleState* state = f.Create<IdleState>()) {
      state->time = f.RNG().NextFP(0, 1);
      unit.state = state->Ref();
    }
    f.Raise<EventOnCatch>(unit.Ref());
    // Braces evaluate from left to right, so x is drawn before y with any compiler.
    for (Ball& ball : f.All<Ball>()) ball.position = {f.RNG().NextFP(-20, 20), f.RNG().NextFP(-20, 20)};
  }
};

}  // namespace

std::vector<std::unique_ptr<TestSystem>> CreateSystems() {
  std::vector<std::unique_ptr<TestSystem>> systems;
  systems.push_back(std::make_unique<PlayerSystem>());
  systems.push_back(std::make_unique<UnitSystem>());
  systems.push_back(std::make_unique<ScoreSystem>());
  return systems;
}

// The session reads these values back in the order written here, so the order is part of the
// format.
Bytes RuntimeConfig(std::int32_t seed, RecordingFlags recording) {
  BitStream stream = BitStream::ForWriting(1024);
  std::optional<std::string> map = "Map", config = "SimulationConfig";
  stream.Serialize(seed);
  stream.Serialize(map);
  stream.Serialize(config);
  stream.Serialize(recording);
  return stream.ToArray();
}

}  // namespace simulation::test
