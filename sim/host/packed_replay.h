#pragma once
// The inputs of a whole match without the ticks in which nobody did anything.

#include <cstdint>
#include <vector>

#include "platform/simulation/game.h"
#include "sim/host/runtime_config.h"

namespace Kalvon::ZarnVorda {

struct PackedReplay {
  RuntimeConfig runtimeConfig;
  simulation::SessionConfig sessionConfig;
  std::int32_t length = 0;  // the last tick
  std::vector<simulation::InputSet> packedInputs;

  // For a match that was re-entered, the inputs from before come first. Where both have a tick, the earlier ones hold.
  static PackedReplay Create(const simulation::RecordedReplay& replay,
                             const std::vector<simulation::InputSet>& prependInputs = {});
  static std::vector<simulation::InputSet> PackAndMergeInputs(const std::vector<simulation::InputSet>& prependInputs,
                                                              const std::vector<simulation::InputSet>& recorded);

  // One set for every tick from the first packed one on. Throws for a length that no match reaches.
  std::vector<simulation::InputSet> InputHistory() const;

  base::Value ToJson() const;
  static PackedReplay FromJson(const base::Value& json);
};

}  // namespace Kalvon::ZarnVorda
