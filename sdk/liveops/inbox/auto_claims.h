#pragma once
// Rewards that are claimed without the player, and the two badges that announce them.

#include <functional>
#include <set>

#include "sdk/gamedata/inbox_defaults.h"
#include "sdk/gamedata/items.h"
#include "sdk/liveops/notifications/notification.h"

namespace Kalvon::SDK {

class Core;
struct Transaction;

// An unread message, under the message's id. The inbox clears it.
struct NewInboxNotification : BackendNotification {
  static constexpr const char* TypeName = "INBOX_NEW_MESSAGE";

  explicit NewInboxNotification(const Value& entry);
  void AfterCreated() override;

  std::string messageID;
  InboxMessageType messageType = InboxMessageType::UNKNOWN;
  bool autoClaim = false;
  std::string claimEvent;  // empty: the message has nothing to claim
};

// A gift of the customer support. It clears itself once it is claimed.
struct AutoClaimReward : BackendNotification {
  static constexpr const char* TypeName = "AUTO_CLAIM_CS_REWARD";

  explicit AutoClaimReward(const Value& entry);
  void AfterCreated() override;

  std::string rewardId;
  std::string claimEvent;
};

// Repeats a claim until the backend has granted or refused it. Every poll lists the badge again; its claim runs once.
class AutoClaims : public base::Lifetime {
 public:
  explicit AutoClaims(Core& core) : m_core(core) {}
  ~AutoClaims() { EndLifetime(); }

  void Start(const NewInboxNotification& badge);
  void Start(std::shared_ptr<AutoClaimReward> badge);

 private:
  using Request = std::function<base::Task<std::optional<ItemCollectionResult>>(Transaction)>;
  base::Task<> Claim(std::string badgeId, const char* source, Request request, NotificationPtr toClear);

  Core& m_core;
  std::set<std::string> m_running;
};

}  // namespace Kalvon::SDK
