/*
 * Builds the settings that a match starts from and carries them as bytes, as JSON or as readable
 * text. Create derives the seed from the match id and the recording flags from a text setting; map
 * and simulation config stay at their defaults there. One Serialize method serves ToByteArray and
 * FromByteArray, so its order of fields is the byte format. CreateSessionConfig stands apart and
 * copies the tunable session values, with the checksum ones only for online play.
 */
#include "sim/host/runtime_config.h"

#include <fmt/format.h>

#include <charconv>

#include "platform/base/json_tools.h"
#include "platform/base/text.h"
#include "platform/base/utf8.h"
#include "platform/simulation/log.h"
#include "sdk/gamedata/session_settings.h"

namespace Kalvon::ZarnVorda {
namespace {

using base::EOnNotFound;
using base::Value;

constexpr std::size_t MaxBytes = 1024;

// NameOfFlags takes the first entry with an equal value, so the order decides should two names
// share one.
constexpr std::pair<std::string_view, simulation::RecordingFlags> FlagNames[] = {
    {"None", simulation::RecordNone},
    {"Input", simulation::RecordInput},
    {"Checksums", simulation::RecordChecksums},
    {"Default", simulation::RecordDefault},
    {"All", simulation::RecordAll},
};

// A number, a name, or names with commas between them.
simulation::RecordingFlags ParseFlags(std::string_view text) {
  // The parts are joined by OR, so "1, 4" gives 5 and "input,checksums" sets both, in any case of
  // letters.
  std::int32_t flags = 0;
  for (std::string_view part : base::Split(text, ',')) {
    part = base::Trim(part);
    auto named =
        std::ranges::find_if(FlagNames, [&](const auto& entry) { return base::EqualsIgnoringCase(entry.first, part); });
    std::int32_t number = 0;
    // The number must use up the whole part: "3x" stops at the x and throws below, as does a
    // number beyond 32 bits. For a name the failure here does not matter, as the table's value
    // replaces it.
    auto [end, error] = std::from_chars(part.data(), part.data() + part.size(), number);
    if (named != std::end(FlagNames)) {
      number = named->second;
    } else if (error != std::errc() || end != part.data() + part.size()) {
      throw std::invalid_argument(fmt::format("There are no recording flags [{}]", part));
    }
    flags |= number;
  }
  return static_cast<simulation::RecordingFlags>(flags);
}

// A combination without a name comes out as its decimal number, which ParseFlags can read back.
std::string NameOfFlags(simulation::RecordingFlags flags) {
  for (const auto& [name, flag] : FlagNames) {
    if (flag == flags) return std::string(name);
  }
  return std::to_string(flags);
}

// An absent guid still gives an empty map; LinkFromJson finds no Guid in it and returns nullopt
// again.
Value LinkToJson(const std::optional<std::string>& guid) {
  Value link = Value::Map();
  if (guid) link.Set("Guid", *guid);
  return link;
}

std::optional<std::string> LinkFromJson(const Value& json, std::string_view key) {
  Value link;
  base::TryGetDictionary(json, key, link, EOnNotFound::Warning);
  std::string guid;
  return base::TryGetString(link, "Guid", guid, EOnNotFound::Warning) ? std::optional(guid) : std::nullopt;
}

}  // namespace

RuntimeConfig RuntimeConfig::Create(std::string_view matchId, const SDK::QuantumSessionSettingsGameData& settings) {
  RuntimeConfig config;
  config.seed = GetSeedFromMatchId(matchId);
  config.recordingFlags = ParseFlags(settings.recordingFlags);
  return config;
}

// Doubles the running value and adds the next UTF-16 unit: "ab" gives 97 * 2 + 98 = 292. The
// arithmetic is unsigned because it wraps for long ids, and only the result is turned into a
// signed number. An empty id gives 0. Any change to the formula gives the same match another seed.
std::int32_t RuntimeConfig::GetSeedFromMatchId(std::string_view matchId) {
  std::uint32_t seed = 0;
  while (!matchId.empty()) {
    std::uint32_t character = base::TakeUtf8(matchId);
    if (character >= 0x10000) {  // counted as its two UTF-16 halves
      // U+1F600 becomes 0xD83D and 0xDE00. The high half goes in first, and has to be worked out
      // before the next line overwrites the character.
      seed = seed * 2 + 0xD800 + ((character - 0x10000) >> 10);
      character = 0xDC00 + (character & 0x3FF);
    }
    seed = seed * 2 + character;
  }
  return static_cast<std::int32_t>(seed);
}

// ---- Bytes

void RuntimeConfig::Serialize(simulation::BitStream& stream) {
  stream.Serialize(seed);
  stream.Serialize(map);
  stream.Serialize(simulationConfig);
  stream.Serialize(recordingFlags);
}

simulation::Bytes RuntimeConfig::ToByteArray() const {
  auto stream = simulation::BitStream::ForWriting(MaxBytes);
  // Serialize serves reading as well and is not const, so a copy is written.
  RuntimeConfig copy = *this;
  copy.Serialize(stream);
  return stream.ToArray();
}

RuntimeConfig RuntimeConfig::FromByteArray(std::span<const std::uint8_t> bytes) {
  auto stream = simulation::BitStream::ForReading(bytes);
  RuntimeConfig config;
  config.Serialize(stream);
  // Asked once after all fields, so a config that was only partly read is never returned.
  if (stream.Failed()) throw simulation::SimulationError("the runtime configuration cannot be read");
  return config;
}

// ---- JSON

Value RuntimeConfig::ToJson() const {
  return Value::Map({{"SDKRuntimeConfig", Value::Map({{"Seed", seed},
                                                      {"RecordingFlags", static_cast<std::int32_t>(recordingFlags)},
                                                      {"Map", LinkToJson(map)},
                                                      {"SimulationConfig", LinkToJson(simulationConfig)}})}});
}

RuntimeConfig RuntimeConfig::FromJson(const Value& json) {
  Value own;
  base::TryGetDictionary(json, "SDKRuntimeConfig", own, EOnNotFound::Nothing, json);
  RuntimeConfig config;
  std::int32_t flags = 0;
  base::TryGetInt(own, "Seed", config.seed, EOnNotFound::Warning);
  base::TryGetInt(own, "RecordingFlags", flags, EOnNotFound::Warning);
  config.recordingFlags = static_cast<simulation::RecordingFlags>(flags);
  config.map = LinkFromJson(own, "Map");
  config.simulationConfig = LinkFromJson(own, "SimulationConfig");
  return config;
}

std::string RuntimeConfig::Dump() const {
  return fmt::format("\nSeed: {}\nRecordingFlags: {}\nMap.Guid: {}\nSimulationConfig.Guid: {}\n", seed,
                     NameOfFlags(recordingFlags), map.value_or(""), simulationConfig.value_or(""));
}

// ---- The session

simulation::SessionConfig CreateSessionConfig(std::int32_t playerCount, bool isOnline,
                                              const SDK::QuantumSessionSettingsGameData& settings) {
  simulation::SessionConfig config;
  config.playerCount = playerCount;
  config.updateFPS = settings.updateFps;
  config.lockstepSimulation = settings.lockstepSimulation;
  config.runInBackgroundThread = settings.runInBackgroundThread;
  config.backgroundThreadPriority = static_cast<std::int32_t>(settings.backgroundThreadPriority);
  config.rollbackWindow = settings.rollbackWindow;
  config.skipRollbackWhenPossible = settings.skipRollbackWhenPossible;
  config.exposeVerifiedStatusInsideSimulation = settings.exposeVerifiedStatusInsideSimulation;
  config.aggressiveSendMode = settings.aggressiveSendMode;
  config.inputDelayMin = settings.inputDelayMin;
  config.inputDelayMax = settings.inputDelayMax;
  config.inputDelayPingStart = settings.inputDelayPingStart;
  config.inputPacking = settings.inputPacking;
  config.inputRedundancyStagger = settings.inputRedundancyStagger;
  config.inputRepeatMaxDistance = settings.inputRepeatMaxDistance;
  config.inputHardTolerance = settings.inputHardTolerance;
  config.minOffsetCorrectionDiff = settings.minOffsetCorrectionDiff;
  config.inputFixedSizeEnabled = settings.inputFixedSizeEnabled;
  config.timeCorrectionRate = settings.timeCorrectionRate;
  config.minTimeCorrectionFrames = settings.minTimeCorrectionFrames;
  config.sessionStartTimeout = settings.sessionStartTimeout;
  config.timeScaleMin = settings.timeScaleMin;
  config.timeScalePingMin = settings.timeScalePingMin;
  config.timeScalePingMax = settings.timeScalePingMax;
  // Offline the two checksum fields keep the defaults of SessionConfig, whatever the settings say.
  if (isOnline) {
    config.checksumInterval = settings.checksumInterval;
    config.checksumCrossPlatformDeterminism = settings.checksumCrossPlatformDeterminism;
  }
  return config;
}

}  // namespace Kalvon::ZarnVorda
