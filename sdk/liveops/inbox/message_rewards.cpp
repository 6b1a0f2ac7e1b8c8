/*
 * Parses the reward part of an inbox message and claims it from the backend. The constructors read
 * the fields a claim will need; ClaimReward then copies the whole reward into one of the free
 * coroutines, which sends the request, gives a failed one an empty collection and passes granted
 * items to the core. Claim state comes from the user's profile, for division rewards also from the
 * message. The admin claim asks IsClaimed before it sends anything, while the other two send their
 * request at once.
 */
#include "sdk/liveops/inbox/message_rewards.h"

#include "sdk/backend/backend_client.h"
#include "sdk/core/core.h"
#include "sdk/liveops/inbox/rewards.h"
#include "sdk/user/persistent_data.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

// The claims take a copy of their reward and end with the core: the inbox may drop the message while they wait.

ItemCollectionResult NotGranted(ResponseCode code) { return {ItemCollection(), code}; }

Task<ItemCollectionResult> ClaimAdminReward(Core& core, AdminInboxMessageReward reward, std::string id) {
  // Both refusals happen before any request goes out. Their codes differ, so a caller can tell a
  // message that lacks its claim data from one that was claimed before.
  if (id.empty() || reward.claimEvent.empty()) {
    Logger::LogError("Id and/or ClaimEvent can't be empty!");
    co_return NotGranted(ResponseCode::BAD_REQUEST);
  }
  if (reward.IsClaimed(id)) {
    Logger::LogWarning("Reward already claimed!");
    co_return NotGranted(ResponseCode::CONFLICT);
  }
  const Transaction transaction("ClaimRewardInboxMessage");
  const auto answer =
      co_await core.BackendClient()->ClaimItemInbox(reward.claimEvent, id, reward.RewardId(), true, transaction);
  // An answer without a value becomes SERVICE_ERROR with an empty collection, so the lines below
  // handle it like any refused claim.
  const ItemCollectionResult result = answer.value_or(NotGranted(ResponseCode::SERVICE_ERROR));
  if (!result.Succeeded()) Logger::LogError("Failed to claim rewards!");
  // The items decide here, not the code: a success that grants nothing is not announced, and items
  // that come with a failure still are.
  if (!result.collection.Empty()) core.OnItemsReceived(result.collection, "InboxAdminReward");
  co_return result;
}

Task<ItemCollectionResult> ClaimDivisionReward(Core& core, DivisionInboxMessageReward reward, std::string id) {
  const Transaction transaction("InboxClaimDivisionRewards");
  const CloudScriptResult answer = co_await core.User()->ClaimDivisionRewards(
      reward.groupId, reward.rewardId, id, reward.divisionId, reward.rank, reward.previousSeasonId, transaction);
  // On failure the response is not read, and the script's own code goes back to the caller.
  if (!answer.Succeeded()) co_return NotGranted(answer.code);
  const ItemCollectionResult result{ItemCollection(answer.response["payload"]["rewards"]), answer.code};
  core.OnItemsReceived(result.collection, "InboxDivisionReward");
  co_return result;
}

Task<ItemCollectionResult> ClaimCompletionistReward(Core& core, CompletionistInboxMessageReward reward,
                                                    std::string id) {
  const Transaction transaction("InboxClaimCompletionistReward");
  const Value parameters = Value::Map({{"rewardId", reward.rewardId}, {"inboxMessageId", id}});
  const auto answer = co_await core.BackendClient()->ClaimItem(reward.claimEvent, transaction, parameters);
  const ItemCollectionResult result = answer.value_or(NotGranted(ResponseCode::SERVICE_ERROR));
  // Success alone decides here, so a granted but empty collection is announced too.
  if (result.Succeeded()) core.OnItemsReceived(result.collection, "InboxCompletionistReward");
  co_return result;
}

void AddCurrencies(const Value& currencies, ItemCollection& contents) {
  for (const Value& currency : currencies.Items()) {
    Item item{.type = "currency", .id = base::TextOf(currency["itemId"])};
    if (item.id.empty()) {
      // An entry without an id is dropped, but one without a quantity is still added after its
      // warning.
      Logger::LogWarning("Admin message currencies contains element with no id");
      continue;
    }
    Read(currency, "quantity", item.amount, EOnNotFound::Warning);
    contents.AddItem(std::move(item));
  }
}

}  // namespace

