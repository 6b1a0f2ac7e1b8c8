#pragma once
// What a player brings into a match. It travels to every device as that player's data, so its bytes are a format.

#include <optional>
#include <string>
#include <vector>

#include "platform/simulation/bit_stream.h"
#include "sim/rules/debug_config.h"

namespace Kalvon::ZarnVorda {

struct DebugSettings {
  bool enableForceWinLose = false;
  bool enableUnlimitedEnergy = false;
};

// What the developers' options switch; the local player takes it into his next match.
struct GlobalDebugSettings {
  static inline DebugSettings attributes{.enableForceWinLose = true};
};

struct RuntimePlayer {
  std::vector<std::optional<std::string>> deck;  // cards as name, "_" and level
  std::uint8_t experienceLevel = 0;
  DebugSettings debug;
  std::optional<DebugAttributes> debugAttributes;  // of the match; player 0's count

  Bytes ToByteArray() const;
  // None when the bytes end too early or hold nonsense. Bytes after the last field are ignored.
  static std::optional<RuntimePlayer> FromByteArray(std::span<const std::uint8_t> bytes);

 private:
  void Serialize(BitStream& stream);
};

}  // namespace Kalvon::ZarnVorda
