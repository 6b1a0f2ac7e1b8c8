// Friends, clans and donations.

#include "platform/base/text.h"
#include "sdk/backend/catalogue.h"
#include "sdk/core/core.h"
#include "sdk/core/core_config.h"
#include "sdk/social/clan.h"
#include "sdk/social/donation_records.h"
#include "sdk/user/player_summaries.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

// In offline mode a clan request succeeds without data.
Task<RequestResult<>> FetchClanData(Core& core, const Transaction& transaction, const std::string& name,
                                    const Value& parameter, const EnvelopeReader& reader = MapInPayload("clan")) {
  // The offline check comes before the client is touched, so no request is built. Callers must
  // expect success without data. Online, the default reader hands out the map under "clan";
  // requests whose answer has another form pass their own reader.
  if (core.Config().offlineMode) return Ready<RequestResult<>>({.success = true});
  return WarnOnFailure(name + " failed ", Fetch(*core.BackendClient(), CloudFunction,
                                                {.transaction = transaction,
                                                 .functionName = name,
                                                 .functionparameter = parameter,
                                                 .updatePlayerProfile = false,
                                                 .resultToObject = reader}));
}

// Creating and updating share this record. The metadata is cloned, so the request does not hold
// the clan's own map, and anything other than a map is sent as an empty one.
Value SerializeCreateClan(const Clan& clan, const std::string& language) {
  return Value::Map({{"name", clan.Name()},
                     {"description", clan.Description()},
                     {"public", clan.IsPublic()},
                     {"metadata", clan.Metadata().IsMap() ? clan.Metadata().Clone() : Value::Map()},
                     {"trophyJoinRequirement", clan.TrophyJoinRequirement()},
                     {"language", language}});
}

// The records of donations read a success's payload, and tell failures apart by their message.
template <class Response>
Task<Response> SendDonation(BackendClient& client, CloudScriptRequest request) {
  // Replaces whatever resultToObject the caller has set, because the lambda below needs the
  // payload as a map.
  request.resultToObject = PayloadAsMap;
  // The response types are built from text, so the payload is written back to JSON for them. The
  // second argument has two meanings: the payload after a success, the message after a failure.
  auto result = co_await Fetch<Response>(client, CloudFunction, request,
                                         [](const Value& payload) { return Response(true, base::WriteJson(payload)); });
  // The presence of data decides here, not the success flag.
  if (result.data) {
    Logger::Log("Clan card requested success");
    co_return std::move(*result.data);
  }
  Logger::LogWarning("Clan card requested fail {}", result.message);
  co_return Response(false, result.message);
}

}  // namespace

// The obtainer takes the profile from the answer, so the changed friends come with it.
// RemoveFriend works the same way.
Task<CloudScriptResult> BackendClient::AcceptFriendRequest(std::string friendId, Transaction transaction) {
  return ExecuteCloudScript({.transaction = transaction,
                             .functionName = "AddFriend",
                             .functionparameter = Value::Map({{"FriendPlayFabId", friendId}}),
                             .profileObtainer = GetProfileFromResult});
}

Task<CloudScriptResult> BackendClient::RemoveFriend(std::string friendId, Transaction transaction) {
  return ExecuteCloudScript({.transaction = transaction,
                             .functionName = "RemoveFriend",
                             .functionparameter = Value::Map({{"FriendPlayFabId", friendId}}),
                             .profileObtainer = GetProfileFromResult});
}

// This is a coroutine so that it can log the outcome before passing it on unchanged. The log line
// has the code and the message, not the access token.
Task<CloudScriptResult> BackendClient::CheckAppRequests(std::string accessToken, Transaction transaction) {
  CloudScriptRequest request{.transaction = transaction,
                             .functionName = "CheckAppRequests",
                             .functionparameter = Value::Map({{"accessToken", accessToken}})};
  CloudScriptResult result = co_await ExecuteCloudScript(request);
  Logger::Log("Checking Facebook app requests ... Result: {} {}", NameOf(result.code), result.message);
  co_return result;
}

Task<CloudScriptResult> BackendClient::RedeemFacebookFriendReward(std::string acceptorPlayerId,
                                                                  Transaction transaction) {
  return ExecuteCloudScript({.transaction = transaction,
                             .functionName = "RedeemFacebookFriendReward",
                             .functionparameter = Value::Map({{"AcceptorPlayerId", acceptorPlayerId}})});
}

