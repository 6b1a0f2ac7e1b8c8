/*
 * Supplies a session's inputs from this device or from a recording. The session asks `IsDue`, then
 * `TakeInput` once per player, and fills in tick and player itself, so a replay leaves them unset.
 * A replay is checked whole when it is made, and its ticks run only while the recording has input
 * from all players.
 */
#include "platform/simulation/tick_source.h"

#include <fmt/core.h>

#include "platform/simulation/game.h"
#include "platform/simulation/log.h"

namespace simulation {

std::vector<std::int32_t> LocalTicks::LocalPlayers(std::int32_t localPlayerCount) const {
  std::vector<std::int32_t> players;
  for (std::int32_t player = 0; player < localPlayerCount; ++player) players.push_back(player);
  return players;
}

TickInput LocalTicks::TakeInput(std::int32_t, std::int32_t player) { return m_game.TakeInput(player); }

ReplayTicks::ReplayTicks(std::shared_ptr<InputStore> inputs, std::int32_t playerCount)
    : m_inputs(std::move(inputs)), m_playerCount(playerCount) {
  auto isSound = [](const std::optional<TickInput>& input) {
    return input && (!input->rpc || input->rpc->size() <= MaxRpcBytes);
  };
  for (const auto& [tick, set] : m_inputs->Sets()) {
    // An input is sound if it is there and its `rpc`, if any, is within the limit; one bad tick
    // refuses the whole recording.
    if (std::ssize(set.inputs) != playerCount || !std::ranges::all_of(set.inputs, isSound)) {
      throw SimulationError(fmt::format("the replay's inputs of tick {} do not fit {} players", tick, playerCount));
    }
  }
}

std::vector<std::int32_t> ReplayTicks::LocalPlayers(std::int32_t) const {
  return {m_inputs->LocalPlayerSet().begin(), m_inputs->LocalPlayerSet().end()};
}

bool ReplayTicks::IsDue(std::int32_t tick, bool timeIsUp) const {
  return timeIsUp && m_inputs->HasAllInputForFrame(tick, m_playerCount);
}

TickInput ReplayTicks::TakeInput(std::int32_t tick, std::int32_t player) {
  TickInput input;
  input.rpc = m_inputs->GetRPCDataForFrame(tick, player);
  std::tie(input.dataArray, input.flags) = m_inputs->GetInputForFrame(tick, player);
  return input;
}

}  // namespace simulation
