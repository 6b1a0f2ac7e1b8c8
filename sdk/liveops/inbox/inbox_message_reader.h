#pragma once
// Makes messages of what the backend sends. It serves one update of the inbox, and looks each sender up once.

#include "sdk/liveops/inbox/inbox_message.h"

namespace Kalvon::SDK {

class Clan;
class PublicUser;

class InboxMessageReader : public base::Lifetime {
 public:
  explicit InboxMessageReader(Core& core);
  ~InboxMessageReader() { EndLifetime(); }

  // A missing key is logged and leaves its field empty; what is no message at all is an exception.
  base::Task<InboxMessage> ReadMessage(Value entry);

 private:
  std::vector<InboxMessageText> DefaultTexts(InboxMessageType type) const;
  std::vector<InboxMessageText> OperatorTexts(InboxMessageType type, const Value& payload) const;
  void FillAdminMessage(InboxMessage& message) const;
  base::Task<InboxMessage> FillFriendAddedMessage(InboxMessage message);
  base::Task<InboxMessage> FillClanMessage(InboxMessage message, InboxMessageType type);

  base::Task<std::shared_ptr<PublicUser>> GetUser(std::string playerId);  // empty when he could not be loaded
  base::Task<std::shared_ptr<Clan>> GetClan(std::string clanId);          // null when there is none

  Core& m_core;
  const InboxGameData& m_defaults;
  std::map<std::string, std::shared_ptr<PublicUser>> m_users;
  std::map<std::string, std::shared_ptr<Clan>> m_clans;
};

}  // namespace Kalvon::SDK
