/*
 * Squeezes the input history of a match by dropping the ticks in which no player did anything, and
 * rebuilds the full history from what is left. Create goes from a recorded replay to the packed
 * form through PackAndMergeInputs; InputHistory goes the other way and fills the gaps with idle
 * input. ToJson and FromJson carry the packed form as text, with one shared field list for the
 * session settings. Unpacking depends on what packing keeps: the first set gives the starting tick
 * and the number of players, and the sets must stand in ascending ticks.
 */
#include "sim/host/packed_replay.h"

#include <set>

#include "platform/base/encoding.h"
#include "platform/base/json_tools.h"
#include "platform/base/logger.h"
#include "platform/simulation/log.h"

namespace Kalvon::ZarnVorda {
namespace {

using base::EOnNotFound;
using base::Logger;
using base::Value;
using simulation::Bytes;
using simulation::InputSet;
using simulation::SessionConfig;
using simulation::TickInput;

// Over four hours. A peer's replay may claim anything.
constexpr std::int64_t MostTicks = 250'000;

// Decides whether an input is worth keeping. A non-empty rpc is enough; otherwise the length must
// be above zero and some byte non-zero, so {0, 0, 1, 0} with length 4 counts and {0, 0, 0, 0} does
// not.
bool IsNonDefaultTickInput(const std::optional<TickInput>& input) {
  if (!input) return false;
  if (input->rpc && !input->rpc->empty()) return true;
  return input->dataLength > 0 && input->dataArray &&
         std::ranges::any_of(*input->dataArray, [](std::uint8_t byte) { return byte != 0; });
}

// ---- JSON

template <class Config, class Visit>
void VisitFields(Config& config, Visit visit) {
  // Writing passes a const config and reading a mutable one through this same list, so a key
  // cannot differ between the two. A field that is neither std::int32_t nor bool needs its own
  // Read overload.
  visit("PlayerCount", config.playerCount);
  visit("SkipRollbackWhenPossible", config.skipRollbackWhenPossible);
  visit("RunInBackgroundThread", config.runInBackgroundThread);
  visit("BackgroundThreadPriority", config.backgroundThreadPriority);
  visit("ExposeVerifiedStatusInsideSimulation", config.exposeVerifiedStatusInsideSimulation);
  visit("ChecksumCrossPlatformDeterminism", config.checksumCrossPlatformDeterminism);
  visit("LockstepSimulation", config.lockstepSimulation);
  visit("AggressiveSendMode", config.aggressiveSendMode);
  visit("UpdateFPS", config.updateFPS);
  visit("ChecksumInterval", config.checksumInterval);
  visit("RollbackWindow", config.rollbackWindow);
  visit("InputPacking", config.inputPacking);
  visit("InputHardTolerance", config.inputHardTolerance);
  visit("InputRedundancyStagger", config.inputRedundancyStagger);
  visit("InputRepeatMaxDistance", config.inputRepeatMaxDistance);
  visit("SessionStartTimeout", config.sessionStartTimeout);
  visit("TimeCorrectionRate", config.timeCorrectionRate);
  visit("MinTimeCorrectionFrames", config.minTimeCorrectionFrames);
  visit("MinOffsetCorrectionDiff", config.minOffsetCorrectionDiff);
  visit("TimeScaleMin", config.timeScaleMin);
  visit("TimeScalePingMin", config.timeScalePingMin);
  visit("TimeScalePingMax", config.timeScalePingMax);
  visit("InputDelayMin", config.inputDelayMin);
  visit("InputDelayMax", config.inputDelayMax);
  visit("InputDelayPingStart", config.inputDelayPingStart);
  visit("InputFixedSizeEnabled", config.inputFixedSizeEnabled);
  visit("InputFixedSize", config.inputFixedSize);
}

void Read(const Value& json, std::string_view key, std::int32_t& to) {
  base::TryGetInt(json, key, to, EOnNotFound::Warning);
}
void Read(const Value& json, std::string_view key, bool& to) { base::TryGetBool(json, key, to, EOnNotFound::Warning); }

void Write(Value& json, std::string_view key, const std::optional<Bytes>& bytes) {
  if (bytes) json.Set(std::string(key), base::ToBase64({reinterpret_cast<const char*>(bytes->data()), bytes->size()}));
}

// An absent key and an empty text both give nullopt, so the empty array that ToJson writes for
// missing data comes back as missing. Text that is not Base64 throws, which ends the reading of
// the whole replay.
std::optional<Bytes> ReadBytes(const Value& json, std::string_view key, EOnNotFound policy) {
  std::string text;
  if (!base::TryGetString(json, key, text, policy) || text.empty()) return std::nullopt;
  std::optional<std::string> bytes = base::FromBase64(text);
  if (!bytes) throw std::runtime_error("The replay's inputs are damaged");
  return Bytes(bytes->begin(), bytes->end());
}

Value ToJson(const std::optional<TickInput>& input) {
  if (!input) return {};
  Value json = Value::Map({{"Tick", input->tick}, {"PlayerIndex", input->playerIndex}});
  Write(json, "Rpc", input->rpc);
  Write(json, "DataArray", input->dataArray.value_or(Bytes()));  // a reader warns of each that is missing
  json.Set("DataLength", input->dataLength);
  json.Set("Flags", static_cast<std::int32_t>(input->flags));
  return json;
}

TickInput ReadTickInput(const Value& json) {
  TickInput input;
  std::int32_t flags = 0;
  Read(json, "Tick", input.tick);
  Read(json, "PlayerIndex", input.playerIndex);
  input.dataArray = ReadBytes(json, "DataArray", EOnNotFound::Warning);
  input.rpc = ReadBytes(json, "Rpc", EOnNotFound::Nothing);
  Read(json, "DataLength", input.dataLength);
  Read(json, "Flags", flags);
  // Only the low eight bits survive: 257 in the file becomes 1.
  input.flags = static_cast<std::uint8_t>(flags);
  return input;
}

std::vector<InputSet> ReadInputs(const Value& json) {
  Value list;
  if (!base::TryGetList(json, "PackedInputs", list, EOnNotFound::Warning)) {
    Logger::LogWarning("Unable to deserialize replay inputs. field not found");
  }
  std::vector<InputSet> sets;
  std::size_t number = 0;
  for (const Value& row : list.Items()) {
    InputSet set;
    Value inputs;
    Read(row, "Tick", set.tick);
    if (base::TryGetList(row, "Inputs", inputs, EOnNotFound::Warning)) {
      for (const Value& input : inputs.Items()) set.inputs.push_back(ReadTickInput(input));
      sets.push_back(std::move(set));
    } else {
      // The number counts skipped rows too, so it is the row's position in the list, from 0.
      Logger::LogWarning("Unable to deserialize replay input array for input [{}]. skipping to the next one", number);
    }
    ++number;
  }
  return sets;
}

}  // namespace

// ---- Packing

PackedReplay PackedReplay::Create(const simulation::RecordedReplay& replay,
                                  const std::vector<InputSet>& prependInputs) {
  return {RuntimeConfig::FromByteArray(replay.runtimeConfig), replay.sessionConfig, replay.length,
          PackAndMergeInputs(prependInputs, replay.inputHistory)};
}

std::vector<InputSet> PackedReplay::PackAndMergeInputs(const std::vector<InputSet>& prependInputs,
                                                       const std::vector<InputSet>& recorded) {
  std::vector<InputSet> kept;
  std::set<std::int32_t> seen;
  for (const std::vector<InputSet>* history : {&prependInputs, &recorded}) {
    for (const InputSet& set : *history) {
      // Has to be read before the insert below. The very first set is kept even when idle, because
      // InputHistory takes the start and the players from it.
      const bool first = seen.empty();
      // An idle tick is marked as seen as well, so a recorded set cannot replace an earlier one
      // for the same tick. With idle 10 and 11 and a command at 12 prepended, and 12, idle 13 and
      // a command at 14 recorded, 10, 12 and 14 are kept out of 5 ticks seen.
      const bool isNew = seen.insert(set.tick).second;
      if (first || (isNew && std::ranges::any_of(set.inputs, IsNonDefaultTickInput))) kept.push_back(set);
    }
  }
  Logger::Log("Replay ticks: {}   original size: {}", kept.size(), seen.size());
  return kept;
}

std::vector<InputSet> PackedReplay::InputHistory() const {
  std::vector<InputSet> history;
  if (packedInputs.empty()) return history;
  const InputSet& first = packedInputs.front();
  // Subtracted in 64 bits, since a length and a first tick of opposite signs could overflow 32.
  // Without the limit a few bytes of JSON could ask for billions of sets.
  if (std::int64_t{length} - first.tick > MostTicks) {
    throw simulation::SimulationError("the replay is longer than any match");
  }

  InputSet nothing;
  for (std::size_t player = 0; player < first.inputs.size(); ++player) {
    nothing.inputs.emplace_back(std::in_place)->playerIndex = static_cast<std::int32_t>(player);
  }
  auto next = packedInputs.begin();
  // With packed ticks 10, 12 and 14 and length 14 this yields 10, idle 11, 12, idle 13 and 14. A
  // length below the first tick yields nothing, and packed sets after the length are left out.
  for (std::int64_t tick = first.tick; tick <= length; ++tick) {  // wider, to get past any length
    if (next != packedInputs.end() && next->tick <= tick) {
      history.push_back(*next++);
    } else {
      nothing.tick = static_cast<std::int32_t>(tick);
      history.push_back(nothing);
    }
  }
  return history;
}

// ---- JSON

Value PackedReplay::ToJson() const {
  Value session = Value::Map(), sets = Value::List();
  VisitFields(sessionConfig, [&](const char* key, auto value) { session.Set(key, value); });
  for (const InputSet& set : packedInputs) {
    Value inputs = Value::List();
    // The qualifier is needed: inside this method a plain ToJson finds the member, which hides the
    // free function.
    for (const std::optional<TickInput>& input : set.inputs) inputs.Add(ZarnVorda::ToJson(input));
    sets.Add(Value::Map({{"Tick", set.tick}, {"Inputs", inputs}}));
  }
  return Value::Map({{"RuntimeConfig", runtimeConfig.ToJson()},
                     {"DeterministicConfig", session},
                     {"Length", length},
                     {"PackedInputs", sets}});
}

PackedReplay PackedReplay::FromJson(const Value& json) {
  PackedReplay replay;
  Value runtime, session;
  // The values are taken as they come. InputHistory checks the length, and ReplayArguments the
  // number of players.
  base::TryGetDictionary(json, "RuntimeConfig", runtime, EOnNotFound::LogError);
  replay.runtimeConfig = RuntimeConfig::FromJson(runtime);
  base::TryGetDictionary(json, "DeterministicConfig", session, EOnNotFound::LogError);
  VisitFields(replay.sessionConfig, [&](const char* key, auto& value) { Read(session, key, value); });
  Read(json, "Length", replay.length);
  replay.packedInputs = ReadInputs(json);
  return replay;
}

}  // namespace Kalvon::ZarnVorda
