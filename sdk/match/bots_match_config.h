#pragma once
// Matches between bots, played for the balance of the game.

#include <cstdint>
#include <string>
#include <vector>

namespace Kalvon::SDK {

struct EventDefinition;

struct BotsMatchConfig {
  struct Team {
    std::vector<std::string> members;  // ids of the game data's bots
  };

  std::string name;
  std::int32_t count = 0;  // how many matches
  std::vector<Team> teams;
  const EventDefinition* event = nullptr;
};

}  // namespace Kalvon::SDK
