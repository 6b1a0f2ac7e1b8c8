#pragma once
// The plain forms of the messages that carry a reward. The game's own are in inbox_rewards.h.

#include "client/screens/news/inbox_message.h"
#include "client/ui/common/ui_items.h"

namespace Kalvon::ZarnVorda {

// What the customer support has given: every item under "currency" in the payload's "rewards".
std::vector<base::Value> SupportRewardItems(const SDK::InboxMessage& message);

// One label for each currency of the game, in its order.
class InboxCSMessageUI : public InboxMessageUI {
  DECLARE_FIELDS();

 public:
  Task<> SetMessage(Message message) override;

 private:
  std::vector<Ref<Text>> m_currencies;
};

// It tells the player when he has claimed the reward before.
class InboxRewardMessageUI : public InboxMessageUI {
  DECLARE_FIELDS();

 public:
  Task<SDK::ItemCollectionResult> ClaimReward() override;

 protected:
  void ShowChest(const std::string& asset);

 private:
  Ref<Image> m_rewardImage;
  std::string m_alreadyClaimedKey;
};

class InboxMessageUIAdmin : public InboxRewardMessageUI {
  DECLARE_FIELDS();

 public:
  Task<> SetMessage(Message message) override;

 private:
  void AddRewardItem(SDK::Item item);

  Ref<Text> m_rewardName;
  Ref<Object> m_rewardContainer;
  Ref<UIBaseRewardItem> m_rewardPrefab;
};

class InboxMessageCompletionist : public InboxRewardMessageUI {
  DECLARE_FIELDS();

 public:
  static constexpr char kChallengeDefinitionId[] = "completionist";

  Task<> SetMessage(Message message) override;

 private:
  Ref<Text> m_rewardName;
};

class InboxMessageDivision : public InboxRewardMessageUI {
  DECLARE_FIELDS();

 public:
  Task<> SetMessage(Message message) override;
};

}  // namespace Kalvon::ZarnVorda
