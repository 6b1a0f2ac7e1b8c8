/*
 * Reads the two kinds of badge whose rewards can be claimed without the player, and runs those
 * claims. Once a badge is created, AfterCreated hands it to AutoClaims, where the matching Start
 * wraps the right backend call in a function and Claim repeats it. The claims run detached;
 * m_running, keyed by badge id, prevents a second one for the same badge while the first still
 * runs.
 */
#include "sdk/liveops/inbox/auto_claims.h"

#include "platform/base/main_queue.h"
#include "sdk/backend/backend_client.h"
#include "sdk/core/core.h"
#include "sdk/liveops/inbox/rewards.h"
#include "sdk/liveops/notifications/notification_tracker.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

// Asking again at once would get the same answer.
bool IsDefiniteRefusal(ResponseCode code) {
  using enum ResponseCode;
  return code == BAD_REQUEST || code == NOT_FOUND || code == NOT_ALLOWED || code == NOT_ACCEPTABLE;
}

}  // namespace

NewInboxNotification::NewInboxNotification(const Value& entry) : BackendNotification(entry) {
  if (!Read(Payload(), "inboxId", messageID, EOnNotFound::Nothing)) {
    Logger::LogWarning("Couldn't get message id from new inbox message notification");
  }
  // Read first as text, so that the warning can show a type that the enum does not know;
  // messageType then stays UNKNOWN.
  if (std::string type; !Read(Payload(), "type", type, EOnNotFound::Nothing)) {
    Logger::LogWarning("Couldn't get message type from new inbox message notification");
  } else if (!Read(Payload(), "type", messageType, EOnNotFound::Nothing)) {
    Logger::LogWarning("Unrecognized inbox message type \"{}\" in badge", type);
  }
  Read(Payload(), "autoClaim", autoClaim, EOnNotFound::Nothing);
  Read(Payload(), "claimEvent", claimEvent, EOnNotFound::Nothing);
  SetType(TypeName);
  SetID(messageID);
}

void NewInboxNotification::AfterCreated() {
  if (autoClaim) Core::Instance()->NotificationTracker()->AutoClaims().Start(*this);
}

AutoClaimReward::AutoClaimReward(const Value& entry) : BackendNotification(entry) {
  Read(Payload(), "rewardId", rewardId, EOnNotFound::LogError);
  Read(Payload(), "claimEvent", claimEvent, EOnNotFound::LogError);
  SetType(TypeName);
  SetID(TypeName + rewardId + claimEvent);
}

void AutoClaimReward::AfterCreated() {
  // shared_from_this works only once a shared_ptr owns the object, so this cannot be done in the
  // constructor.
  Core::Instance()->NotificationTracker()->AutoClaims().Start(
      std::static_pointer_cast<AutoClaimReward>(shared_from_this()));
}

void AutoClaims::Start(const NewInboxNotification& badge) {
  if (badge.claimEvent.empty()) {
    Logger::LogError("Inbox message notification marked for autoClaim lacks claimEvent. cannot be claimed");
    return;
  }
  if (m_core.User()->Rewards().IsInboxRewardClaimed(badge.messageID)) return;
  // The two texts are copied, as the badge may be gone when a later try runs.
  auto request = [this, event = badge.claimEvent, id = badge.messageID](Transaction transaction) {
    return m_core.BackendClient()->ClaimItemInbox(event, id, "", false, std::move(transaction));
  };
  base::Detach(Claim(badge.ID(), "InboxAutoClaimReward", request, nullptr));
}

void AutoClaims::Start(std::shared_ptr<AutoClaimReward> badge) {
  auto request = [this, badge](Transaction transaction) {
    return m_core.BackendClient()->ClaimItemInboxReward(badge->claimEvent, badge->rewardId, std::move(transaction));
  };
  base::Detach(Claim(badge->ID(), "AutoClaimReward", request, badge));
}

Task<> AutoClaims::Claim(std::string badgeId, const char* source, Request request, NotificationPtr toClear) {
  if (!m_running.insert(badgeId).second) co_return;
  // Frees the id however the claim ends, so a later Start for the badge can claim anew.
  base::OnExit ended([&] { m_running.erase(badgeId); });

  User& user = *m_core.User();
  const std::string player = user.PlayFabId();  // a reward is not claimed for whoever signs in after him
  for (std::int32_t tries = 1; user.PlayFabId() == player; ++tries) {
    const Transaction transaction(source);
    const std::optional<ItemCollectionResult> result = co_await request(transaction);
    // Another player may have signed in during the request; the result is then dropped, with no
    // items reported and no badge cleared.
    if (user.PlayFabId() != player) break;

    const ResponseCode code = result ? result->code : ResponseCode::SERVICE_ERROR;
    // A conflict ends the claim and clears the badge as a success does, but brings no items.
    if (IsSuccess(code) || code == ResponseCode::CONFLICT) {
      if (toClear) base::Detach(toClear->ClearAsync());
      if (code == ResponseCode::SUCCESS) m_core.OnItemsReceived(result->collection, source);
      break;
    }
    if (IsDefiniteRefusal(code)) {
      Logger::LogError("The claim of notification {} was refused: {}", badgeId, NameOf(code));
      break;
    }
    // Everything else, also no result at all, is tried again without a limit, after a delay
    // calculated from the number of tries.
    co_await base::MainQueue::Delay(BackendClient::CalculateRetryDelayMs(tries));
  }
}

}  // namespace Kalvon::SDK
