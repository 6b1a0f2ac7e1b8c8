// Achievements, daily challenges, events, the inbox, divisions and badges.

#include "platform/base/main_queue.h"
#include "platform/base/text.h"
#include "sdk/backend/catalogue.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/items.h"
#include "sdk/social/division.h"
#include "sdk/user/persistent_data.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

// The rewards are read from a refusal too. Offline, and after a failed call, there are none.
Task<RequestResult<ItemCollection>> FetchRewards(BackendClient& client, CloudScriptRequest request) {
  // Replaces any reader the caller has set and ignores the code, so the rewards are read the same
  // way for each caller. A payload without a rewards list is logged as an error.
  request.resultToObject = [](ResponseCode, const Value& envelope) {
    return ReadList(ReadMap(envelope, "payload"), "rewards", EOnNotFound::LogError);
  };
  // Both are an empty list and not an empty Value, so the collection is made from the same kind of
  // data as after an answer.
  request.offlineModeResult = request.errorResult = Value::List();
  return WithMessageInResponse(Fetch<ItemCollection>(client, CloudScript, std::move(request)));
}

// Whoever changes the player needs not tell the client: the badges are asked for every few seconds, and their answer
// has the mark of what the backend holds now.
Task<> FollowProfile(User& player, Value mark) {
  co_await base::MainQueue::NextFrame();  // a profile that has come just now must be applied first
  // Looked up after the wait, because a profile applied during that frame may have replaced the
  // document.
  const PersistentData* document = player.CurrentPersistentData();
  // A missing or unreadable mark falls back to the document's own, so the two compare equal and
  // nothing is fetched. With 7 held here, an answer marked 9 starts a refresh and one marked 7
  // does not. Without a document there is nothing to compare.
  if (!document || mark.As<std::int64_t>().value_or(document->mark) == document->mark) co_return;
  co_await player.RefreshProfileAsync();
}

Value ReadSeason(ResponseCode code, const Value& envelope) {
  Value season = PayloadAsMap(code, envelope);
  // A payload of another kind becomes an empty map, so whoever reads the season can look up keys
  // without checking the kind first.
  return season.IsMap() ? season : Value::Map();
}

}  // namespace

Task<RequestResult<ItemCollection>> BackendClient::ClaimAchievement(std::string achievementId,
                                                                    Transaction transaction) {
  return FetchRewards(*this, {.transaction = transaction,
                              .functionName = "CollectAchievement",
                              .functionparameter = Value::Map({{"id", achievementId}}),
                              .profileObtainer = GetProfileFromResult});
}

Task<RequestResult<>> BackendClient::ConnectAccountAchievement(std::string account, std::string accountId,
                                                               Transaction transaction) {
  return WarnOnFailure("ConnectAccountAchievement failed ",
                       Fetch(*this, CloudScript,
                             {.transaction = transaction,
                              .functionName = "ConnectAccountAchievement",
                              .functionparameter = Value::Map({{"account", account}, {"accountId", accountId}}),
                              .updatePlayerProfile = false,
                              .resultToObject = PayloadAsList}));
}

// The backend wants the day as a text here, and as a number in the next one.
Task<RequestResult<ItemCollection>> BackendClient::ClaimDailyChallenges(std::string challengeId, std::int64_t dayKey,
                                                                        Transaction transaction) {
  // In contrast to ClaimAchievement, this claim sets updatePlayerProfile to false and gives no
  // profileObtainer, so a caller must not count on a new profile when the rewards arrive.
  return FetchRewards(*this, {.transaction = transaction,
                              .functionName = "DailyChallengesClaimReward",
                              .functionparameter =
                                  Value::Map({{"challengeId", challengeId}, {"challengeDate", std::to_string(dayKey)}}),
                              .updatePlayerProfile = false});
}

Task<CloudScriptResult> BackendClient::DailyChallengesMarkAsCompleted(std::string challengeId, std::int64_t dayKey,
                                                                      Transaction transaction) {
  // The CloudScriptResult is handed back as it is, so the caller has to ask Succeeded() itself.
  return ExecuteCloudScript({.transaction = transaction,
                             .functionName = "DailyChallengesMarkAsCompleted",
                             .functionparameter = Value::Map({{"challengeId", challengeId}, {"challengeDate", dayKey}}),
                             .profileObtainer = GetProfileFromResult,
                             .offlineModeResult = Value()});
}

Task<CloudScriptResult> BackendClient::StartEvent(std::string eventId, Transaction transaction) {
  // The function asked for is EnterEvent, whatever this method is called, so that is the name to
  // look for on the backend's side.
  return ExecuteCloudScript({.transaction = transaction,
                             .functionName = "EnterEvent",
                             .functionparameter = Value::Map({{"eventId", eventId}}),
                             .profileObtainer = GetProfileFromResult});
}

Task<CloudScriptResult> BackendClient::UnlockEvent(std::string eventId, Transaction transaction) {
  return ExecuteCloudScript({.transaction = transaction,
                             .functionName = "UnlockEvent",
                             .functionparameter = Value::Map({{"eventId", eventId}}),
                             .profileObtainer = GetProfileFromResult});
}

Task<CloudScriptResult> BackendClient::ClaimEventStep(std::string eventId, std::int32_t stepIndex,
                                                      Transaction transaction) {
  // The stepIndex goes out unchanged, so step 0 is sent as 0; deck and chest slots have one added
  // to them.
  return ExecuteCloudScript({.transaction = transaction,
                             .functionName = "ClaimRewardByEventAndStepId",
                             .functionparameter = Value::Map({{"eventId", eventId}, {"stepIndex", stepIndex}})});
}

