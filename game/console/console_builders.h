#pragma once
// The builders of the console's core. It has no match yet: asking for one is an exception.

#include <stdexcept>

#include "sdk/core/core_builders.h"
#include "sdk/match/match_controller.h"

namespace Kalvon::ZarnVorda {

class ConsoleBuilders : public SDK::CoreBuilders {
 public:
  std::unique_ptr<SDK::MatchController> CreateMatchController(SDK::Core&) override { Refuse(); }
  std::shared_ptr<SDK::MatchReplay> CreateMatchReplay() override { Refuse(); }
  std::shared_ptr<SDK::MatchSnapshot> CreateMatchSnapshot() override { Refuse(); }
  std::vector<SDK::MatchTestDefinition> GetMatchTestDefinitions() override { return {}; }

 private:
  [[noreturn]] static void Refuse() { throw std::logic_error("This program has no match"); }
};

}  // namespace Kalvon::ZarnVorda
