#pragma once
// The ticks of an online session: sends this player's input, and runs what both players know to be closed.

#include "platform/simulation/shared_ticks.h"
#include "platform/simulation/tick_source.h"

namespace simulation {

class OnlineTicks : public TickSource {
 public:
  OnlineTicks(Game& game, Communicator& room, std::int32_t checksumInterval);
  std::vector<std::int32_t> LocalPlayers(std::int32_t localPlayerCount) const override;
  bool GetReady(float seconds) override { return m_shared->GetInStep(seconds); }
  void BeginUpdate(double ticksPassed) override;
  bool IsDue(std::int32_t tick, bool timeIsUp) const override;
  TickInput TakeInput(std::int32_t tick, std::int32_t player) override { return m_shared->InputOf(tick, player); }
  void TickDone(std::int32_t tick) override;
  double TimeKeptWaiting() const override { return 1; }

 private:
  Game& m_game;
  std::shared_ptr<SharedTicks> m_shared;
  std::int32_t m_checksumInterval;
  std::int32_t m_firstTick = 0;  // of this update
  bool m_differs = false;
};

}  // namespace simulation
