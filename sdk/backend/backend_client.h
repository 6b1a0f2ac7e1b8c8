#pragma once
// Everything that the app asks of the game's backend. A request travels one road:
//
//   an operation below         names it and says how its answer is read           *_requests.cpp
//   ExecuteCloudScript,
//   ExecuteFunction            try it again after time-outs, report its health,   backend_client.cpp
//                              and after a failure ask for the profile
//   a transport                calls the service once, if the request's account   backend_transports.cpp
//                              is signed in, renews an ended session, and hands
//                              the answer's profile to the player
//
// Decks, card slots and chest slots count from 0 here and from 1 on the wire.

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/base/event.h"
#include "platform/base/task.h"
#include "sdk/backend/request_types.h"

namespace Kalvon::SDK {

using base::Task;

class BackendPlayFabClient;
class BackendPlayFabFunction;
class BackendTransport;
class Clan;
class Core;
class HttpRequests;
class ItemCollection;
struct BackendParameters;
struct ChestUnlockResult;
struct DivisionGroupRank;
struct DonationRequest;
struct DonationRequestResponse;
struct HttpResult;
struct Item;
struct ItemCollectionResult;
struct MatchEndStatResult;
struct MatchStartStatResult;
struct MatchStats;
struct ProfileData;
struct RequestDonationResponse;
struct ResolveAccountLinkRewardResult;
struct UpgradeCardResult;
struct UserProfileState;
struct UserStatusOnline;

class BackendClient : public base::Lifetime {
 public:
  struct EntityKeyValue {
    static constexpr std::string_view TitlePlayerAccount = "title_player_account";
    static constexpr std::string_view Group = "group";
  };

  explicit BackendClient(Core& core);
  ~BackendClient();
  static BackendClient* GetInstance();  // the running core's

  // ---- The pipeline ----

  // They fail with an exception only when the answer is no JSON object.
  Task<CloudScriptResult> ExecuteCloudScript(CloudScriptRequest request);
  Task<CloudScriptResult> ExecuteFunction(CloudScriptRequest request);

  // After every try: service, endpoint, whether the backend gave a usable answer, whether the request is critical.
  base::Event<const std::string&, const std::string&, bool, bool> CommunicationResult;

  // A disabled client sends nothing and answers CLIENT_DISABLED, also to requests that are under way.
  bool Disabled() const { return m_disabled; }
  void Disable(bool disabled) { m_disabled = disabled; }

  void SetParameters(const BackendParameters& parameters);

  // Those of the running core, else the defaults. Times are milliseconds.
  static const BackendParameters& Parameters();
  static std::int32_t CalculateRetryDelayMs(std::int32_t tries);  // the wait after so many tries: it doubles
  static std::int32_t GetDefaultTimeout();
  static std::int32_t GetLongTimeut();

  static std::string GenerateKey(std::string_view service, std::string_view endpoint);

  BackendPlayFabClient& PlayfabClient() { return *m_scripts; }
  HttpRequests& Http() { return *m_http; }

  // ---- Player and account ----

  Task<CloudScriptResult> InitPlayer(Transaction transaction);  // payload: {"profile", "titleData"}
  Task<RequestResult<>> GetGameData(Transaction transaction);
  Task<UserProfileState> RequestPlayerProfile(Transaction transaction);  // does not apply it
  Task<RequestResult<std::vector<ProfileData>>> GetProfile(std::vector<std::string> playerIds,
                                                           std::vector<std::string> keys, Transaction transaction);
  Task<RequestResult<std::vector<UserStatusOnline>>> GetUserStatusOnline(std::vector<std::string> playerIds,
                                                                         std::vector<std::string> keys,
                                                                         Transaction transaction);
  Task<CloudScriptResult> ResetUserData(Transaction transaction);
  Task<CloudScriptResult> SendRegisterValidationCode(std::string email, Transaction transaction);
  Task<CloudScriptResult> SendRecoverValidationCode(std::string email, Transaction transaction);
  Task<CloudScriptResult> VerifyValidationCode(std::int32_t code, Transaction transaction);
  Task<CloudScriptResult> SetAlias(std::string desiredAlias, std::string language, Transaction transaction);
  Task<CloudScriptResult> PaySetAlias(std::string desiredAlias, std::string language, Transaction transaction);
  Task<CloudScriptResult> SetAvatar(std::string newAvatar, Transaction transaction);
  Task<CloudScriptResult> SetCustomData(Value newCustomData, Transaction transaction);
  Task<CloudScriptResult> SendDeviceProfileInfo(std::string language, std::string offsetTime, Transaction transaction);
  Task<CloudScriptResult> GetExperimentVariants(Transaction transaction);
  Task<CloudScriptResult> GetTotalValueToDateInUSD(Transaction transaction);  // payload: {"TotalValueToDateInUSD"}
  Task<> ProcessDeprecatedCardsAsync(Transaction transaction);                // the caller fetches the changed profile
  Task<bool> SendTutorialProgress(Value steps, Transaction transaction);
  Task<std::optional<ResolveAccountLinkRewardResult>> ResolveAccountLinkReward(Transaction transaction);
  Task<RequestResult<bool>> AnalyzeProfileStatistics(Transaction transaction);