// A player's id wins over a clan's: with "c7" and "p3" given, {"playerId": "p3"} is sent and "c7"
// is ignored. With both blank the request goes out under "name" without a value, and with an empty
// reader in place of the one for "clan".
Task<RequestResult<>> BackendClient::GetClan(std::string clanId, std::string playerId, Transaction transaction) {
  // The lambda captures by reference, which holds because it is called nowhere but in this
  // function, before it returns.
  auto ask = [&](const char* key, Value value, const EnvelopeReader& reader) {
    return FetchClanData(m_core, transaction, "GetClan", Value::Map({{key, value}}), reader);
  };
  if (!base::IsBlank(playerId)) return ask("playerId", playerId, MapInPayload("clan"));
  if (!base::IsBlank(clanId)) return ask("id", clanId, MapInPayload("clan"));
  return ask("name", {}, {});
}

// The blank player id is what makes GetClan choose the clan's id; GetUserClan does the reverse.
Task<RequestResult<>> BackendClient::GetClanById(std::string clanId, Transaction transaction) {
  return GetClan(clanId, "", transaction);
}

Task<RequestResult<>> BackendClient::GetUserClan(std::string playerId, Transaction transaction) {
  return GetClan("", playerId, transaction);
}

// Looks for several clans, so the data is a list and not the map that the variant above gives. Ids
// win over the name whenever they are present, and the name is then not sent at all.
Task<RequestResult<>> BackendClient::GetClan(std::string name, Transaction transaction,
                                             std::optional<std::vector<std::string>> clanIds) {
  Value selector = clanIds ? Value::Map({{"id", ListOfTexts(*clanIds)}}) : Value::Map({{"name", name}});
  return FetchClanData(m_core, transaction, "GetClan", selector, ListInPayload("clan"));
}

// Gathers the ids in the order of first appearance, without blanks or duplicates: profiles with
// "c1", "", "c2" and "c1" ask for "c1" and "c2". The search is linear for each profile, which
// suits short lists.
Task<RequestResult<>> BackendClient::GetClan(const std::vector<ProfileData>& profiles, Transaction transaction) {
  std::vector<std::string> clanIds;
  for (const ProfileData& profile : profiles) {
    if (!profile.clanId.empty() && std::ranges::count(clanIds, profile.clanId) == 0) clanIds.push_back(profile.clanId);
  }
  // With no clan among the profiles, nothing is sent and the result is a success without data.
  return clanIds.empty() ? Ready<RequestResult<>>({.success = true}) : GetClan("", transaction, clanIds);
}

Task<bool> BackendClient::ClanExistsById(std::string clanId, Transaction transaction) {
  RequestResult<> result = co_await GetClanById(clanId, transaction);
  // Success alone proves nothing: offline it comes without data, and an answer may hold an empty
  // map. Both count as a clan that does not exist.
  co_return (result.success && result.data && !result.data->Entries().empty());
}

Task<RequestResult<>> BackendClient::CreateClan(const Clan& clan, std::string language, Transaction transaction) {
  return FetchClanData(m_core, transaction, "CreateClan", SerializeCreateClan(clan, language));
}

// Sends the complete record of a new clan plus the id and the admin flag, so fields that did not
// change are sent again as the clan object holds them.
Task<RequestResult<>> BackendClient::UpdateClan(const Clan& clan, std::string language, bool isAdmin,
                                                Transaction transaction) {
  Value record = SerializeCreateClan(clan, language);
  record.Set("id", clan.Id());
  record.Set("isAdmin", isAdmin);
  return FetchClanData(m_core, transaction, "UpdateClan", record);
}

Task<RequestResult<>> BackendClient::JoinClan(std::string clanId, Transaction transaction) {
  return FetchClanData(m_core, transaction, "JoinClan", Value::Map({{"id", clanId}}));
}

// Reads the whole payload as a map, where JoinClan takes the part under "clan".
Task<RequestResult<>> BackendClient::LeaveClan(std::string clanId, Transaction transaction) {
  return FetchClanData(m_core, transaction, "LeaveClan", Value::Map({{"id", clanId}}), PayloadAsMap);
}

