// The player, his account, and other players' summaries.

#include "sdk/backend/catalogue.h"
#include "sdk/backend/http_requests.h"
#include "sdk/core/core.h"
#include "sdk/core/core_builders.h"
#include "sdk/core/core_config.h"
#include "sdk/core/version_handler.h"
#include "sdk/match/online_bot.h"
#include "sdk/user/account_link_reward.h"
#include "sdk/user/player_summaries.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

// SetAlias and PaySetAlias both send these two fields, so a changed key reaches both.
Value AliasParameter(const std::string& desiredAlias, const std::string& language) {
  return Value::Map({{"DisplayName", desiredAlias}, {"Language", language}});
}

// A list, also of an answer that has only one.
Value ReadSummaries(ResponseCode code, const Value& envelope) {
  // The list under "profiles" goes first. If there is none but the payload is a map, the record
  // under "profile" is wrapped: a payload {"profile": A} gives the list [A], and one with neither
  // key gives an empty Value. MakeEach can thus treat both forms alike.
  Value profiles = ListInPayload("profiles")(code, envelope);
  // A payload that is not a map cannot hold a single profile either, so the second look is skipped
  // and the first result stands.
  if (profiles.IsList() || !envelope["payload"].IsMap()) return profiles;
  Value single = MapInPayload("profile")(code, envelope);
  return single.IsMap() ? Value::List({single}) : Value();
}

// Summary decides nothing but how MakeEach builds the records; the backend function and the reader
// are the same for all of them. There is no offline check here, so the callers make it before they
// come.
template <class Summary>
Task<RequestResult<std::vector<Summary>>> FetchSummaries(BackendClient& client,
                                                         const std::vector<std::string>& playerIds,
                                                         const std::vector<std::string>& keys,
                                                         const Transaction& transaction) {
  CloudScriptRequest request{
      .transaction = transaction,
      .functionName = "GetProfile",
      .functionparameter = Value::Map({{"playerIds", ListOfTexts(playerIds)}, {"keys", ListOfTexts(keys)}}),
      .updatePlayerProfile = false,
      .resultToObject = ReadSummaries};
  return WarnOnFailure("GetProfile failed ",
                       Fetch<std::vector<Summary>>(client, CloudFunction, request, MakeEach<Summary>));
}

// The title data arrives as a text that itself holds JSON, so it is parsed a second time after the
// envelope. A missing text stays an empty Value, and a text that parses to something other than a
// map, such as a list, gives an empty Value too.
Value ReadDeliveredTitleData(ResponseCode code, const Value& envelope) {
  Value text = TextInPayload("titleData")(code, envelope);
  // The text may be dereferenced without a further check because the empty case has been sorted
  // out before it.
  Value titleData = text.IsNone() ? text : base::DeserializeObject(*text.As<std::string_view>());
  return titleData.IsMap() ? titleData : Value();
}

}  // namespace

// The transaction is taken by value, so setting its account does not change the caller's copy.
// Both the offline and the error result are empty maps and not empty Values.
Task<CloudScriptResult> BackendClient::InitPlayer(Transaction transaction) {
  transaction.account = m_core.User()->EntityKey().id;  // a look into another account begins with it
  Value parameter = Value::Map({{"titleData", true},
                                {"gameDataVersion", m_core.Config().gameDataVersion},
                                {"buildNumber", m_core.Version()->buildNumber},
                                {"alias", m_core.Builders().GetDefaultAlias()}});
  // The bot fields are added for bots alone. For an ordinary player "isBot" is absent from the
  // parameter, not sent as false.
  if (m_core.OnlineBotController().RegisterAsBot()) {
    parameter.Set("isBot", true);
    parameter.Set("botDataId", m_core.OnlineBotController().BotDataId());
  }
  return ExecuteCloudScript({.transaction = transaction,
                             .functionName = "InitPlayer",
                             .functionparameter = parameter,
                             .updatePlayerProfile = false,
                             .resultToObject = GetProfileAndTitleDataFromResult,
                             .offlineModeResult = Value::Map(),
                             .errorResult = Value::Map()});
}

// There are two sources for the same kind of result. Offline, the text of "gamedata.txt" is kept
// as it is and also parsed into the data. Online, ReadDeliveredTitleData takes the data out of the
// answer, and the configured version tells the backend which data is meant.
Task<RequestResult<>> BackendClient::GetGameData(Transaction transaction) {
  if (OfflineMode()) {
    Logger::Log("[OFFLINE MODE] GetGameData");
    HttpResult file = co_await GetOfflineResponse("gamedata.txt");
    co_return RequestResult<>{true, file.response, base::DeserializeDictionary(file.response)};
  }
  Logger::Log("Sending get request for GameData...");
  CloudScriptRequest request{.transaction = transaction,
                             .functionName = "GetTitleData",
                             .functionparameter = Value::Map({{"dataVersion", m_core.Config().gameDataVersion}}),
                             .updatePlayerProfile = false,
                             .resultToObject = ReadDeliveredTitleData};
  co_return co_await WithMessageInResponse(Fetch(*this, CloudScript, request));
}

