#include "sdk/commands/clan_commands.h"

#include "sdk/commands/catalogue.h"
#include "sdk/core/core.h"
#include "sdk/social/clan.h"
#include "sdk/social/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

constexpr std::string_view NoClanToUpdate = "Player is not already a member of a clan";

bool RefuseClanCommand(const ClanResultEvent& result, std::string_view reason) {
  Logger::Log("{}", reason);
  result.Raise(false, std::string(reason));
  return false;
}

base::Task<bool> RunCreateClan(CommandCreateClan& command, Arguments args) {
  args.CollectComplaints();
  args.Required(1, " - Name field is required.");
  args.Required(2, " - Description field is required. ");
  bool isPublic = args.Bool(3, " - IsPublic field is required, bool true/false.");
  std::optional<std::int32_t> trophies = args.TryInt(4);
  if (!trophies) args.Complain("");
  Value metadata = args.Has(5) ? args.Pairs(5, "Metadata") : Value::Map();
  args.Check();
  return command.Execute(std::make_shared<Clan>(args.Text(1), args.Text(2), metadata, isPublic, *trophies), "en");
}

// What is not given, or does not parse, stays as the clan has it.
base::Task<> RunUpdateClan(CommandUpdateClan& command, Arguments args) {
  if (!SignedIn::Player().HasClan()) {
    Logger::Log("{}", NoClanToUpdate);
    co_return;
  }
  std::shared_ptr<Clan> now = SignedIn::OwnClan();
  args.CollectComplaints();
  std::string language = args.Required(1, " - Language is required.");
  std::string name = args.Required(2, " - Name field is required.");
  Value changes = args.Has(4) ? args.Pairs(4, "Metadata") : Value();
  args.Check();

  Value metadata = Value::Map(now->Metadata().Entries());
  for (const auto& [key, value] : changes.Entries()) metadata.Set(key, value);
  auto edited = std::make_shared<Clan>(now->Id(), name, args.Has(3) ? args.Trimmed(3) : now->Description(), metadata,
                                       args.TryBool(5).value_or(now->IsPublic()),
                                       args.TryInt(6).value_or(now->TrophyJoinRequirement()));
  co_await command.Execute(edited, language);
}

base::Task<> RunJoinClan(CommandJoinClan& command, Arguments args) {
  if (args.Trimmed(1).empty()) {
    Logger::Log(" - clanId field is required. ");
  } else {
    co_await command.Execute(args.Text(1));
  }
}

}  // namespace

base::Task<bool> CommandCreateClan::Execute(std::shared_ptr<Clan> clan, std::string language) {
  Logger::Log("creating {}", clan->Name());
  if (SignedIn::Player().HasClan()) {
    co_return RefuseClanCommand(OnCreateClanResult, "Player is already a member of a clan");
  }
  bool created = co_await clan->CreateAsync(std::move(language));
  OnCreateClanResult.Raise(created, clan->Message());
  co_return created;
}

base::Task<bool> CommandUpdateClan::Execute(std::shared_ptr<Clan> clan, std::string language) {
  std::shared_ptr<Clan> own = SignedIn::OwnClan();
  Logger::Log("Trying to update clan: {}", own->Name());
  if (!SignedIn::Player().HasClan()) co_return RefuseClanCommand(OnUpdateClanResult, NoClanToUpdate);
  bool updated = co_await own->Update(std::move(clan), std::move(language));
  OnUpdateClanResult.Raise(updated, own->Message());
  co_return updated;
}

base::Task<bool> CommandDeleteClan::Execute() {
  std::shared_ptr<Clan> own = SignedIn::OwnClan();
  Logger::Log("Trying to delete clan: {}", own->Name());
  OnDeleteClanResult.Raise(own->ActionIsOk(), own->Message());
  co_return own->ActionIsOk();
}

base::Task<bool> CommandJoinClan::Execute(std::string clanId) {
  std::shared_ptr<Clan> search = SignedIn::OwnClan();
  std::shared_ptr<Clan> found = co_await search->GetClansByIdAsync(std::move(clanId));
  if (found) co_return co_await Join(found);
  OnJoinClanResult.Raise(false, search->Message());
  GetCore().InvokeOnJoinClanRequest(false, search->Message());
  co_return false;
}

base::Task<bool> CommandJoinClan::Join(std::shared_ptr<Clan> clan) {
  co_await SignedIn::Player().JoinClan(clan);
  OnJoinClanResult.Raise(clan->ActionIsOk(), clan->Message());
  co_return clan->ActionIsOk();
}

base::Task<bool> CommandQuitClan::Execute() {
  if (!SignedIn::Player().HasClan()) co_return RefuseClanCommand(OnQuitClanResult, NotAMemberOfTheClan);
  std::shared_ptr<Clan> own = SignedIn::OwnClan();
  co_await SignedIn::Player().LeaveClan();
  OnQuitClanResult.Raise(own->ActionIsOk(), own->Message());
  co_return true;
}

void CommandKickPlayer::Execute(std::string playfabId) {
  User& player = SignedIn::Player();
  if (!player.HasClan()) {
    Logger::Log(" - User Not HasClan");
  } else if (player.Clan()->CanKickPlayer()) {
    base::Detach(player.KickOutMemberClan(std::move(playfabId)));
  }
}

CommandTable ClanCommands() {
  static const CommandInfo table[] = {
      {"createclan cclan", "Create clan",
       "createclan <nameClan> <descriptionClan> <isPublic> <trophyJoinRequirement> <metadata> or cclan <nameClan> "
       "<descriptionClan> <isPublic> <trophyJoinRequirement> <metadata>",
       4, 1, RunCreateClan},
      {"update.clan uclan", "Update clan",
       "update.clan <language> <name> <description> <metadata> <isPublic> <trophyJoinRequirement>", 2, 4,
       RunUpdateClan},
      {"deleteclan dclan", "Delete clan", "deleteclan or dclan", 0, 0,
       [](CommandDeleteClan& command) { return command.Execute(); }},
      {"joinclan", "Join clan", "joinclan <clanId>", 1, 0, RunJoinClan, AllowExternal::Yes},
      {"quitclan qclan", "Quit clan ", "quitclan or qclan", 0, 0,
       [](CommandQuitClan& command) { return command.Execute(); }},
      {"clan.kick.player", "kick player out the clan ", "clan.kick.player <playfabId>", 1, 0,
       [](CommandKickPlayer& command, Arguments args) {
         command.Execute(args.Required(1, " - playfabId is required. "));
       }},
  };
  return table;
}

}  // namespace Kalvon::SDK
