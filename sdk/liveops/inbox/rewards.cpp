/*
 * Builds a lookup by message id from the profile's inbox rewards, which the admin reward asks
 * before it sends a claim.
 */
#include "sdk/liveops/inbox/rewards.h"

#include "sdk/gamedata/saturate.h"

namespace Kalvon::SDK {

Rewards::InboxReward::InboxReward(const Value& record) {
  Read(record, "inboxMessageId", messageId, EOnNotFound::LogError);
  Read(record, "inboxType", messageType, EOnNotFound::Warning);
  Read(record, "claimed", claimed, EOnNotFound::Warning);
  Read(record, "rewardId", rewardId, EOnNotFound::Nothing);
  for (const Value& currency : record["currency"].Items()) {
    std::string id;
    std::int32_t quantity = 0;
    // Without an id there is no key to add to, so the entry is skipped; one without a quantity
    // adds 0.
    if (!Read(currency, "itemId", id, EOnNotFound::LogError)) continue;
    Read(currency, "quantity", quantity, EOnNotFound::LogError);
    if (currencies.contains(id)) {
      Logger::LogWarning("Duplicate use of id: {} in reward currencies. values will be added", id);
    }
    // The sum is made in 64 bits so that it cannot wrap before Saturate narrows it. Entries of 50
    // and 70 for one id give 120.
    currencies[id] = Saturate(std::int64_t{currencies[id]} + quantity);
  }
}

Rewards::Rewards(const Value& rewards) {
  for (const Value& record : rewards["inboxRewards"].Items()) {
    const InboxReward reward(record);
    // Records without an id are passed over silently, as InboxReward has logged them. For a
    // repeated id emplace changes nothing, so the first record stays.
    if (reward.messageId.empty() || m_inboxRewards.emplace(reward.messageId, reward).second) continue;
    Logger::LogWarning("Reward for message id: {} found multiple times in profile. keeping first only",
                       reward.messageId);
  }
}

const Rewards::InboxReward* Rewards::Find(std::string_view messageId) const {
  auto found = m_inboxRewards.find(messageId);
  return found == m_inboxRewards.end() ? nullptr : &found->second;
}

bool Rewards::IsInboxRewardClaimed(std::string_view messageId) const {
  const InboxReward* reward = Find(messageId);
  // A message without a record counts as not claimed.
  return reward && reward->claimed;
}

}  // namespace Kalvon::SDK
