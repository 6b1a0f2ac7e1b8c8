#pragma once
// The profile's record of which rewards of the inbox have been claimed.

#include <map>

#include "sdk/gamedata/inbox_defaults.h"

namespace Kalvon::SDK {

class Rewards {
 public:
  struct InboxReward {
    std::string messageId;
    InboxMessageType messageType = InboxMessageType::UNKNOWN;
    bool claimed = false;
    std::string rewardId;
    std::map<std::string, std::int32_t> currencies;

    explicit InboxReward(const Value& record);
  };

  Rewards() = default;
  explicit Rewards(const Value& rewards);  // "rewards" of the profile document

  void CopyFrom(const Rewards& other) { *this = other; }
  const InboxReward* Find(std::string_view messageId) const;
  bool IsInboxRewardClaimed(std::string_view messageId) const;

 private:
  std::map<std::string, InboxReward, std::less<>> m_inboxRewards;
};

}  // namespace Kalvon::SDK
