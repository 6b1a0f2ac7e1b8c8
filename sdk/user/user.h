#pragma once
// The signed-in player: his model, and everything that he asks of the backend. Each group of operations has its file.

#include "sdk/backend/request_types.h"
#include "sdk/user/current_user_profile.h"

namespace Kalvon::SDK {

using base::Task;

namespace Analytics {
enum class Social;
}
class BackendClient;
struct DivisionRewardsNotification;
struct ChestUnlockResult;
struct DivisionGroupRank;
struct ExperimentData;
struct MatchStats;
struct ResolveAccountLinkRewardResult;
struct UserStatusOnline;

// What the account service has answered. None: offline mode, and nobody was asked.
template <class T = services::Nothing>
using AccountResult = std::optional<services::Outcome<T>>;
using LoginResult = AccountResult<services::SignIn>;

template <class T>
bool Succeeded(const AccountResult<T>& result) {
  return result && result->Ok();
}

class User final : public CurrentUserProfile {
 public:
  explicit User(Core& core);
  ~User() override;
  static User* GetInstance();  // the running core's; null without one

  void Update() override;

  // --- Signing in (user.cpp). A sign-in whose account cannot be read afterwards ends with an exception.

  Task<bool> Authenticate(std::string deviceId);  // one attempt; the core repeats it
  Task<LoginResult> LoginWithDeviceID(bool createIfNotFound);
  Task<LoginResult> LoginWithEmailAsync(std::string email, std::string password);
  Task<LoginResult> LoginWithAppleAccount(std::string identityToken);
  Task<LoginResult> LoginWithGoogleAccount(std::string serverAuthCode);
  Task<LoginResult> LoginWithFacebookAccount(std::string accessToken, bool setAlias);
  Task<AccountResult<services::AccountInfo>> GetAccountInfo();
  void Logout();                // on this device only
  void ChangeSessionTickets();  // spoils the session, so that developers see it renewed

  const std::string& SessionId() const { return m_sessionId; }  // a secret
  services::EntityKey EntityKey() const;         // of the account that is signed in; none in offline mode
  bool ActsFor(std::string_view account) const;  // false: requests would be done to another account than this one
  bool IsPlayfabIdLinkedToDevice() const { return !m_deviceAccount.empty() && m_deviceAccount == EntityKey().id; }

  bool AccountIsBanned() const { return m_accountIsBanned; }
  void VerifyAccountBanned(const services::ServiceError& error);  // any other error lifts the flag
  base::Event<const services::ErrorDetails&> OnBanned;

  // --- Ways into the account (account_linking.cpp)

  Task<AccountResult<>> LinkDeviceToAccountAsync(bool force);  // force takes the device from another account
  Task<AccountResult<>> UnlinkCurrentDevice();
  Task<AccountResult<>> LinkAppleAccount(std::string identityToken);
  Task<AccountResult<>> LinkGoogleAccount(std::string serverAuthCode);
  Task<AccountResult<>> LinkFacebookAccount(std::string accessToken, bool setAlias);
  Task<AccountResult<>> UnlinkAppleAccount();
  Task<AccountResult<>> UnlinkGoogleAccount();
  Task<AccountResult<>> UnlinkFacebookAccount();
  Task<> UseFacebookAlias();

  // The first makes a new account and signs in to it, the second secures this one.
  Task<AccountResult<services::Registration>> RegisterEmail(std::string userName, std::string email,
                                                            std::string password);
  Task<AccountResult<>> AddUserPassword(std::string userName, std::string email, std::string password);
  Task<CloudScriptResult> SendRegisterValidationCode(std::string email);
  Task<CloudScriptResult> SendRecoverValidationCode(std::string email);
  Task<CloudScriptResult> VerifyValidationCode(std::int32_t code);
  Task<CloudScriptResult> ResetUserData();

