/*
 * Sends chat requests over the hub connection and remembers enough of the session to restore it on
 * a new link. Successful answers to Connect and EnterChannel fill the session; Resume replays it
 * and asks for the messages of the gap. Those and the live notices both end in Deliver, which
 * notes the message as seen and posts it to the handlers on the main queue. Disconnect empties the
 * session and raises a counter, by which late answers are recognised.
 */
#include "platform/services/chat_client.h"

#include <algorithm>
#include <map>

#include "platform/base/main_queue.h"
#include "platform/services/hub_connection.h"
#include "platform/services/listeners.h"

namespace services {
namespace {

// For each channel. Of 70 messages missed in one gap, no more than 50 are asked for.
constexpr std::int32_t kMostMissedMessages = 50;

class ChatClient final : public IChatClient, public base::Lifetime {
 public:
  // A link that comes up before anybody has connected finds an empty session, and Resume sends
  // nothing.
  explicit ChatClient(HubConnection& connection) : m_connection(connection) {
    connection.linked.Add(*this, [this] { Resume(); });
    connection.noticeReceived.Add(*this, [this](const Frame& notice) { Receive(notice); });
  }

  void Initialize(std::string) override {}

  Answer<ChatServiceUser> Connect(std::string userId, std::string accessToken) override {
    auto remember = [this, userId, accessToken](const ChatServiceUser&) {
      // Has to be compared before the id is overwritten. The same user with a new token keeps his
      // channels and what he has seen in them; another user starts without any.
      if (m_session.userId != userId) m_session.channels.clear();
      m_session.userId = userId;
      m_session.accessToken = accessToken;
    };
    return CallAndRemember(op::chat::Connect, remember, userId, accessToken);
  }

  // The session is forgotten before the request goes out, so a link that is renewed meanwhile
  // restores nothing. The task also finishes when the request fails, since the outcome is ignored.
  Task<> Disconnect() override {
    m_session = {};
    ++m_disconnections;
    base::TaskSource<> done;
    m_connection.Send(Service::Chat, op::chat::Disconnect, [done](Outcome<Nothing>) mutable { done.Set(); });
    return done.GetTask();
  }

  void SetChannelHandler(std::string identifier, ChatHandler handler) override {
    m_handlers.insert_or_assign(std::move(identifier), std::move(handler));
  }
  void RemoveChannelHandler(std::string identifier) override { m_handlers.erase(identifier); }

  Answer<Nothing> EnterChannel(std::string name) override {
    // try_emplace leaves a channel that is already known as it is, with its last seen message.
    return CallAndRemember(
        op::chat::EnterChannel, [this, name](Nothing) { m_session.channels.try_emplace(name); }, name);
  }

  // Also when the request is lost with its link, the channel is not entered again.
  Answer<Nothing> ExitChannel(std::string name) override {
    m_session.channels.erase(name);
    // Erased a second time because an EnterChannel that was still under way may have been answered
    // in between and put the channel back.
    return CallAndRemember(
        op::chat::ExitChannel, [this, name](Nothing) { m_session.channels.erase(name); }, name);
  }

  Answer<std::vector<std::string>> ListOpenChannels(std::string keyword) override {
    return Call(op::chat::ListOpenChannels, keyword);
  }
  Answer<std::string> CreateOpenChannel(std::string name) override { return Call(op::chat::CreateOpenChannel, name); }
  Answer<ChatServiceMessage> SendUserMessage(std::string channel, std::string text, std::string data,
                                             std::string customType) override {
    // The sender's own message counts as seen. Otherwise the next catch-up would hand it to his
    // handlers as a missed one.
    auto remember = [this, channel](const ChatServiceMessage& sent) { NoteSeen(channel, sent); };
    return CallAndRemember(op::chat::SendUserMessage, remember, channel, text, data, customType);
  }
  Answer<std::vector<ChatServiceMessage>> LoadPreviousMessages(std::string channel, std::int32_t limit,
                                                               bool reverse) override {
    auto remember = [this, channel](const Messages& latest) {
      for (const ChatServiceMessage& message : latest) NoteSeen(channel, message);
    };
    return CallAndRemember(op::chat::LoadPreviousMessages, remember, channel, limit, reverse);
  }
  Answer<std::vector<ChatServiceUser>> ListParticipants(std::string channel) override {
    return Call(op::chat::ListParticipants, channel);
  }
  Answer<std::vector<ChatServiceUser>> ListBlockedUsers() override { return Call(op::chat::ListBlockedUsers); }
  Answer<Nothing> BlockUser(std::string userId) override { return Call(op::chat::BlockUser, userId); }
  Answer<Nothing> UnblockUser(std::string userId) override { return Call(op::chat::UnblockUser, userId); }

 private:
  using Messages = std::vector<ChatServiceMessage>;