Task<RequestResult<>> BackendClient::GetInboxMessages(Transaction transaction) {
  // Goes to CloudFunction and not to CloudScript, with the player's id as a parameter. The id is
  // read while the request is built, so the user must exist by then. A missing inboxMessages list
  // is reported as a warning, where missing rewards are an error.
  return WithMessageInResponse(Fetch(*this, CloudFunction,
                                     {.transaction = transaction,
                                      .functionName = "GetInboxMessages",
                                      .functionparameter = Value::Map({{"playfabId", m_core.User()->PlayFabId()}}),
                                      .updatePlayerProfile = false,
                                      .resultToObject = ListInPayload("inboxMessages", EOnNotFound::Warning)}));
}

Task<std::optional<ItemCollectionResult>> BackendClient::ClaimItemInbox(std::string claimEvent,
                                                                        std::string inboxMessageId,
                                                                        std::string rewardId, bool deleteMessage,
                                                                        Transaction transaction) {
  // ClaimItem adds the claimEvent and takes the profile from the answer. The deleteMessage key is
  // sent when it is false too, so the backend is told either way.
  return ClaimItem(
      claimEvent, transaction,
      Value::Map({{"inboxMessageId", inboxMessageId}, {"rewardId", rewardId}, {"deleteMessage", deleteMessage}}));
}

Task<std::optional<ItemCollectionResult>> BackendClient::ClaimItemInboxReward(std::string claimEvent,
                                                                              std::string rewardId,
                                                                              Transaction transaction) {
  return ClaimItem(claimEvent, transaction, Value::Map({{"rewardId", rewardId}}));
}

Task<RequestResult<std::vector<DivisionGroupRank>>> BackendClient::GetDivisionGroupLeaderboard(
    std::string playerId, std::int32_t divisionId, std::string groupId, Transaction transaction) {
  // The player's id comes from the caller here, while the inbox and season requests take the
  // user's own.
  CloudScriptRequest request{
      .transaction = transaction,
      .functionName = "GetDivisionGroupLeaderboard",
      .functionparameter = Value::Map({{"playfabId", playerId}, {"divisionId", divisionId}, {"groupId", groupId}}),
      .updatePlayerProfile = false,
      .resultToObject = PayloadAsList};
  // MakeEach turns the payload's list into ranks. WarnOnFailure sits inside, so it gets the result
  // before WithMessageInResponse does.
  return WithMessageInResponse(
      WarnOnFailure("Get Division Leaderboard failed ",
                    Fetch<std::vector<DivisionGroupRank>>(*this, CloudFunction, request, MakeEach<DivisionGroupRank>)));
}

Task<RequestResult<>> BackendClient::IsDivisionSeasonActive(Transaction transaction) {
  return WithMessageInResponse(Fetch(*this, CloudFunction,
                                     {.transaction = transaction,
                                      .functionName = "CheckActiveDivisionSeason",
                                      .functionparameter = Value::Map({{"playfabId", m_core.User()->PlayFabId()}}),
                                      .updatePlayerProfile = false,
                                      .resultToObject = ReadSeason}));
}

Task<CloudScriptResult> BackendClient::ClaimDivisionRewards(std::string groupId, std::string inboxMessageId,
                                                            Transaction transaction) {
  // An empty id is sent as an empty Value and not as an empty text; the inboxMessageId key stays
  // in the request in both cases.
  Value message = inboxMessageId.empty() ? Value() : Value(inboxMessageId);
  return ExecuteCloudScript({.transaction = transaction,
                             .functionName = "DivisionClaimReward",
                             .functionparameter = Value::Map({{"groupId", groupId}, {"inboxMessageId", message}})});
}

Task<RequestResult<>> BackendClient::GetBadges(Transaction transaction) {
  // The text and the data agree on an empty list. As no answer is read, FollowProfile is not
  // started offline.
  if (OfflineMode()) co_return RequestResult<>{true, "[]", Value::List()};
  CloudScriptRequest request{.transaction = transaction,
                             .functionName = "GetBadges",
                             .updatePlayerProfile = false,
                             .resultToObject = [this](ResponseCode code, const Value& envelope) {
                               // Reading the answer is also the moment to compare the profile
                               // marks. The check is detached, so the badges do not wait for a
                               // refresh, and it ignores the code, so a refusal that carries a
                               // newer mark can start one too.
                               base::Detach(FollowProfile(*m_core.User(), envelope["payload"]["profileMark"]));
                               return ListInPayload("badges", EOnNotFound::Warning)(code, envelope);
                             }};
  RequestResult<> result = co_await Fetch(*this, CloudFunction, request);
  if (!result.success) Logger::LogWarning("Get Notifications failed {}", result.response);
  co_return result;
}

Task<RequestResult<>> BackendClient::RemoveBadges(std::string badgeId, Transaction transaction) {
  // The braces make a vector of one string, so a single badge goes the same way as several.
  return RemoveBadges(std::vector{badgeId}, transaction);
}

Task<RequestResult<>> BackendClient::RemoveBadges(std::vector<std::string> badgeIds, Transaction transaction) {
  // This method is no coroutine, so the offline answer needs a task that is already finished.
  if (OfflineMode()) return Ready<RequestResult<>>({true, "{}"});
  Value badges = Value::List();
  // Each id becomes a map of its own, with the blanks at its ends cut off: " b7 " is sent as "b7"
  // under the key id. Duplicates stay in, and an empty vector still leads to a request, with an
  // empty list.
  for (const std::string& id : badgeIds) badges.Add(Value::Map({{"id", base::Trim(id)}}));
  return WarnOnFailure("Delete notification failed ", Fetch(*this, CloudFunction,
                                                            {.transaction = transaction,
                                                             .functionName = "RemoveBadges",
                                                             .functionparameter = Value::Map({{"badges", badges}}),
                                                             .updatePlayerProfile = false}));
}

}  // namespace Kalvon::SDK