  // Hands a profile, or the JSON text of one, to the player and ends when a tick has applied it.
  Task<> UpdateUserData(Value profile);

  // ---- Cards, chests and claims. No result: the call failed, or its answer could not be read. ----

  Task<UpgradeCardResult> UpgradeCard(std::string cardId, Transaction transaction);
  void SetCardDeck(std::string cardId, std::int32_t deckSlot, std::int32_t cardSlot);
  void SetCurrentDeck(std::int32_t deckSlot);
  bool IsReportingDecks() const { return m_deckReportsMade != m_deckReportsAnswered; }

  Task<std::optional<ItemCollectionResult>> ClaimItem(std::string claimEvent, Transaction transaction,
                                                      Value parameters = {});
  Task<std::optional<ItemCollectionResult>> ClaimItemId(std::string claimEvent, std::string itemId,
                                                        Transaction transaction);
  Task<std::optional<ItemCollection>> ClaimItemWatchToEarn(std::string placementId, Transaction transaction);
  Task<RequestResult<ItemCollection>> RedeemPurchase(Value redeemPurchaseRequest, Transaction transaction);

  Task<std::optional<ChestUnlockResult>> UnlockFreeChest(Transaction transaction);
  Task<std::optional<ChestUnlockResult>> UnlockStatChest(Transaction transaction);
  Task<std::optional<ChestUnlockResult>> UnlockStatChest(std::string instanceId, Transaction transaction);
  // unlockPay is none unless the chest is bought open. These two leave it to the caller to apply the result's profile.
  Task<std::optional<ChestUnlockResult>> UnlockTimedChest(std::int32_t chestSlot, Value unlockPay,
                                                          Transaction transaction);
  Task<std::optional<ChestUnlockResult>> UnlockTimedChest(std::string instanceId, Value unlockPay,
                                                          Transaction transaction);

  // ---- Matches. A recording is a string of bytes. ----

  Task<MatchStartStatResult> MatchStart(const MatchStats& stats, Transaction transaction);
  Task<MatchEndStatResult> MatchEnd(const MatchStats& stats, Transaction transaction);  // throws without an answer
  Task<RequestResult<std::vector<MatchStats>>> GetMatches(std::optional<PaginateRequest> page, Transaction transaction);
  Task<bool> FinishLastMatchInfo(Transaction transaction);
  void UploadMatchReplay(std::string_view recording, std::string matchId, Transaction transaction);
  Task<RequestResult<std::string>> DownloadMatchReplay(std::string matchId, Transaction transaction);

  // ---- Friends and clans ----

  Task<CloudScriptResult> AcceptFriendRequest(std::string friendId, Transaction transaction);
  Task<CloudScriptResult> RemoveFriend(std::string friendId, Transaction transaction);
  Task<CloudScriptResult> CheckAppRequests(std::string accessToken, Transaction transaction);
  Task<CloudScriptResult> RedeemFacebookFriendReward(std::string acceptorPlayerId, Transaction transaction);

  // The data is one clan's record: an empty map when there is no such clan.
  Task<RequestResult<>> GetClan(std::string clanId, std::string playerId, Transaction transaction);
  Task<RequestResult<>> GetClanById(std::string clanId, Transaction transaction);
  Task<RequestResult<>> GetUserClan(std::string playerId, Transaction transaction);
  Task<RequestResult<>> CreateClan(const Clan& clan, std::string language, Transaction transaction);
  Task<RequestResult<>> UpdateClan(const Clan& clan, std::string language, bool isAdmin, Transaction transaction);
  Task<RequestResult<>> JoinClan(std::string clanId, Transaction transaction);
  Task<RequestResult<>> KickOutMemberclan(std::string clanId, std::string playerId, Transaction transaction);