  struct Channel {
    // While it is 0, a catch-up delivers every loaded message with a positive id.
    std::int64_t lastSeen = 0;  // message
    bool isCatchingUp = false;  // what arrives meanwhile is also among the missed ones, which come first
  };

  // What a new link has to be told.
  struct Session {
    std::string userId;  // empty: not connected
    std::string accessToken;
    std::map<std::string, Channel> channels;
  };

  template <class R, class... A>
  Answer<R> Call(const Operation<R(A...)>& operation, const A&... arguments) {
    return m_connection.CallThen(Service::Chat, operation, nullptr, arguments...);
  }

  // An answer that a Disconnect has overtaken is not remembered.
  template <class R, class... A, class Remember>
  Answer<R> CallAndRemember(const Operation<R(A...)>& operation, Remember remember, const A&... arguments) {
    // The counter is captured when the request is made. Sent at 0 and answered after a Disconnect
    // has made it 1, a Connect does not fill the session again, though its caller still gets the
    // answer.
    auto onResult = [this, remember, disconnections = m_disconnections](const R& result) {
      if (disconnections == m_disconnections) remember(result);
    };
    return m_connection.CallThen(Service::Chat, operation, onResult, arguments...);
  }

  // Connect goes out first, then for each channel the entering and the loading. Nobody is told of
  // the answers to the first two.
  void Resume() {
    if (m_session.userId.empty()) return;
    auto ignore = [](const auto&) {};
    m_connection.Send(Service::Chat, op::chat::Connect, ignore, m_session.userId, m_session.accessToken);
    for (auto& [name, channel] : m_session.channels) {
      m_connection.Send(Service::Chat, op::chat::EnterChannel, ignore, name);
      channel.isCatchingUp = true;
      // The name is copied, as the channel may be erased before the answer comes.
      auto catchUp = [this, name = name](const Outcome<Messages>& latest) { CatchUp(name, latest); };
      m_connection.Send(Service::Chat, op::chat::LoadPreviousMessages, catchUp, name, kMostMissedMessages, false);
    }
  }

  void CatchUp(const std::string& name, const Outcome<Messages>& latest) {
    auto channel = m_session.channels.find(name);
    if (channel == m_session.channels.end()) return;
    // Cleared before the outcome is looked at: after a failed load the channel would otherwise
    // hold back live messages.
    channel->second.isCatchingUp = false;
    if (!latest.Ok()) return;
    for (const ChatServiceMessage& message : latest.Result()) {
      // Deliver raises lastSeen as the loop goes on. With 7 seen and 6, 7, 8, 9 loaded, 8 and 9
      // are delivered and 9 remains. Handlers are only posted, so none can erase the channel
      // during the loop.
      if (message.id > channel->second.lastSeen) Deliver(name, message);
    }
  }

  void NoteSeen(const std::string& name, const ChatServiceMessage& message) {
    auto channel = m_session.channels.find(name);
    if (channel != m_session.channels.end()) {
      // The maximum, because older history may be loaded at any time: ids 40 to 60 leave a
      // lastSeen of 90 alone.
      channel->second.lastSeen = std::max(channel->second.lastSeen, message.id);
    }
  }

  void Receive(const Frame& notice) {
    if (notice.service != Service::Chat || notice.Operation() != op::chat::Message.name) return;
    auto arguments = op::chat::Message.Unpack(notice.Arguments());
    if (!arguments.Ok()) return;
    const auto& [name, message] = arguments.Result();
    auto channel = m_session.channels.find(name);
    // A channel that is not in the session delivers as well, for instance when a notice comes
    // before the answer to EnterChannel.
    if (channel == m_session.channels.end() || !channel->second.isCatchingUp) Deliver(name, message);
  }

  // Handlers run when the connection is no longer in the middle of its work: they may even close the services.
  void Deliver(const std::string& channel, const ChatServiceMessage& message) {
    NoteSeen(channel, message);
    for (const auto& entry : m_handlers) {
      // Captures the identifier, not the handler: one removed before its turn gets nothing, and
      // one that replaced it gets the message.
      base::MainQueue::Post([this, life = Token(), identifier = entry.first, channel, message] {
        // The token is checked first, since without it the client itself may be gone and its
        // session must not be read.
        if (life.expired() || m_session.userId.empty()) return;
        auto found = m_handlers.find(identifier);
        // A copy, so that a handler may remove or replace itself while it runs.
        ChatHandler handler = found != m_handlers.end() ? found->second : nullptr;
        if (handler) CallAndLogFailure([&] { handler(channel, message); });
      });
    }
  }

  HubConnection& m_connection;
  Session m_session;
  int m_disconnections = 0;
  // Not part of the session: handlers stay through a Disconnect and serve the next user.
  std::map<std::string, ChatHandler> m_handlers;
};

}  // namespace

std::unique_ptr<IChatClient> MakeChatClient(HubConnection& connection) {
  return std::make_unique<ChatClient>(connection);
}

}  // namespace services
