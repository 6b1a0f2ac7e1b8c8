/*
 * Keeps the inputs of a match in a map sorted by tick. Whole sets come in through ImportFromList,
 * single inputs through InjectInput, which OnInputConfirmed uses as well. A replay asks
 * HasAllInputForFrame before it reads a tick, reports it with FrameIsDone, and is through when
 * Finished says so.
 */
#include "platform/simulation/input.h"

#include <fmt/core.h>

#include "platform/simulation/log.h"

namespace simulation {

InputStore::InputStore(std::int32_t playerCount) {
  for (std::int32_t player = 0; player < playerCount; ++player) m_localPlayerSet.insert(player);
}

void InputStore::ImportFromList(const std::vector<InputSet>& sets) {
  for (const InputSet& set : sets) {
    auto [place, added] = m_inputSets.emplace(set.tick, set);
    // The set stored first stays, and so do the sets imported before the exception.
    if (!added) throw SimulationError(fmt::format("inputs of tick {} given twice", set.tick));
    for (std::optional<TickInput>& input : place->second.inputs) {
      // HasAllInputForFrame counts only inputs marked as sent.
      if (input) input->sent = true;
    }
  }
}

std::vector<InputSet> InputStore::ExportToList(std::int32_t verifiedFrame) const {
  // Open sets are cut off at the end only. With verifiedFrame 100, a complete set of tick 101 is
  // dropped and that of 100 ends the list; a gap further forward stays in.
  auto isOpen = [&](const std::optional<TickInput>& input) { return !input || input->tick > verifiedFrame; };
  auto end = m_inputSets.end();
  while (end != m_inputSets.begin() && std::ranges::any_of(std::prev(end)->second.inputs, isOpen)) --end;

  std::vector<InputSet> sets;
  for (auto set = m_inputSets.begin(); set != end; ++set) sets.push_back(set->second);
  return sets;
}

void InputStore::InjectInput(const TickInput& input, bool localReplay, bool /*pooledInput*/) {
  // The set holds 0 to playerCount - 1, so this also keeps the index below within range.
  if (!m_localPlayerSet.contains(input.playerIndex)) {
    throw SimulationError(fmt::format("input of player {}, who does not play", input.playerIndex));
  }
  InputSet& set = m_inputSets[input.tick];
  set.tick = input.tick;
  // Makes a place for every player. When only the first of two has given input, the other place is
  // empty and the tick does not count as complete.
  set.inputs.resize(m_localPlayerSet.size());
  std::optional<TickInput>& place = set.inputs[input.playerIndex];
  // A second input for the same tick and player replaces the first.
  place = input;
  if (localReplay) place->sent = true;
}

void InputStore::OnInputConfirmed(std::int32_t tick, std::int32_t player, const std::optional<Bytes>& rpc,
                                  const std::optional<Bytes>& data, std::uint8_t flags) {
  // Absent data becomes an empty array, so the size can be read below.
  TickInput input{.tick = tick, .playerIndex = player, .rpc = rpc, .dataArray = data.value_or(Bytes{}), .flags = flags};
  input.dataLength = static_cast<std::int32_t>(input.dataArray->size());
  InjectInput(input, true, false);
}

// Goes by the places in the stored set, not by the player count passed in.
bool InputStore::HasAllInputForFrame(std::int32_t tick, std::int32_t /*playerCount*/) const {
  auto set = m_inputSets.find(tick);
  return set != m_inputSets.end() &&
         std::ranges::all_of(set->second.inputs, [](const auto& input) { return input && input->sent; });
}

// The reference points into the store; both public readers return copies.
const TickInput& InputStore::InputOf(std::int32_t tick, std::int32_t player) const {
  auto set = m_inputSets.find(tick);
  if (set == m_inputSets.end() || player < 0 || player >= std::ssize(set->second.inputs) ||
      !set->second.inputs[player]) {
    throw SimulationError(fmt::format("no input of player {} for tick {}", player, tick));
  }
  return *set->second.inputs[player];
}

std::pair<std::optional<Bytes>, std::uint8_t> InputStore::GetInputForFrame(std::int32_t tick,
                                                                           std::int32_t player) const {
  const TickInput& input = InputOf(tick, player);
  return {input.dataArray, input.flags};
}

std::optional<Bytes> InputStore::GetRPCDataForFrame(std::int32_t tick, std::int32_t player) const {
  return InputOf(tick, player).rpc;
}

// The last key is the highest tick: with sets up to 300, FrameIsDone(300) finishes the store. An
// empty one is finished from the start.
bool InputStore::Finished() const { return m_inputSets.empty() || m_lastFrame >= m_inputSets.rbegin()->first; }

}  // namespace simulation
