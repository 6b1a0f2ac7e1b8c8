/*
 * Serves the clan channels: it ties a link to a user, stores messages, reads them back and passes
 * new ones on. Connect enters the link into m_users, and HandleForUser looks it up there before
 * the other requests, except Disconnect. Posting writes a row and notifies nobody;
 * DeliverNewMessages later reads the rows above m_lastDelivered and sends them to the links that
 * have entered the channel. Membership is checked again at that point, since a player may have
 * left his clan in the meantime.
 */
#include "server/chat.h"

#include "platform/base/clock.h"
#include "platform/base/text.h"
#include "server/clans.h"
#include "server/sessions.h"

namespace server {
namespace {

using services::ChatServiceMessage;
using services::ChatServiceUser;

constexpr std::size_t ChatPage = 20;
// The most that LoadPreviousMessages reads by age, whatever limit the client asks for; the pinned
// message may come on top.
constexpr std::int32_t LongestHistory = 1000;

// Checks nothing, so that PostClanEvent can write what a user may not. Send makes its checks
// before it comes here.
std::int64_t PostMessage(World& world, const std::string& channel, const std::string& sender,
                         const std::string& customType, const std::string& text, const std::string& data) {
  return world.db.Insert(
      "INSERT INTO chat_messages (channel, sender, custom_type, text, data, created) VALUES (?, ?, ?, ?, ?, ?)",
      {channel, sender, customType, text, data, base::UtcNow()});
}

// Made for one reader, since senderBlocked depends on whom he has blocked. A blocked sender's
// message is still delivered, with the flag set. An empty sender marks a message of the service.
ChatServiceMessage MessageFor(World& world, const std::string& reader, const Value& row) {
  std::string sender = Text(row["sender"]);
  return {
      .kind = sender.empty() ? services::ChatMessageKind::Service : services::ChatMessageKind::User,
      .id = Number(row["id"]),
      .created = Number(row["created"]),
      .customType = Text(row["custom_type"]),
      .data = Text(row["data"]),
      .text = Text(row["text"]),
      .senderId = sender,
      .senderBlocked = world.db.Has("SELECT 1 FROM chat_blocks WHERE player = ? AND blocked = ?", {reader, sender})};
}

// A channel's name is the id of its clan, so this asks whether the player belongs to that clan.
void FailUnlessMember(Call& call, const std::string& channel) {
  if (!IsMember(call.world, channel, call.playerId)) Fail(ErrorCode::WrongState, "Not a member of this channel");
}

// Every client believes "System" and "Admin". Only letters are taken,
// since " system" or "5" might be read as one of them.
void CheckCustomType(Call& call, const std::string& channel, const std::string& customType) {
  CheckText("customType", customType);
  // Compared in lower case, so "SYSTEM" is refused to everybody and "aDmin" to all but the clan's
  // administrators. The type is stored as it was sent.
  std::string type = base::ToLower(customType);
  if (!std::ranges::all_of(type, [](char letter) { return letter >= 'a' && letter <= 'z'; })) {
    RefuseArgument("customType");
  }
  if (type == "system" || (type == "admin" && !IsAdministrator(call.world, channel, call.playerId))) {
    Fail(ErrorCode::WrongState, "You may not send a message of this type");
  }
}

// A player sees his own clan's channel at most, and that only if the keyword occurs in its id.
std::vector<std::string> ListOpenChannels(Call& call, const std::string& keyword) {
  std::string clan = ClanOf(call.world, call.playerId);
  if (clan.empty() || clan.find(keyword) == std::string::npos) return {};
  return {clan};
}

// Creates nothing: a clan's channel needs no row of its own, so a member just gets the name back.
std::string CreateOpenChannel(Call& call, const std::string& name) {
  FailUnlessMember(call, name);
  return name;
}

// The newest ones, and with them always the one that the leader has pinned.
std::vector<ChatServiceMessage> LoadPreviousMessages(Call& call, const std::string& channel, std::int32_t limit,
                                                     bool reverse) {
  FailUnlessMember(call, channel);
  // SQLite takes a negative LIMIT as no limit at all, which would get round LongestHistory.
  if (limit < 0) RefuseArgument("limit");
  std::vector<ChatServiceMessage> messages;
  // The pinned message is the newest of type "Admin". With ids 1 to 5, a limit of 2 and 1 pinned,
  // the rows are 5, 4 and 1. A pinned message among the newest still comes once, and without one
  // max(id) is null and matches nothing.
  for (const Value& row :
       call.db.Rows("SELECT * FROM chat_messages WHERE id IN "
                    "(SELECT id FROM chat_messages WHERE channel = ?1 ORDER BY id DESC LIMIT ?2) OR id = "
                    "(SELECT max(id) FROM chat_messages WHERE channel = ?1 AND custom_type = 'Admin') ORDER BY id DESC",
                    {channel, std::min(limit, LongestHistory)})) {
    messages.push_back(MessageFor(call.world, call.playerId, row));
  }
  // The query gives the newest first, which is the order for reverse; otherwise the oldest comes
  // first.
  if (!reverse) std::ranges::reverse(messages);
  return messages;
}

// Blocking the same user again is no error, and neither is unblocking one who was not blocked.
Nothing BlockUser(Call& call, const std::string& userId) {
  if (userId == call.playerId) RefuseArgument("userId");
  if (!call.world.Exists(userId)) Fail(ErrorCode::NotFound, "There is no such user");
  call.db.Run("INSERT OR IGNORE INTO chat_blocks (player, blocked) VALUES (?, ?)", {call.playerId, userId});
  return {};
}

Nothing UnblockUser(Call& call, const std::string& userId) {
  call.db.Run("DELETE FROM chat_blocks WHERE player = ? AND blocked = ?", {call.playerId, userId});
  return {};
}

// Connect accepts tokens of the kind Chat, which are issued here.
Reply GetChatAccessToken(Call& call, const Arguments&) {
  return ReplyWith({{"token", IssueToken(call.world, TokenKind::Chat, call.playerId)}});
}

}  // namespace

// The empty sender makes it a service message, which DeliverNewMessages also sends to the link
// whose request caused it.
void PostClanEvent(World& world, const std::string& clan, ClanEvent event, const std::string& player) {
  Value text = Value::Map({{"Type", static_cast<int>(event)}, {"PlayFabId", player}, {"Message", ""}});
  PostMessage(world, clan, "", "System", base::WriteJson(text), "");
}

// Starts after the newest stored message, so that a restart does not send the old ones again.
// Clients get those through LoadPreviousMessages.
Chat::Chat(World& world, services::IHubLinks& links)
    : m_world(world), m_links(links), m_lastDelivered(Number(world.db.Cell("SELECT max(id) FROM chat_messages"))) {}

// After Connect the link stands for the user.
template <class Operation, class Handler>
Route Chat::HandleForUser(const Operation& operation, Handler handler) {
  Route route = Handle(operation, handler);
  route.serve = [this, serve = route.serve](Call& call, const Value& arguments) {
    auto user = m_users.find(call.link);
    if (user == m_users.end()) Fail(ErrorCode::NotAuthenticated, "The chat is not connected");
    call.playerId = user->second.player;
    FailIfBanned(m_world, call.playerId);
    return serve(call, arguments);
  };
  return route;
}

Routes Chat::MakeRoutes() {
  auto disconnect = [this](Call& call) {
    LinkClosed(call.link);
    return Nothing();
  };
  // A link listens to one channel at a time: entering another replaces the first.
  auto enter = [this](Call& call, const std::string& name) {
    FailUnlessMember(call, name);
    m_users.at(call.link).channel = name;
    return Nothing();
  };
  // Leaving a channel other than the entered one changes nothing, so a late exit cannot undo a
  // newer enter.
  auto exit = [this](Call& call, const std::string& name) {
    if (User& user = m_users.at(call.link); user.channel == name) user.channel.clear();
    return Nothing();
  };
  return {Handle(op::chat::Connect, std::bind_front(&Chat::Connect, this)),
          Handle(op::chat::Disconnect, disconnect),
          HandleForUser(op::chat::ListOpenChannels, ListOpenChannels),
          HandleForUser(op::chat::CreateOpenChannel, CreateOpenChannel),
          HandleForUser(op::chat::EnterChannel, enter),
          HandleForUser(op::chat::ExitChannel, exit),
          HandleForUser(op::chat::SendUserMessage, std::bind_front(&Chat::Send, this)),
          HandleForUser(op::chat::LoadPreviousMessages, LoadPreviousMessages),
          HandleForUser(op::chat::ListParticipants, std::bind_front(&Chat::Participants, this)),
          HandleForUser(op::chat::ListBlockedUsers, std::bind_front(&Chat::BlockedUsers, this)),
          HandleForUser(op::chat::BlockUser, BlockUser),
          HandleForUser(op::chat::UnblockUser, UnblockUser)};
}

NamedRequests Chat::Requests() { return {{"GetChatAccessToken", NamedRequest::Function, GetChatAccessToken}}; }

// Rows go out in the order of their ids, and m_lastDelivered moves on even if nobody listens, so
// none is looked at twice.
void Chat::DeliverNewMessages(services::LinkId from) {
  for (const Value& row : m_world.db.Rows("SELECT * FROM chat_messages WHERE id > ? ORDER BY id", {m_lastDelivered})) {
    m_lastDelivered = Number(row["id"]);
    std::string channel = Text(row["channel"]);
    for (auto& [link, user] : m_users) {
      if (user.channel != channel) continue;
      if (!IsMember(m_world, channel, user.player)) {
        // From now on the link gets nothing from this channel until it enters one again.
        user.channel.clear();  // this is the message about his leaving
      } else if (link != from || Text(row["sender"]).empty()) {
        m_links.Notify(link, services::Service::Chat, op::chat::Message.name,
                       op::chat::Message.Pack(channel, MessageFor(m_world, user.player, row)));
      }
    }
  }
}

ChatServiceUser Chat::Connect(Call& call, const std::string& userId, const std::string& accessToken) {
  if (OwnerOfToken(m_world, TokenKind::Chat, accessToken) != userId) {
    Fail(ErrorCode::InvalidCredentials, "The token is not this user's");
  }
  FailIfBanned(m_world, userId);
  // Connecting again as the same user keeps the entered channel; another user on the link starts
  // without one.
  if (User& user = m_users[call.link]; user.player != userId) user = {userId, ""};
  m_world.SpeaksFor(call.link, userId);
  return Describe(userId);
}

ChatServiceMessage Chat::Send(Call& call, const std::string& channel, const std::string& text, const std::string& data,
                              const std::string& customType) {
  FailUnlessMember(call, channel);
  // Membership is not enough: the link must have entered the channel that it writes to.
  if (m_users.at(call.link).channel != channel) Fail(ErrorCode::WrongState, "The channel has not been entered");
  CheckText("text", text, LongText);
  CheckText("data", data, LongText);
  CheckCustomType(call, channel, customType);
  if (m_world.content.HasBlockedWord(text) || m_world.content.HasBlockedWord(data)) {
    Fail(ErrorCode::InvalidArguments,
         "The message was stopped by the profanity filter");  // the screen looks for the words
  }
  std::int64_t id = PostMessage(m_world, channel, call.playerId, customType, text, data);
  // Read back from the database, so that the sender sees the same id and time as the other
  // listeners.
  return MessageFor(m_world, call.playerId, call.db.Row("SELECT * FROM chat_messages WHERE id = ?", {id}));
}

// Lists players who have the channel open, not the whole clan. The set counts a player with two
// links once, and no more than ChatPage are taken.
std::vector<ChatServiceUser> Chat::Participants(Call& call, const std::string& channel) const {
  FailUnlessMember(call, channel);
  std::set<std::string> players;
  for (const auto& [link, user] : m_users) {
    if (user.channel == channel && players.size() < ChatPage) players.insert(user.player);
  }
  std::vector<ChatServiceUser> participants;
  for (const std::string& player : players) participants.push_back(Describe(player));
  return participants;
}

std::vector<ChatServiceUser> Chat::BlockedUsers(Call& call) const {
  std::vector<ChatServiceUser> blocked;
  for (const Value& row : call.db.Rows("SELECT blocked FROM chat_blocks WHERE player = ? LIMIT ?",
                                       {call.playerId, std::int64_t{ChatPage}})) {
    blocked.push_back(Describe(Text(row["blocked"])));
  }
  return blocked;
}

// Online means that at least one link is connected to the chat, in whatever channel.
ChatServiceUser Chat::Describe(const std::string& player) const {
  bool online = std::ranges::any_of(m_users, [&](const auto& user) { return user.second.player == player; });
  return {.id = player,
          .nickname = Text(m_world.db.Cell("SELECT alias FROM players WHERE id = ?", {player})),
          .connection = online ? services::ChatConnection::Online : services::ChatConnection::Offline,
          .lastSeen = m_world.LastConnection(player)};
}

}  // namespace server
