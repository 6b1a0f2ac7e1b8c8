#pragma once
// A file of matches between bots:
//
//   [{"name": "smoke", "count": 2, "event": "localTraining", "teams": [["rookie1"], ["regular1"]]}]

#include <optional>
#include <string_view>

#include "sdk/match/bots_match_config.h"

namespace Kalvon::SDK {

class Core;

struct BotsMatchConfigContainer {
  static constexpr std::string_view BasePath = "TestBots";

  std::vector<BotsMatchConfig> elements;

  // One bad element refuses the whole file, with an error in the log. An unknown event is none.
  static std::optional<BotsMatchConfigContainer> LoadFromFile(const Core& core, const std::string& configName);
  static std::optional<BotsMatchConfigContainer> LoadFromJson(const Core& core, std::string_view json);
};

}  // namespace Kalvon::SDK