// All entries are merged into one contents list and one claimEvent, because the message is claimed
// with a single request. The first event that is not empty wins: with "", "A" and "B" in turn, "A"
// is kept and "B" is logged. The items of the "B" entry stay in contents all the same.
AdminInboxMessageReward::AdminInboxMessageReward(Core& core, const Value& rewards, bool claimsItself)
    : IMessageReward(core), autoClaim(claimsItself) {
  if (rewards.Items().empty()) Logger::LogError("Cant load rewards from empty or null list");
  for (const Value& reward : rewards.Items()) {
    // A chest is optional, since an entry may hold currencies only, so its absence is not logged.
    if (std::string chest; Read(reward, "rewardId", chest, EOnNotFound::Nothing)) contents.AddItem({"chest", chest, 1});
    AddCurrencies(reward["currency"], contents);
    const std::string event = base::TextOf(reward["claimEvent"]);
    if (claimEvent.empty()) {
      claimEvent = event;
    } else if (event != claimEvent) {
      Logger::LogError("Conflicting definitions for ClaimEvent on admin message rewards. ignoring: {} keeping: {}",
                       event, claimEvent);
    }
  }
}

Task<ItemCollectionResult> AdminInboxMessageReward::ClaimReward(std::string id) const {
  return ClaimAdminReward(m_core, *this, std::move(id));
}

// The profile is asked at each call, so the result follows the profile and not the state at the
// time the message was read.
bool AdminInboxMessageReward::IsClaimed(std::string_view id) const {
  return m_core.User()->Rewards().IsInboxRewardClaimed(id);
}

std::string AdminInboxMessageReward::RewardId() const {
  // Contents keep the order of the rewards list, so with chests "c1" and "c2" the claim names
  // "c1".
  auto chest = std::ranges::find(contents.Items(), "chest", &Item::type);
  return chest == contents.Items().end() ? "" : chest->id;
}

DivisionInboxMessageReward::DivisionInboxMessageReward(Core& core, const Value& reward) : IMessageReward(core) {
  // A missing key costs a warning and no more: the field keeps its default, 0 or empty, and the
  // reward is still built.
  auto read = [&](std::string_view key, auto& to, std::string_view name) {
    if (!Read(reward, key, to, EOnNotFound::Nothing)) {
      Logger::LogWarning("Division inbox message reward lacks {}", name);
    }
  };
  read("groupId", groupId, "group");
  read("rewardId", rewardId, "reward id");
  read("divisionId", divisionId, "division");
  read("rank", rank, "rank");
  read("newSeasonId", newSeasonId, "SeasonId");
  read("previousSeasonId", previousSeasonId, "previousSeasonId");
  // Read apart from the others because a missing flag is normal; it stays false without a warning.
  Read(reward, "claimed", claimed, EOnNotFound::Nothing);
}

Task<ItemCollectionResult> DivisionInboxMessageReward::ClaimReward(std::string id) const {
  return ClaimDivisionReward(m_core, *this, std::move(id));
}

// Either source is enough. The flag is fixed when the message is fetched, so a reward claimed
// later is recognised by the profile's pending entry, which is keyed by the message id.
bool DivisionInboxMessageReward::IsClaimed(std::string_view id) const {
  const auto& rewards = m_core.User()->CurrentPersistentData()->divisionUserData.divisionPendingRewards;
  const auto pending = rewards.find(std::string(id));
  return claimed || (pending != rewards.end() && pending->second.claimed);
}

CompletionistInboxMessageReward::CompletionistInboxMessageReward(Core& core, const Value& reward)
    : IMessageReward(core) {
  // The claim sends both values, so a missing one is logged as an error and not just as a warning.
  Read(reward, "rewardId", rewardId, EOnNotFound::LogError);
  Read(reward, "claimEvent", claimEvent, EOnNotFound::LogError);
}

Task<ItemCollectionResult> CompletionistInboxMessageReward::ClaimReward(std::string id) const {
  return ClaimCompletionistReward(m_core, *this, std::move(id));
}

}  // namespace Kalvon::SDK