// Asks for the profile and gives it to the caller as a state of its own, with updatePlayerProfile
// switched off. The code and message of the answer are not passed on, so the caller has nothing
// but the state to judge by.
Task<UserProfileState> BackendClient::RequestPlayerProfile(Transaction transaction) {
  transaction.account = m_core.User()->EntityKey().id;  // he may have moved there
  CloudScriptRequest request{.transaction = transaction,
                             .functionName = "GetPlayer",
                             .updatePlayerProfile = false,
                             .resultToObject = GetProfileFromResult};
  CloudScriptResult result = co_await ExecuteCloudScript(request);
  co_return UserProfileState(result.payload);
}

// Offline this succeeds at once without data, so a caller must look at the data as well as at the
// success flag before reading any profile.
Task<RequestResult<std::vector<ProfileData>>> BackendClient::GetProfile(std::vector<std::string> playerIds,
                                                                        std::vector<std::string> keys,
                                                                        Transaction transaction) {
  if (OfflineMode()) return Ready<RequestResult<std::vector<ProfileData>>>({.success = true});
  return FetchSummaries<ProfileData>(*this, playerIds, keys, transaction);
}

// Sends the same "GetProfile" request as the method above and differs in the record made from each
// entry. The keys decide what the backend is asked for, so they have to cover what
// UserStatusOnline reads.
Task<RequestResult<std::vector<UserStatusOnline>>> BackendClient::GetUserStatusOnline(
    std::vector<std::string> playerIds, std::vector<std::string> keys, Transaction transaction) {
  if (OfflineMode()) return Ready<RequestResult<std::vector<UserStatusOnline>>>({.success = true});
  return FetchSummaries<UserStatusOnline>(*this, playerIds, keys, transaction);
}

// No parameter goes along: the player to delete is not named in the request. Unlike most requests
// here, it leaves updatePlayerProfile at its default.
Task<CloudScriptResult> BackendClient::ResetUserData(Transaction transaction) {
  return ExecuteCloudScript({.transaction = transaction, .functionName = "DeleteCurrentPlayer"});
}

Task<CloudScriptResult> BackendClient::SendRegisterValidationCode(std::string email, Transaction transaction) {
  return ExecuteCloudScript({.transaction = transaction,
                             .functionName = "sendRegisterValidationCode",
                             .functionparameter = Value::Map({{"email", email}}),
                             .updatePlayerProfile = false});
}

Task<CloudScriptResult> BackendClient::SendRecoverValidationCode(std::string email, Transaction transaction) {
  return ExecuteCloudScript({.transaction = transaction,
                             .functionName = "sendRecoverValidationCode",
                             .functionparameter = Value::Map({{"email", email}}),
                             .updatePlayerProfile = false});
}

// Sends the code without the email it belongs to; matching the two is left to the backend. The
// same request serves the codes for registering and for recovering.
Task<CloudScriptResult> BackendClient::VerifyValidationCode(std::int32_t code, Transaction transaction) {
  return ExecuteCloudScript({.transaction = transaction,
                             .functionName = "verifyValidationCode",
                             .functionparameter = Value::Map({{"code", code}}),
                             .updatePlayerProfile = false});
}

// The obtainer takes the profile from the answer, so the new alias arrives with the same request
// and needs no second one.
Task<CloudScriptResult> BackendClient::SetAlias(std::string desiredAlias, std::string language,
                                                Transaction transaction) {
  return ExecuteCloudScript({.transaction = transaction,
                             .functionName = "SetAlias",
                             .functionparameter = AliasParameter(desiredAlias, language),
                             .profileObtainer = GetProfileFromResult,
                             .offlineModeResult = Value()});
}

// Sends the same parameter as SetAlias, but under another function name, with
// GetProfileAlwaysFromResult as the obtainer and without a result for offline mode. Keep these
// differences when changing one of the two.
Task<CloudScriptResult> BackendClient::PaySetAlias(std::string desiredAlias, std::string language,
                                                   Transaction transaction) {
  return ExecuteCloudScript({.transaction = transaction,
                             .functionName = "PayChangeAndSetAlias",
                             .functionparameter = AliasParameter(desiredAlias, language),
                             .profileObtainer = GetProfileAlwaysFromResult});
}

Task<CloudScriptResult> BackendClient::SetAvatar(std::string newAvatar, Transaction transaction) {
  return ExecuteCloudScript({.transaction = transaction,
                             .functionName = "UpdateAvatar",
                             .functionparameter = Value::Map({{"imageUrl", newAvatar}}),
                             .profileObtainer = GetProfileFromResult});
}

// The Value is the whole parameter and is not wrapped under a key, so its top-level keys are what
// the backend function receives.
Task<CloudScriptResult> BackendClient::SetCustomData(Value newCustomData, Transaction transaction) {
  return ExecuteCloudScript({.transaction = transaction,
                             .functionName = "SetPlayerCustomData",
                             .functionparameter = newCustomData,
                             .offlineModeResult = Value()});
}

