#pragma once
// What an inbox message lets the player claim. Whatever a claim grants is also told by Core::OnItemsReceived.

#include "platform/base/task.h"
#include "sdk/gamedata/items.h"

namespace Kalvon::SDK {

class Core;

// The id is that of the message. A claim goes on when the inbox drops the message meanwhile.
class IMessageReward {
 public:
  virtual ~IMessageReward() = default;
  virtual base::Task<ItemCollectionResult> ClaimReward(std::string id) const = 0;
  virtual bool IsClaimed(std::string_view id) const = 0;

 protected:
  explicit IMessageReward(Core& core) : m_core(core) {}
  Core& m_core;
};

// Chests and currencies that the operators have chosen.
struct AdminInboxMessageReward : IMessageReward {
  AdminInboxMessageReward(Core& core, const Value& rewards, bool claimsItself);
  base::Task<ItemCollectionResult> ClaimReward(std::string id) const override;
  bool IsClaimed(std::string_view id) const override;
  std::string RewardId() const;  // the first chest; empty without one

  ItemCollection contents;
  std::string claimEvent;
  bool autoClaim = false;
};

// For the player's rank at the end of a season.
struct DivisionInboxMessageReward : IMessageReward {
  DivisionInboxMessageReward(Core& core, const Value& reward);
  base::Task<ItemCollectionResult> ClaimReward(std::string id) const override;
  bool IsClaimed(std::string_view id) const override;

  std::string groupId;
  std::string rewardId;
  std::int32_t divisionId = 0;
  std::int32_t rank = 0;
  bool claimed = false;  // when the message was fetched
  std::string newSeasonId;
  std::string previousSeasonId;
};

// For all challenges of a day. Its message goes with the claim.
struct CompletionistInboxMessageReward : IMessageReward {
  CompletionistInboxMessageReward(Core& core, const Value& reward);
  base::Task<ItemCollectionResult> ClaimReward(std::string id) const override;
  bool IsClaimed(std::string_view) const override { return false; }

  std::string rewardId;
  std::string claimEvent;
};

}  // namespace Kalvon::SDK
