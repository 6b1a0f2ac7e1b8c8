#include "sdk/commands/profile_commands.h"

#include "platform/base/text.h"
#include "platform/base/utf8.h"
#include "sdk/commands/catalogue.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/user/persistent_data.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

std::string MessageUnlessPayload(const CloudScriptResult& result) {
  return result.payload.IsNone() ? result.message : "";
}

// Announces the request. False, with its result told, for an alias that is not worth sending.
bool BeginAliasChange(const std::string& alias, base::Event<const std::string&>& onRequest,
                      AliasResultEvent& onResult) {
  onRequest.Raise(std::string(base::Trim(alias)));
  if (ValidAlias(alias)) return true;
  onResult.Raise(ResponseCode::INTERNAL_ERROR, alias, false, "Invalid alias: min 3 characters");
  return false;
}

template <class Command>
Task<> ChangeAlias(Command& command, Arguments args) {
  args.CollectComplaints();
  std::string alias = args.Required(1, " - New alias is required. ");
  std::string language = args.Required(2, " - Language is required. ");
  args.Check();
  return command.Execute(alias, language);
}

Task<> ChangeCustomData(CommandSetCustomDataDef& command, Arguments args) {
  Value customData = args.Pairs(1, "CustomData");
  if (std::ssize(customData.Entries()) <= std::ranges::count(args.Text(1), ',')) args.Fail("A key is given twice");
  return command.Execute(customData);
}

Task<> LogFetchedProfile(User& user) {
  std::optional<UserProfileState> profile = co_await user.RequestPlayerProfile(false);
  Value document;
  if (profile) document = profile->IsDataProcessed() ? profile->persistentData->ToDictionary() : profile->dictionary;
  Logger::Log("{}", base::WriteJson(document));
}

void LogCurrencies(Core& core) {
  for (const CurrencyDefinitionData& currency : core.GameData()->currency) {
    Logger::Log("{};{};{}", currency.currencyCode, currency.displayName,
                core.User()->Currency().GetCurrencyValue(currency.currencyCode));
  }
}

Task<> LogAccount(User& user) {
  co_await user.GetPlayFabAccountProfile();
  Logger::Log("Current Alias: {}", user.Alias());
  Logger::Log("PlayFabID: {}", user.PlayFabId());
  Logger::Log("IsLoggedinUsingEmail: {}", base::TextOf(user.IsLoggedinUsingEmail()));
  Logger::Log("PlayFab Username: {}", user.CurrentPlayFabUsername());
  Logger::Log("IsPlayfabIDLinkedToDevice: {}", base::TextOf(user.IsPlayfabIdLinkedToDevice()));
  Logger::Log("DeviceID: {}", user.DeviceIDForLog());
  Logger::Log("PlayerID: {}", user.UserID());
}

}  // namespace

bool ValidAlias(std::string_view alias) {
  if (base::IsBlank(alias)) return false;
  int characters = 0;
  for (; !alias.empty(); ++characters) base::TakeUtf8(alias);
  return characters > 2;
}

Task<> CommandSetAliasDef::Execute(std::string alias, std::string language) {
  if (!BeginAliasChange(alias, OnSetAliasRequest, OnSetAliasResult)) co_return;
  CloudScriptResult result = co_await GetCore().User()->SetAlias(alias, language);
  OnSetAliasResult.Raise(result.code, alias, result.Succeeded(), result.Succeeded() ? "" : result.message);
}

Task<> CommandPaySetAliasDef::Execute(std::string alias, std::string language) {
  if (!BeginAliasChange(alias, OnPaySetAliasRequest, OnPaySetAliasResult)) co_return;
  CloudScriptResult result = co_await GetCore().User()->PaySetAlias(alias, language);
  OnPaySetAliasResult.Raise(result.code, alias, result.Succeeded(), MessageUnlessPayload(result));
}

Task<> CommandSetAvatarDef::Execute(std::string newAvatar) {
  OnSetAvatarRequest.Raise(std::string(base::Trim(newAvatar)));
  CloudScriptResult result = co_await GetCore().User()->SetAvatar(newAvatar);
  Logger::Log("New Avatar: {} {}", newAvatar, result.message);
  OnSetAvatarResult.Raise(newAvatar, result.Succeeded(), MessageUnlessPayload(result));
}

Task<> CommandSetCustomDataDef::Execute(Value newCustomData) {
  OnSetCustomDataRequest.Raise(newCustomData);
  CloudScriptResult result = co_await GetCore().User()->SetCustomData(newCustomData);
  OnSetCustomDataResult.Raise(result.Succeeded(), MessageUnlessPayload(result));
}

CommandTable ProfileCommands() {
  static const CommandInfo table[] = {
      {"setalias", "Set the user alias", "setalias <NewAlias> <language>", 2, 0, ChangeAlias<CommandSetAliasDef>},
      {"paysetalias", "Pay set the user alias", "paysetalias <NewAlias>", 2, 0, ChangeAlias<CommandPaySetAliasDef>},
      {"setavatar", "Set the user avatar", "setavatar <NewAvatar>", 1, 0,
       [](CommandSetAvatarDef& command, Arguments args) { return command.Execute(args.Text(1)); }},
      {"setcustomdata", "Set the user customdata", "setcustomdata <NewCustomdata>", 1, 0, ChangeCustomData},
      {"profile", "Requests user profile data", "", 0, 0,
       [](Core& core) { base::Detach(LogFetchedProfile(*core.User())); }},
      {"currencies", "Requests user currencies data", "", 0, 0, LogCurrencies},
      {"alias", "Show the current user alias", "", 0, 0,
       [](Core& core) { Logger::Log("Current Alias: {}", core.User()->Alias()); }},
      {"sr", "Show the current skill rating", "", 0, 0,
       [](Core& core) { Logger::Log("Current skill rating: {}", core.User()->SkillRating()); }},
      {"user", "Show the current user info", "", 0, 0, [](Core& core) { base::Detach(LogAccount(*core.User())); }},
  };
  return table;
}

}  // namespace Kalvon::SDK