// The keys begin with capitals here, as in AliasParameter, while most other requests use small
// ones. They are part of what the backend is sent, so do not make them uniform on this side alone.
Task<CloudScriptResult> BackendClient::SendDeviceProfileInfo(std::string language, std::string offsetTime,
                                                             Transaction transaction) {
  return ExecuteCloudScript({.transaction = transaction,
                             .functionName = "UpdatePlayerRegionalSettings",
                             .functionparameter = Value::Map({{"Language", language}, {"Offset", offsetTime}}),
                             .updatePlayerProfile = false,
                             .offlineModeResult = Value()});
}

Task<CloudScriptResult> BackendClient::GetExperimentVariants(Transaction transaction) {
  return ExecuteCloudScript(
      {.transaction = transaction, .functionName = "ExperimentVariants", .updatePlayerProfile = false});
}

// The lambda ignores the response code and hands out the payload whatever it says. The offline
// result has the form of a map with an amount of 0, so a reader of that key finds a number there
// too.
Task<CloudScriptResult> BackendClient::GetTotalValueToDateInUSD(Transaction transaction) {
  return ExecuteCloudScript({.transaction = transaction,
                             .functionName = "ValueToDate",
                             .updatePlayerProfile = false,
                             .resultToObject = [](ResponseCode, const Value& envelope) { return GetPayload(envelope); },
                             .offlineModeResult = Value::Map({{"TotalValueToDateInUSD", 0}})});
}

// Start-up waits for this before there are ticks, so it must not wait for one that applies the profile.
Task<> BackendClient::ProcessDeprecatedCardsAsync(Transaction transaction) {
  // Switching updatePlayerProfile off is what keeps to the rule above; leaving the line out would
  // bring back the default and with it a possible wait for a tick.
  CloudScriptRequest request{.transaction = transaction,
                             .functionName = "ProcessDeprecatedCards",
                             .functionparameter = Value::Map({{"dataVersion", m_core.Config().gameDataVersion}}),
                             .updatePlayerProfile = false};
  // The result is dropped on purpose of the signature: the caller learns that the request is over,
  // not how it went.
  co_await ExecuteCloudScript(request);
}

// Goes through ExecuteWithPatience and not through ExecuteCloudScript like its neighbours, and
// reduces the outcome to a bool, so the message of a failure does not reach the caller.
Task<bool> BackendClient::SendTutorialProgress(Value steps, Transaction transaction) {
  return HasSucceeded(ExecuteWithPatience({.transaction = transaction,
                                           .functionName = "SaveTutorialSteps",
                                           .functionparameter = Value::Map({{"steps", steps}}),
                                           .updatePlayerProfile = false,
                                           .offlineModeResult = Value()}));
}

// DataOf leaves the caller an optional without code or message. The reader is given the envelope
// here, not a part already cut out of it, which is why it calls GetPayload itself.
Task<std::optional<ResolveAccountLinkRewardResult>> BackendClient::ResolveAccountLinkReward(Transaction transaction) {
  return DataOf(Fetch<ResolveAccountLinkRewardResult>(
      *this, CloudScript,
      {.transaction = transaction,
       .functionName = "ResolveAccountLinkReward",
       .functionparameter = Value::Map({{"PlayFabId", m_core.User()->PlayFabId()}}),
       .resultToObject = ProfileObtainerUseResult,
       .offlineModeResult = Value()},
      [](const Value& envelope) { return ResolveAccountLinkRewardResult(GetPayload(envelope)); }));
}

// The answer passes through two readers. The obtainer looks for a profile, while hasProfile
// reduces the same envelope to whether there is one, and ObjectToBool makes that the result. True
// therefore means that a profile came back; offline and on an error the value is false.
Task<RequestResult<bool>> BackendClient::AnalyzeProfileStatistics(Transaction transaction) {
  auto hasProfile = [](ResponseCode code, const Value& envelope) {
    return Value(GetProfileFromResultDefaultCheck(code, envelope).IsMap());
  };
  return Fetch<bool>(*this, CloudScript,
                     {.transaction = transaction,
                      .functionName = "AnalyzeProfileStatistics",
                      .functionparameter = Value::Map({{"playfabId", m_core.User()->PlayFabId()}}),
                      .profileObtainer = GetProfileFromResult,
                      .resultToObject = hasProfile,
                      .offlineModeResult = false,
                      .errorResult = false},
                     base::ObjectToBool);
}

// Accepts the profile as a map or as its JSON text. Text is parsed first, so
// SetNewUserDataReceived sees the same form either way, and an empty Value ends here without
// touching the user.
Task<> BackendClient::UpdateUserData(Value profile) {
  if (auto text = profile.As<std::string>()) profile = base::DeserializeDictionary(*text);
  if (!profile.IsNone()) co_await m_core.User()->SetNewUserDataReceived(profile);
}

}  // namespace Kalvon::SDK