  Task<AccountResult<Value>> GetPlayFabAccountProfile();
  Task<bool> HasSecuredAccount();  // by Google, Facebook or e-mail; Apple alone does not count
  Task<bool> IsAppleAccountLinked();
  Task<bool> IsGooglePlayAccountLinked();
  Task<bool> IsFacebookAccountLinked();

  Task<std::optional<ResolveAccountLinkRewardResult>> ResolveAccountLinkReward();
  Task<> ConnectAccountAchievement(services::AccountInfo account, Analytics::Social social, Transaction transaction);

  // --- Profile, segments and experiments (profile_loading.cpp)

  Task<CloudScriptResult> InitPlayer();  // payload: {"profile", "titleData"}
  // None when it has failed, and at once while another one is under way.
  Task<std::optional<UserProfileState>> RequestPlayerProfile(bool updateData);
  // Ends after one try. When that has failed, or another request was under way, ticks see to it that a profile comes
  // which is not older than the call. Failed requests need no call of their own: the backend client makes it.
  Task<> RefreshProfileAsync();
  Task<> UpdatedProfileDeprecatedCards();

  bool HasSegment(std::string_view segment) const;  // true for a blank name, and until the segments are known
  bool HasAnySegment() const;
  Task<SegmentNames> GetSegmentsAsync();  // tries until it has them; callers share one fetch
  Task<> RefreshSegments();

  Task<ExperimentData> GetExperimentVariants();

  // --- Custom data and settings (user_services.cpp)

  Value GetCustomData(std::string_view key) const { return CustomData()[key]; }
  // Both change the player's map at once and send the whole of it. Keys that are not named stay. They are refused
  // between a sign-in to another account and its profile.
  Task<CloudScriptResult> SetCustomData(Value customData);
  Task<CloudScriptResult> SetCustomDataByKey(std::string key, Value value);
  Task<CloudScriptResult> CustomDataUpdateBackend();
  std::vector<UnixMs> CustomDataGetRateNowHistory() const;  // when the player was asked for a review
  Task<CloudScriptResult> CustomDataAddRateNowTimestamp();

  Task<CloudScriptResult> SetAlias(std::string newAlias, std::string language);
  Task<CloudScriptResult> PaySetAlias(std::string newAlias, std::string language);
  Task<CloudScriptResult> SetAvatar(std::string newAvatar);
  void SendDeviceProfileInfo(std::string language, std::string offsetTime);  // "+02:00"

  float CurrentTotalValueToDateInUSD() const { return m_currentTotalValueToDateInUSD; }
  Task<> GetTotalValueToDateInUSD();
  Task<> AnalyzeProfileStatistics();
  Task<std::optional<std::vector<Value>>> GetPlayFabTitleNews(std::int32_t count);

  // --- Chests (chest_unlocking.cpp). None: no answer has come.

  // Without a payment it starts a locked chest or opens a ready one; with the process's RemainingUnlockDataToDictionary
  // it opens the chest at once. The caller brings the profile up to date.
  Task<std::optional<ChestUnlockResult>> UnlockTimedChest(std::string instanceId, Value payment = {});
  Task<std::optional<ChestUnlockResult>> UnlockChest(const Chest& chest, Value payment = {});
  Task<std::optional<ChestUnlockResult>> UnlockTimedChestBySlot(std::int32_t slot, Value payment = {});
  // These end with the profile up to date.
  Task<std::optional<ChestUnlockResult>> UnlockStatChest(const Chest& chest);
  Task<std::optional<ChestUnlockResult>> UnlockStatChest();
  Task<std::optional<ChestUnlockResult>> UnlockFreeChest();

  // --- Friends, clan and division (social_services.cpp)

  const std::vector<services::Friend>& ListFriendInfos() const { return m_listFriendInfos; }  // as last read
  Task<std::vector<services::Friend>> GetFriendList();  // empty after a failure and in offline mode
  void LoadFriends();
  base::Event<> UpdatedFriendInfoEvent;

