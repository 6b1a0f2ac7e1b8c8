/*
 * Fetches the player's messages and keeps the set of unread ids in step with the tracker's badges.
 * The two arrive by separate ways: UpdateMessages fills the list and NotificationsUpdated the
 * unread set, so either can name a message that the other lacks. Clearing works on the badges and
 * changes the unread set only when the tracker reports again.
 */
#include "sdk/liveops/inbox/inbox.h"

#include "platform/base/task_tools.h"
#include "sdk/analytics/analytics.h"
#include "sdk/backend/backend_client.h"
#include "sdk/core/core.h"
#include "sdk/liveops/inbox/auto_claims.h"
#include "sdk/liveops/inbox/inbox_message_reader.h"
#include "sdk/liveops/inbox/rewards.h"
#include "sdk/liveops/notifications/notification_tracker.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

constexpr int MostParallelClears = 25;

}  // namespace

void Inbox::RegisterEvents() {
  m_core.NotificationTracker()->NotificationsUpdatedEvent.Add(*this, [this] { NotificationsUpdated(); });
}

Task<> Inbox::UpdateMessages() {
  if (!m_update || m_update->Done()) m_update = FetchMessages();
  return *m_update;
}

Task<> Inbox::FetchMessages() {
  const Transaction transaction("Inbox.UpdateMessages");
  const RequestResult<> answer = co_await m_core.BackendClient()->GetInboxMessages(transaction);
  // Cleared only after the answer, so the old messages stay visible during the request. The list
  // then grows one message at a time and can be seen partly filled while a message is being read.
  m_messages.clear();
  m_hasUpdateFailed = !answer.success;
  if (!answer.success || !answer.data) co_return;

  // One reader serves the whole update, so that players and clans named by several messages are
  // fetched once.
  InboxMessageReader reader(m_core);
  for (const Value& entry : answer.data->Items()) {
    try {
      InboxMessage message = co_await reader.ReadMessage(entry);
      ReportDivisionReward(message);
      m_messages.push_back(std::make_shared<InboxMessage>(std::move(message)));
    } catch (const std::exception&) {
      Logger::LogException(std::current_exception(), "Skipping an inbox message that cannot be read");
    }
  }
}

void Inbox::ReportDivisionReward(const InboxMessage& message) {
  const auto* reward = dynamic_cast<const DivisionInboxMessageReward*>(message.rewardContent.get());
  // The set outlives the updates: a message fetched again is not reported a second time.
  if (reward && m_reportedIds.insert(message.id).second) Analytics::SendDivisionInboxMessageReward(*reward);
}

std::shared_ptr<const InboxMessage> Inbox::GetMessage(int index) const {
  // A negative index becomes a huge unsigned number here, which at() refuses like any other beyond
  // the end.
  return m_messages.at(static_cast<std::size_t>(index));
}

bool Inbox::IsUnread(const InboxMessage* message) const { return message && m_unreadIds.contains(message->id); }

void Inbox::NotificationsUpdated() {
  std::set<std::string> unread;
  for (const auto& badge : m_core.NotificationTracker()->GetNotifications<NewInboxNotification>()) {
    unread.insert(badge->messageID);
  }
  if (unread == m_unreadIds) return;
  m_unreadIds = std::move(unread);
  UnreadInboxUpdated.Raise();
}

// It is claimed without an event, so its badge names none.
bool Inbox::HoldsSeasonReward(std::string_view messageId) const {
  const auto message = std::ranges::find(m_messages, messageId, [](const auto& each) { return each->id; });
  // Knows only the messages fetched last; for any other the answer is no.
  if (message == m_messages.end()) return false;
  const auto* reward = dynamic_cast<const DivisionInboxMessageReward*>((*message)->rewardContent.get());
  return reward && !reward->claimed;
}

Task<> Inbox::ClearAllUnread(bool keepUnclaimed) {
  base::ParallelTasks<> clears;
  const auto badges = m_core.NotificationTracker()->GetNotifications<NewInboxNotification>();
  for (const auto& badge : badges) {
    const bool isClaimed = m_core.User()->Rewards().IsInboxRewardClaimed(badge->messageID);
    // Without keepUnclaimed, unclaimed rewards do not hold a badge back, except for an auto claim
    // that is still open, which the next case keeps either way.
    if (keepUnclaimed && !isClaimed && (!badge->claimEvent.empty() || HoldsSeasonReward(badge->messageID))) {
      Logger::Log("inbox notification for message id: {} contains unclaimed rewards and will not be cleared",
                  badge->messageID);
    } else if (badge->autoClaim && !isClaimed) {
      Logger::LogWarning("Cant clear inbox notification for message id: {} autoclaim has not completed",
                         badge->messageID);
    } else {
      const std::function<Task<>()> clear = [badge] { return badge->ClearAsync(); };
      co_await base::AddParallel(clears, clear, MostParallelClears);
    }
  }
  // Ends only when the clears that were started have ended.
  for (const Task<>& clear : clears) co_await clear;
}

Task<> Inbox::ClearUnread(std::string messageId) {
  for (const auto& badge : m_core.NotificationTracker()->GetNotifications<NewInboxNotification>()) {
    if (badge->messageID == messageId) co_await badge->ClearAsync();
  }
}

}  // namespace Kalvon::SDK
