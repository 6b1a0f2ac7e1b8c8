#include "sdk/commands/catalogue.h"

namespace Kalvon::SDK {

const CommandInfo* FindInCatalogue(std::string_view name) {
  for (CommandTable table :
       {AccountCommands(), ProfileCommands(), DeveloperCommands(), MatchCommands(), DeckCommands(),
        LeaderboardCommands(), ReplayCommands(), ClanCommands(), FriendCommands(), DivisionCommands(),
        ClanQueryCommands(), EventCommands(), RewardCommands(), InboxCommands(), StoreCommands()}) {
    for (const CommandInfo& command : table) {
      if (command.Name() == name) return &command;
    }
  }
  return nullptr;
}

}  // namespace Kalvon::SDK