  Task<bool> AddFriendByFriendPlayFabId(std::string titlePlayFabId);  // whether a friendship has begun
  Task<CloudScriptResult> AcceptFriendRequest(std::string friendPlayFabId);
  Task<CloudScriptResult> RemoveFriend(std::string friendPlayFabId);
  Task<CloudScriptResult> CheckAppRequests(std::string accessToken);
  Task<CloudScriptResult> RedeemFacebookFriendReward(std::string acceptorPlayerId);
  // Without ids: the player's own. None when the request has failed.
  Task<std::optional<std::vector<UserStatusOnline>>> GetUserStatusOnline(
      std::optional<std::vector<std::string>> playerIds = {});

  Task<> InitializeClan_CoreInitialization();
  Task<> RefreshClanAsync();
  Task<> JoinClan(std::shared_ptr<SDK::Clan> clan);
  Task<> LeaveClan();
  Task<> KickOutMemberClan(std::string playerToKickoutId);

  Task<CloudScriptResult> ClaimDivisionRewards(const DivisionRewardsNotification& notification);
  Task<CloudScriptResult> ClaimDivisionRewards(std::string groupId, std::string rewardId, std::string messageId,
                                               std::int32_t division, std::int32_t rank, std::string seasonId,
                                               Transaction transaction);
  Task<std::vector<DivisionGroupRank>> GetPlayerDivisionGroupLeaderBoard();

  // --- Past matches (match_history.cpp)

  // Each is none from the start of a request for it until one has succeeded.
  const std::optional<std::string>& MatchReplay() const { return m_matchReplay; }  // the bytes of a recording
  const std::vector<MatchStats>* Matches() const { return m_matches.get(); }

  Task<bool> RequestMatchReplay(std::string matchId);
  Task<> RequestMatchesReplay(std::optional<PaginateRequest> page);
  base::Event<const std::string&> UpdatedMatchReplayEvent;
  base::Event<const std::string&> UpdatedMatchReplayErrorEvent;
  base::Event<bool, ResponseCode, const std::string&> UpdatedMatchesListEvent;

  // Whether the profile shows the match that this device has played last as finished.
  bool IsProfileUpdatedWithMatchInfo(bool verboseLogs) const;
  Task<> FinishLastMatchInfo();

 private:
  bool OfflineMode() const;
  services::IAccounts& Accounts() const;
  BackendClient& Backend() const;
  Task<services::AccountInfo> RequireAccountInfo();  // a failed read is an exception
  void TakeAccountInfo(services::AccountInfo info);
  Task<> TakeSignIn(services::SignIn signIn);
  Task<LoginResult> LoginWithIdentity(services::IdentityProvider provider, std::string token, bool setAlias);
  Task<AccountResult<>> LinkIdentity(services::IdentityProvider provider, std::string token);
  Task<AccountResult<>> UnlinkIdentity(services::IdentityProvider provider);
  Task<bool> IsLinked(services::IdentityProvider provider);

  bool HasOwnProfile() const;
  void RefreshWhenDue();
  void CheckMatchInfoUpdated();
  Task<> CatchUpWithMatch();
  Task<SegmentNames> GetSegmentsFromPlayFab();

  Task<std::optional<ChestUnlockResult>> ReportOpening(Task<std::optional<ChestUnlockResult>> request,
                                                       std::string_view chestClass, std::shared_ptr<Chest> chest = {},
                                                       Value payment = {});

  std::string m_sessionId;
  std::string m_deviceAccount;  // to which this device signs in
  bool m_accountIsBanned = false;

  bool m_updatingProfile = false;
  bool m_refreshIsDue = false;
  std::int64_t m_nextRefresh = 0;
  bool m_catchingUpWithMatch = false;
  std::optional<Task<SegmentNames>> m_getSegmentsTask;

  float m_currentTotalValueToDateInUSD = 0;
  std::vector<services::Friend> m_listFriendInfos;
  std::optional<std::string> m_matchReplay;
  std::shared_ptr<const std::vector<MatchStats>> m_matches;
};

}  // namespace Kalvon::SDK
