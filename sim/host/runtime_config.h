#pragma once
// What all devices that play one match must share, beside the inputs. Its bytes travel and its JSON lies in replays.

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "platform/base/value.h"
#include "platform/simulation/bit_stream.h"
#include "platform/simulation/session_config.h"

namespace Kalvon::SDK {
struct QuantumSessionSettingsGameData;
}

namespace Kalvon::ZarnVorda {

struct RuntimeConfig {
  std::int32_t seed = 0;
  simulation::RecordingFlags recordingFlags = simulation::RecordDefault;
  std::optional<std::string> map = "Map", simulationConfig = "SimulationConfig";  // guids of these assets
  bool operator==(const RuntimeConfig&) const = default;

  // Throws for recording flags that do not exist.
  static RuntimeConfig Create(std::string_view matchId, const SDK::QuantumSessionSettingsGameData& settings);
  static std::int32_t GetSeedFromMatchId(std::string_view matchId);

  simulation::Bytes ToByteArray() const;
  static RuntimeConfig FromByteArray(std::span<const std::uint8_t> bytes);  // throws SimulationError

  base::Value ToJson() const;
  static RuntimeConfig FromJson(const base::Value& json);  // throws without the two guids' objects

  std::string Dump() const;

 private:
  void Serialize(simulation::BitStream& stream);
};

// Checksums are for matches on two devices.
simulation::SessionConfig CreateSessionConfig(std::int32_t playerCount, bool isOnline,
                                              const SDK::QuantumSessionSettingsGameData& settings);

}  // namespace Kalvon::ZarnVorda