  // The data is a list of records.
  Task<RequestResult<>> GetClan(std::string name, Transaction transaction,
                                std::optional<std::vector<std::string>> clanIds = {});  // by ids, if there are any
  Task<RequestResult<>> GetClan(const std::vector<ProfileData>& profiles, Transaction transaction);
  Task<RequestResult<>> GetClanMembers(std::string clanId, Transaction transaction);

  Task<bool> ClanExistsById(std::string clanId, Transaction transaction);
  Task<RequestResult<>> LeaveClan(std::string clanId, Transaction transaction);
  Task<RequestResult<>> SendClanAdminMessage(std::string clanId, std::string message, std::string senderId,
                                             Transaction transaction);
  Task<RequestResult<std::string>> GetChatAccessToken(Transaction transaction);

  Task<std::vector<DonationRequest>> GetClanDonationRequests(std::string clanId);
  Task<RequestDonationResponse> PostClanDonationRequest(std::string cardId);
  Task<DonationRequestResponse> DonateCardToClan(std::string donationId, std::int32_t amount);

  // ---- Achievements, challenges, events, inbox, divisions, badges ----

  Task<RequestResult<ItemCollection>> ClaimAchievement(std::string achievementId, Transaction transaction);
  Task<RequestResult<>> ConnectAccountAchievement(std::string account, std::string accountId, Transaction transaction);
  Task<RequestResult<ItemCollection>> ClaimDailyChallenges(std::string challengeId, std::int64_t dayKey,
                                                           Transaction transaction);
  Task<CloudScriptResult> DailyChallengesMarkAsCompleted(std::string challengeId, std::int64_t dayKey,
                                                         Transaction transaction);

  Task<CloudScriptResult> StartEvent(std::string eventId, Transaction transaction);
  Task<CloudScriptResult> UnlockEvent(std::string eventId, Transaction transaction);
  Task<CloudScriptResult> ClaimEventStep(std::string eventId, std::int32_t stepIndex,  // sent as it is: from 1
                                         Transaction transaction);

  Task<RequestResult<>> GetInboxMessages(Transaction transaction);  // a list
  Task<std::optional<ItemCollectionResult>> ClaimItemInbox(std::string claimEvent, std::string inboxMessageId,
                                                           std::string rewardId, bool deleteMessage,
                                                           Transaction transaction);
  Task<std::optional<ItemCollectionResult>> ClaimItemInboxReward(std::string claimEvent, std::string rewardId,
                                                                 Transaction transaction);

  Task<RequestResult<std::vector<DivisionGroupRank>>> GetDivisionGroupLeaderboard(std::string playerId,
                                                                                  std::int32_t divisionId,
                                                                                  std::string groupId,
                                                                                  Transaction transaction);
  Task<RequestResult<>> IsDivisionSeasonActive(Transaction transaction);  // {"activeSeason", "seasonCount", "id"}
  Task<CloudScriptResult> ClaimDivisionRewards(std::string groupId, std::string inboxMessageId,  // may be empty
                                               Transaction transaction);

  Task<RequestResult<>> GetBadges(Transaction transaction);  // a list
  Task<RequestResult<>> RemoveBadges(std::string badgeId, Transaction transaction);
  Task<RequestResult<>> RemoveBadges(std::vector<std::string> badgeIds, Transaction transaction);

  // ---- Files. The first three fail with an exception when the file is not the JSON that it should be. ----

  Task<RequestResult<>> GetNews(std::string languageCode);  // a list
  Task<RequestResult<>> GetHomeBanner(std::string id, std::string languageCode);
  Task<RequestResult<>> GetTextContent(std::string url);
  Task<RequestResult<std::string>> DownloadMatchReplay(std::string matchId, std::string url);
  Task<HttpResult> GetOfflineResponse(std::string responseFile);  // a file of "offlinemode/"

 private:
  Task<CloudScriptResult> Execute(BackendTransport& transport, CloudScriptRequest request);
  Task<CloudScriptResult> ExecuteUntilAnswered(BackendTransport& transport, CloudScriptRequest request);
  Task<CloudScriptResult> ExecuteWithPatience(CloudScriptRequest request);
  Task<> ReportDeck(CloudScriptRequest request);
  bool OfflineMode() const;

  Core& m_core;
  std::unique_ptr<BackendParameters> m_parameters;
  std::unique_ptr<BackendPlayFabClient> m_scripts;
  std::unique_ptr<BackendPlayFabFunction> m_functions;
  std::unique_ptr<HttpRequests> m_http;
  bool m_disabled = false;
  std::int32_t m_deckReportsMade = 0, m_deckReportsAnswered = 0;
};

}  // namespace Kalvon::SDK