Task<RequestResult<>> BackendClient::KickOutMemberclan(std::string clanId, std::string playerId,
                                                       Transaction transaction) {
  return FetchClanData(m_core, transaction, "KickOutMemberClan", Value::Map({{"id", clanId}, {"playerId", playerId}}));
}

// The check comes before FetchClanData and so before its offline shortcut: an empty id is a
// failure in offline mode too, and no request is sent.
Task<RequestResult<>> BackendClient::GetClanMembers(std::string clanId, Transaction transaction) {
  if (clanId.empty()) {
    Logger::LogError("Cant request members with empty clan id");
    return Ready<RequestResult<>>({.success = false});
  }
  return FetchClanData(m_core, transaction, "GetClanMembers", Value::Map({{"id", clanId}}), ListInPayload("members"));
}

// Calls Fetch directly and not FetchClanData, so the offline shortcut of the other clan requests
// does not apply here, and neither resultToObject nor updatePlayerProfile is set.
Task<RequestResult<>> BackendClient::SendClanAdminMessage(std::string clanId, std::string message, std::string senderId,
                                                          Transaction transaction) {
  CloudScriptRequest request{
      .transaction = transaction,
      .functionName = "CreateClanInboxMessages",
      .functionparameter = Value::Map({{"playfabId", senderId}, {"message", message}, {"clanId", clanId}})};
  RequestResult<> result = co_await Fetch(*this, CloudFunction, request);
  if (!result.success) Logger::LogWarning("SendClanAdminMessage failed");
  co_return result;
}

// TextInPayload has already cut the token out of the envelope, so the reader merely turns the
// Value into a string.
Task<RequestResult<std::string>> BackendClient::GetChatAccessToken(Transaction transaction) {
  return Fetch<std::string>(*this, CloudFunction,
                            {.transaction = transaction,
                             .functionName = "GetChatAccessToken",
                             .updatePlayerProfile = false,
                             .resultToObject = TextInPayload("token"),
                             .offlineModeResult = Value()},
                            [](const Value& token) { return base::TextOf(token); });
}

Task<std::vector<DonationRequest>> BackendClient::GetClanDonationRequests(std::string clanId) {
  // These are named locals because FetchClanData takes them by reference; in this coroutine's
  // frame they last until the answer has arrived.
  Value parameter = Value::Map({{"ClanId", clanId}});
  Transaction transaction("GetClanDonationRequests");
  EnvelopeReader reader = ListInPayload("donations");
  RequestResult<> result = co_await FetchClanData(m_core, transaction, "GetClanDonationRequests", parameter, reader);

  std::vector<DonationRequest> requests;
  // Offline mode and failure both end in an empty list, so the caller cannot tell them from a clan
  // without requests.
  if (!result.data) co_return requests;
  Logger::Log("Clan donations request list success{}", base::WriteJson(*result.data));
  // A record that cannot be read ends the loop but keeps those before it: if the second of three
  // throws, the list has the first one. The exception is logged and does not reach the caller.
  try {
    for (const Value& record : result.data->Items()) requests.emplace_back(record);
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Error while obtaining and processing donation requests list");
  }
  co_return requests;
}

Task<RequestDonationResponse> BackendClient::PostClanDonationRequest(std::string cardId) {
  // A player may have no clan; the request then goes out with an empty clan id, and the answer
  // decides what becomes of it.
  const std::shared_ptr<Clan>& clan = m_core.User()->Clan();
  return SendDonation<RequestDonationResponse>(
      *this, {.transaction = Transaction("PostClanDonationRequest"),
              .functionName = "RequestClanDonation",
              .functionparameter = Value::Map({{"ClanId", clan ? clan->Id() : ""}, {"Card", cardId}}),
              .updatePlayerProfile = false,
              .offlineModeResult = Value()});
}

// The answer is read twice: the obtainer takes the map under "status" for the profile, while
// SendDonation turns the whole payload into the response.
Task<DonationRequestResponse> BackendClient::DonateCardToClan(std::string donationId, std::int32_t amount) {
  return SendDonation<DonationRequestResponse>(
      *this, {.transaction = Transaction("DonateCardToClan"),
              .functionName = "DonateCardToClan",
              .functionparameter = Value::Map({{"DonationId", donationId}, {"Amount", amount}}),
              .profileObtainer = MapInPayload("status"),
              .offlineModeResult = Value()});
}

}  // namespace Kalvon::SDK
