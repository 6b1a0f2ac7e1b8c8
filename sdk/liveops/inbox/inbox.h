#pragma once
// The messages that the backend keeps for the player. Which of them are unread, the tracker's badges tell.

#include <optional>
#include <set>
#include <string>
#include <vector>

#include "platform/base/event.h"
#include "platform/base/task.h"

namespace Kalvon::SDK {

class Core;
struct InboxMessage;

class Inbox : public base::Lifetime {
 public:
  explicit Inbox(Core& core) : m_core(core) {}
  ~Inbox() { EndLifetime(); }

  void RegisterEvents();  // once, when the tracker exists

  // Fetches all messages anew; a failure leaves none. Who asks while an update runs waits for that one.
  base::Task<> UpdateMessages();
  bool HasUpdateFailed() const { return m_hasUpdateFailed; }  // the last one
  int GetMessageCount() const { return static_cast<int>(m_messages.size()); }
  std::shared_ptr<const InboxMessage> GetMessage(int index) const;  // an exception outside the list

  bool IsUnread(const InboxMessage* message) const;
  int GetUnreadCount() const { return static_cast<int>(m_unreadIds.size()); }
  base::Task<> ClearAllUnread(bool keepUnclaimed);
  base::Task<> ClearUnread(std::string messageId);
  base::Event<> UnreadInboxUpdated;

 private:
  base::Task<> FetchMessages();
  void ReportDivisionReward(const InboxMessage& message);
  void NotificationsUpdated();
  bool HoldsSeasonReward(std::string_view messageId) const;

  Core& m_core;
  std::vector<std::shared_ptr<const InboxMessage>> m_messages;
  std::set<std::string> m_unreadIds;
  std::set<std::string> m_reportedIds;
  std::optional<base::Task<>> m_update;
  bool m_hasUpdateFailed = false;
};

}  // namespace Kalvon::SDK
