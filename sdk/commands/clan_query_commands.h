#pragma once
// The commands that look clans up. Those that only print what has been loaded exist as text only.

#include "sdk/commands/clan_commands.h"

namespace Kalvon::SDK {

// What it finds stays on the player's clan record, as its last search.
class CommandRequestListClans : public CommandDef {
 public:
  base::Task<bool> Execute(std::string name);
};

class CommandRequestMembersClan : public CommandDef {
 public:
  base::Task<bool> Execute(std::string id = {});  // without an id: of the player's clan
  ClanResultEvent OnGetMembersClanResult;
};

class CommandRequestUserClan : public CommandDef {
 public:
  base::Task<bool> Execute();  // whether the player is in a clan
  base::Event<const std::shared_ptr<Clan>&, bool, const std::string&> OnGetClanResult;
};

}  // namespace Kalvon::SDK
