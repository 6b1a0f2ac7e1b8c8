// The user's friends, clan and division.

#include "platform/services/services.h"
#include "sdk/analytics/analytics.h"
#include "sdk/backend/backend_client.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/social/clan.h"
#include "sdk/social/division.h"
#include "sdk/social/social_notifications.h"
#include "sdk/user/player_summaries.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {

Task<std::vector<services::Friend>> User::GetFriendList() {
  // Offline mode leaves the stored list alone and raises no event.
  if (OfflineMode()) co_return std::vector<services::Friend>();
  // The old list goes before the wait, so ListFriendInfos() is empty while the request runs and
  // stays empty when it fails.
  m_listFriendInfos.clear();
  auto friends = co_await m_core.Services().Players().GetFriends();
  if (friends.Ok()) {
    m_listFriendInfos = friends.Result();
  } else {
    Logger::LogError("Error trying to get Friend List from PlayFab: {}", friends.Error().Report());
  }
  // Raised after a failure too, so a listener must be ready for an empty list.
  UpdatedFriendInfoEvent.Raise();
  co_return m_listFriendInfos;
}

// Nobody waits for this task. Its outcome is seen through UpdatedFriendInfoEvent and
// ListFriendInfos().
void User::LoadFriends() { base::Detach(GetFriendList()); }

Task<bool> User::AddFriendByFriendPlayFabId(std::string titlePlayFabId) {
  if (OfflineMode()) co_return false;
  auto created = co_await m_core.Services().Players().AddFriend(titlePlayFabId);
  // A request that went well can still answer false. The caller cannot tell that from a failed
  // request, which is logged, or from offline mode.
  if (created.Ok()) co_return created.Result();
  Logger::LogError("Error trying to AddFriendAsync({}): {}", titlePlayFabId, created.Error().Report());
  co_return false;
}

Task<CloudScriptResult> User::AcceptFriendRequest(std::string friendPlayFabId) {
  // Sent before the request, so an acceptance that fails afterwards is counted as well. It also
  // has to come before the id is moved away in the next statement.
  Analytics::SendFriendInvite(Analytics::FriendInviteStep::Received, friendPlayFabId);
  return Backend().AcceptFriendRequest(std::move(friendPlayFabId), Transaction("User.AcceptFriendRequest"));
}

Task<CloudScriptResult> User::RemoveFriend(std::string friendPlayFabId) {
  return Backend().RemoveFriend(std::move(friendPlayFabId), Transaction("User.RemoveFriend"));
}

Task<CloudScriptResult> User::CheckAppRequests(std::string accessToken) {
  return Backend().CheckAppRequests(std::move(accessToken), Transaction("CheckAppRequests"));
}

Task<CloudScriptResult> User::RedeemFacebookFriendReward(std::string acceptorPlayerId) {
  return Backend().RedeemFacebookFriendReward(std::move(acceptorPlayerId), Transaction("RedeemFacebookFriendReward"));
}

Task<std::optional<std::vector<UserStatusOnline>>> User::GetUserStatusOnline(
    std::optional<std::vector<std::string>> playerIds) {
  // Only an absent list is replaced, by a list of one id, the player's own. A list that is present
  // but empty is sent as it is.
  if (!playerIds) playerIds.emplace(1, PlayFabId());
  std::vector<std::string> keys = {"playerId", "lastConnection"};
  auto result = co_await Backend().GetUserStatusOnline(*playerIds, keys, Transaction("GetUserStatusOnline"));
  if (!result.success) Logger::LogWarning("{}", result.message);
  co_return result.data;
}

Task<> User::InitializeClan_CoreInitialization() {
  Logger::Log("Core initialization clan process");
  // Clan() is dereferenced right after this, as it is in LeaveClan and KickOutMemberClan, so all
  // three rely on ResetClan to leave a clan object in place.
  ResetClan();
  co_await Clan()->InitializeAsCoreUser();
  Logger::Log("Clan -->{}", Clan()->Id());
}

Task<> User::RefreshClanAsync() {
  if (!OfflineMode()) co_await ProcessBackendData_ClanAsync();
}

Task<> User::JoinClan(std::shared_ptr<SDK::Clan> clan) { return clan->Join(Transaction("JoinClan", true)); }

Task<> User::LeaveClan() {
  if (!Clan()) ResetClan();
  return Clan()->Leave(Transaction("LeaveClan", true));
}

Task<> User::KickOutMemberClan(std::string playerToKickoutId) {
  if (!Clan()) ResetClan();
  return Clan()->Kick(std::move(playerToKickoutId), Transaction("KickOutMemberClan", true));
}

Task<CloudScriptResult> User::ClaimDivisionRewards(const DivisionRewardsNotification& notification) {
  // The empty third argument is the message id: a claim that starts from a notification sends
  // none.
  return ClaimDivisionRewards(notification.group, notification.reward, {}, notification.division, notification.rank,
                              notification.previousSeasonId, Transaction("ClaimDivisionRewards"));
}

Task<CloudScriptResult> User::ClaimDivisionRewards(std::string groupId, std::string rewardId, std::string messageId,
                                                   std::int32_t division, std::int32_t rank, std::string seasonId,
                                                   Transaction transaction) {
  // The backend gets only the group, the message id and the transaction. Reward, division, rank
  // and season serve the analytics event below and have no influence on what is claimed.
  CloudScriptResult result = co_await Backend().ClaimDivisionRewards(groupId, messageId, transaction);
  if (result.Succeeded()) {
    const DivisionDefinition* definition = m_core.GameData()->divisions.definitions.Find(division);
    // A division that the game data does not know is still reported, with an empty Value as its
    // name.
    Value name = definition ? definition->name : Value();
    Analytics::SendDiveEvent(Analytics::EventTag::Division_reward_claimed,
                             Value::Map({{"chest", rewardId}, {"name", name}, {"rank", rank}, {"seasonId", seasonId}}));
  }
  co_return result;
}

Task<std::vector<DivisionGroupRank>> User::GetPlayerDivisionGroupLeaderBoard() {
  // Without a group there is nothing to ask for, and the backend is not called.
  if (Division().GroupId().empty()) co_return Division::Ranking();
  auto result = co_await Backend().GetDivisionGroupLeaderboard(
      PlayFabId(), Division().DivisionId(), Division().GroupId(), Transaction("GetPlayerDivisionGroupLeaderBoard"));
  // A failed request and an answer without data both give an empty ranking, the same as having no
  // group.
  co_return (result.success && result.data) ? *result.data : Division::Ranking();
}

}  // namespace Kalvon::SDK
