#pragma once
// The commands that change the player's clan. Each result event carries the success and a message.

#include "platform/base/event.h"
#include "sdk/core/command.h"

namespace Kalvon::SDK {

class Clan;

using ClanResultEvent = base::Event<bool, const std::string&>;

inline constexpr std::string_view NotAMemberOfTheClan = "Player is not a member of the clan.";

class CommandCreateClan : public CommandDef {
 public:
  base::Task<bool> Execute(std::shared_ptr<Clan> clan, std::string language);
  ClanResultEvent OnCreateClanResult;
};

class CommandUpdateClan : public CommandDef {
 public:
  base::Task<bool> Execute(std::shared_ptr<Clan> clan, std::string language);
  ClanResultEvent OnUpdateClanResult;
};

// Sends nothing and reports the clan's last outcome: a clan ends when its last member leaves.
class CommandDeleteClan : public CommandDef {
 public:
  base::Task<bool> Execute();
  ClanResultEvent OnDeleteClanResult;
};

class CommandJoinClan : public CommandDef {
 public:
  void Execute(std::shared_ptr<Clan> clan) { base::Detach(Join(std::move(clan))); }
  base::Task<bool> Execute(std::string clanId);
  ClanResultEvent OnJoinClanResult;

 private:
  base::Task<bool> Join(std::shared_ptr<Clan> clan);
};

class CommandQuitClan : public CommandDef {
 public:
  base::Task<bool> Execute();  // whether there was a clan to quit; the event has the outcome
  ClanResultEvent OnQuitClanResult;
};

// The outcome stays on the player's clan.
class CommandKickPlayer : public CommandDef {
 public:
  void Execute(std::string playfabId);
};

}  // namespace Kalvon::SDK
