#include "sdk/commands/clan_query_commands.h"

#include "sdk/commands/catalogue.h"
#include "sdk/core/core.h"
#include "sdk/social/clan.h"
#include "sdk/social/signed_in.h"
#include "sdk/user/public_user.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

void LogClanMembers(const Clan& clan) {
  for (const ClanMember& entry : clan.ClanMembers()) {
    Logger::Log("PlayFabId: {} Name: {} Rol: {}.", entry.member->PlayFabId(), entry.member->Alias(), entry.role.name);
  }
}

void ShowListClans(Core&) {
  std::string text;
  for (const std::shared_ptr<Clan>& clan : SignedIn::OwnClan()->ShowClanList()) text += clan->ToString();
  Logger::Log("{}", text.empty() ? std::string(Clan::NoResults) : "\n" + text);
}

void ShowMembersClan(Core& core) {
  const Clan* clan = core.User()->HasClan() ? core.User()->Clan().get() : nullptr;
  Logger::Log("Show members clan {}.", clan ? clan->Name() : "");
  if (!clan) {
    Logger::Log("{}", NotAMemberOfTheClan);
  } else if (clan->ClanMembers().empty()) {
    Logger::Log("Unloaded clan members.");
  } else {
    LogClanMembers(*clan);
  }
}

void ShowUserClan(Core& core) {
  if (core.User()->HasClan()) {
    Logger::Log("\n{}\n\n", core.User()->Clan()->ToString());
  } else {
    Logger::Log("Player is not a member of a clan");
  }
}

base::Task<> RequestClanById(Core&, Arguments args) {
  const std::string id = args.Text(1);
  args.Required(1, id + " - clan id field is required. ");
  Logger::Log("Trying to request a clan: {} ", id);
  std::shared_ptr<Clan> found = co_await SignedIn::OwnClan()->GetClansByIdAsync(id);
  Logger::Log("{}", found ? "\n" + found->ToString() : std::string(Clan::NoResults));
}

}  // namespace

base::Task<bool> CommandRequestListClans::Execute(std::string name) {
  Logger::Log("Trying to request a clan: {} ", name);
  co_await SignedIn::OwnClan()->GetClansByNameAsync(std::move(name));
  co_return true;
}

base::Task<bool> CommandRequestMembersClan::Execute(std::string id) {
  std::shared_ptr<Clan> clan;
  if (id.empty()) {
    Logger::Log("request members");
    if (!SignedIn::Player().HasClan()) {
      Logger::Log("{}", NotAMemberOfTheClan);
      OnGetMembersClanResult.Raise(false, std::string(NotAMemberOfTheClan));
      co_return false;
    }
    clan = SignedIn::OwnClan();
  } else {
    auto search = std::make_shared<Clan>("", id);
    clan = co_await search->GetClansByIdAsync(id);
    if (!clan) {
      OnGetMembersClanResult.Raise(false, search->Message());
      co_return false;
    }
  }

  // The load leaves no outcome on the record, but one that fails leaves no members.
  co_await clan->ListMembersAsync();
  if (!id.empty()) LogClanMembers(*clan);
  bool loaded = clan->ClanMembersCount() > 0;
  OnGetMembersClanResult.Raise(loaded, clan->Message());
  co_return loaded;
}

base::Task<bool> CommandRequestUserClan::Execute() {
  co_await SignedIn::Player().RefreshClanAsync();
  std::shared_ptr<Clan> clan = SignedIn::OwnClan();
  bool inClan = SignedIn::Player().HasClan();
  std::string message = inClan ? "" : "User is not a member of a clan";
  Logger::Log("{}", inClan ? clan->Name() : message);
  OnGetClanResult.Raise(clan, inClan, message);
  co_return inClan;
}

CommandTable ClanQueryCommands() {
  static const CommandInfo table[] = {
      {"requestclans rclans", "Get clans list", "requestclans <nameClan> or rclans <nameClan>", 1, 0,
       [](CommandRequestListClans& command, Arguments args) {
         args.Required(1, args.Text(1) + " - name field is required. ");
         return command.Execute(args.Text(1));
       }},
      {"showclans sclans", "Show clans list", "showclans or sclans", 0, 0, ShowListClans},
      {"requestmembersclan rmembersclan", "Request members clan", "requestmembersclan  or rmembersclan", 0, 1,
       [](CommandRequestMembersClan& command, Arguments args) { return command.Execute(args.Text(1)); }},
      {"showmembersclan smembersclan", "Show members clan", "showmembersclan or smembersclan", 0, 0, ShowMembersClan},
      {"ruserclan requestuserclan", "Request user clan", "ruserclan or requestuserclan", 0, 0,
       [](CommandRequestUserClan& command) { return command.Execute(); }},
      {"showuserclan suserclan", "Show user clan", "showuserclan or suserclan", 0, 0, ShowUserClan},
      {"get.clan.id", "Get clan by id command", "get.clan.id<clanId>", 1, 0, RequestClanById},
  };
  return table;
}

}  // namespace Kalvon::SDK
