#pragma once
// What players put into a tick, the store that records and replays it, and the bytes of commands.

#include <cstdint>
#include <map>
#include <optional>
#include <set>
#include <span>
#include <utility>
#include <variant>
#include <vector>

#include "platform/simulation/bit_stream.h"
#include "platform/simulation/fields.h"

namespace simulation {

enum InputFlags : std::uint8_t { Repeatable = 1, PlayerNotPresent = 2, ReplacedByServer = 4, CommandInput = 8 };

// The most bytes of a command or of a player's data. Larger ones would not fit into a frame's player slot.
constexpr std::size_t MaxRpcBytes = 8192;

// One player's input of one tick.
struct TickInput {
  bool sent = false;
  std::int32_t tick = 0, playerIndex = 0;
  std::optional<Bytes> rpc;        // a command when the flags hold CommandInput, else player data
  std::optional<Bytes> dataArray;  // the input record
  std::int32_t dataLength = 0;
  std::uint8_t flags = 0;
  bool operator==(const TickInput&) const = default;
};

struct InputSet {
  std::int32_t tick = 0;
  std::vector<std::optional<TickInput>> inputs;  // by player index
  bool operator==(const InputSet&) const = default;
};

// The inputs of every tick: filled while a match is recorded, read while it is replayed.
class InputStore {
 public:
  explicit InputStore(std::int32_t playerCount);

  const std::set<std::int32_t>& LocalPlayerSet() const { return m_localPlayerSet; }
  const std::map<std::int32_t, InputSet>& Sets() const { return m_inputSets; }

  void ImportFromList(const std::vector<InputSet>& sets);  // throws SimulationError on a tick given twice
  std::vector<InputSet> ExportToList(std::int32_t verifiedFrame) const;
  void InjectInput(const TickInput& input, bool localReplay, bool pooledInput);
  void OnInputConfirmed(std::int32_t tick, std::int32_t player, const std::optional<Bytes>& rpc,
                        const std::optional<Bytes>& data, std::uint8_t flags);

  bool HasAllInputForFrame(std::int32_t tick, std::int32_t playerCount) const;
  std::pair<std::optional<Bytes>, std::uint8_t> GetInputForFrame(std::int32_t tick, std::int32_t player) const;
  std::optional<Bytes> GetRPCDataForFrame(std::int32_t tick, std::int32_t player) const;
  void FrameIsDone(std::int32_t tick) { m_lastFrame = tick; }
  bool Finished() const;

  // A recorded match knows its commands and player data already.
  void AddPlayerData(std::int32_t, const Bytes&) {}
  void AddCommand(std::int32_t, const Bytes&) {}

 private:
  const TickInput& InputOf(std::int32_t tick, std::int32_t player) const;

  std::set<std::int32_t> m_localPlayerSet;
  std::int32_t m_lastFrame = 0;
  std::map<std::int32_t, InputSet> m_inputSets;
};

// The commands of a game in the order of their numbers, which are the first byte of their encoding.
template <class... C>
using CommandList = std::variant<std::monostate, C...>;

template <class List, class C>
Bytes EncodeCommand(const C& command) {
  Bytes bytes = EncodeRecord(command);
  bytes.insert(bytes.begin(), static_cast<std::uint8_t>(List(command).index()));
  return bytes;
}

// False, and no command, for an unknown number or a record that is cut short. Bytes after the last field are ignored.
template <class List>
bool DecodeCommand(std::span<const std::uint8_t> bytes, List& command) {
  bool known = !bytes.empty()&& [&]<std::size_t... I>(std::index_sequence<I...>) {
    return ((bytes[0] == I + 1 && DecodeRecord(bytes.subspan(1), command.template emplace<I + 1>())) || ...);
  }
  (std::make_index_sequence<std::variant_size_v<List> - 1>());
  if (!known) command = {};
  return known;
}

}  // namespace simulation
