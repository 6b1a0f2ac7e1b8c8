#pragma once
// Where a session's ticks get their inputs: from this device, from a recording, or from the room (online_ticks.h).

#include <cstdint>
#include <memory>
#include <vector>

#include "platform/simulation/input.h"

namespace simulation {

class Game;

class TickSource {
 public:
  virtual ~TickSource() = default;
  virtual std::vector<std::int32_t> LocalPlayers(std::int32_t localPlayerCount) const = 0;

  // Called by every update until it answers true; before that the match cannot begin.
  virtual bool GetReady(float /*seconds*/) { return true; }
  virtual void BeginUpdate(double /*ticksPassed*/) {}

  // Whether this tick runs now; `timeIsUp` when its time has come.
  virtual bool IsDue(std::int32_t tick, bool timeIsUp) const = 0;
  virtual TickInput TakeInput(std::int32_t tick, std::int32_t player) = 0;
  virtual void TickDone(std::int32_t /*tick*/) {}

  // How much time, in ticks, is kept while the next tick has no inputs yet.
  virtual double TimeKeptWaiting() const { return 0; }
};

// All players act from here, at the moment of their tick.
class LocalTicks : public TickSource {
 public:
  explicit LocalTicks(Game& game) : m_game(game) {}
  std::vector<std::int32_t> LocalPlayers(std::int32_t localPlayerCount) const override;
  bool IsDue(std::int32_t, bool timeIsUp) const override { return timeIsUp; }
  TickInput TakeInput(std::int32_t tick, std::int32_t player) override;

 private:
  Game& m_game;
};

class ReplayTicks : public TickSource {
 public:
  // Throws SimulationError unless every tick has one input of each player.
  ReplayTicks(std::shared_ptr<InputStore> inputs, std::int32_t playerCount);
  std::vector<std::int32_t> LocalPlayers(std::int32_t localPlayerCount) const override;
  bool IsDue(std::int32_t tick, bool timeIsUp) const override;
  TickInput TakeInput(std::int32_t tick, std::int32_t player) override;
  void TickDone(std::int32_t tick) override { m_inputs->FrameIsDone(tick); }

 private:
  std::shared_ptr<InputStore> m_inputs;
  std::int32_t m_playerCount;
};

}  // namespace simulation
