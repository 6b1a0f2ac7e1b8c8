/*
 * Accepts and removes friends, shows who is online and drives the clan chat from typed commands.
 * Both friend commands follow the same path: BeginFriendRequest announces the request and turns
 * away a blank id, the user object asks the backend, and the result event carries the code and
 * message to listeners. The chat handlers work on the core's one chat client and keep no state
 * here. Friend tasks raise events on their command object, so it must live until the backend has
 * answered.
 */
#include "sdk/commands/friend_commands.h"

#include "platform/base/text.h"
#include "sdk/analytics/analytics.h"
#include "sdk/commands/catalogue.h"
#include "sdk/core/core.h"
#include "sdk/social/chat_client_wrapper.h"
#include "sdk/user/player_summaries.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

// False, and answered, for a blank id.
bool BeginFriendRequest(const std::string& id, const base::Event<const std::string&>& request,
                        const FriendResultEvent& result) {
  // Raised for a blank id as well, and before the result, so a listener that shows a waiting state
  // on the request also gets the event that ends it. Listeners receive the id without outer
  // spaces: " AB " arrives as "AB".
  request.Raise(std::string(base::Trim(id)));
  // A blank id is answered here with NOT_ALLOWED, so a caller that gets false must stop without
  // raising a result of its own.
  if (base::IsBlank(id)) result.Raise(ResponseCode::NOT_ALLOWED, "friendPlayFabId can't be empty!");
  return !base::IsBlank(id);
}

base::Task<> LogStatusOnline(Core& core, std::optional<std::vector<std::string>> playerIds) {
  auto players = co_await core.User()->GetUserStatusOnline(std::move(playerIds));
  std::string text;
  if (players) {
    for (const UserStatusOnline& player : *players) text += player.ToString();
  }
  Logger::Log("Player online:\n\n{}", text.empty() ? "- Player online \n" : text);
}

void RequestStatusOnline(Core& core, Arguments args) {
  // Left unset when no ids are typed, which is different from passing an empty list.
  std::optional<std::vector<std::string>> playerIds;
  if (args.Has(1)) {
    // The pieces are views into this string, so it has to be a named local that outlives them.
    // Splitting the argument directly would leave them pointing at a destroyed temporary.
    const std::string text = args.Text(1);
    const std::vector<std::string_view> pieces = base::Split(text, ';');
    // Copies the views into strings of their own, since the detached task can outlive the text
    // above. "A;B" becomes the two ids "A" and "B".
    playerIds.emplace(pieces.begin(), pieces.end());
  }
  base::Detach(LogStatusOnline(core, std::move(playerIds)));
}

// Prints incoming clan messages, as the callback of chat.connect, and old ones from
// chat.gethistory, so both look alike.
void LogChatMessage(const ChatMessage& message) { Logger::Log("[{}]: {}", message.senderId, message.content); }

base::Task<> LogChatHistory(Core& core, Arguments args) {
  // The amount is read before the request starts, so a bad number is dealt with before the chat
  // client is asked.
  std::int32_t amount = args.Int(1);
  ChatMessagesResult history = co_await core.ChatClient()->GetLastMessages(amount);
  for (const ChatMessage& message : history.messages) LogChatMessage(message);
}

void LogIsUserBlocked(Core& core, Arguments args) {
  Logger::Log("UserId {} is {}", args.Text(1),
              core.ChatClient()->IsUserIdBlockedByMe(args.Text(1)) ? "blocked" : "not blocked");
}

}  // namespace

base::Task<> CommandAcceptFriendRequestDef::Execute(std::string friendPlayFabId) {
  // A blank id has already had its result event, so the task ends without raising another.
  if (!BeginFriendRequest(friendPlayFabId, OnAcceptFriendRequestRequest, OnAcceptFriendRequestResult)) co_return;
  CloudScriptResult result = co_await GetCore().User()->AcceptFriendRequest(friendPlayFabId);
  // The Accepted step is sent to analytics only when the backend agreed, and before listeners hear
  // of the result.
  if (result.Succeeded()) Analytics::SendFriendInvite(Analytics::FriendInviteStep::Accepted, friendPlayFabId);
  // Raised for failures too, so listeners must check the code.
  OnAcceptFriendRequestResult.Raise(result.code, result.message);
}

// Works like accepting a request, but sends no analytics. The id is taken by value to stay valid
// across the wait.
base::Task<> CommandRemoveFriendDef::Execute(std::string friendPlayFabId) {
  if (!BeginFriendRequest(friendPlayFabId, OnRemoveFriendRequest, OnRemoveFriendResult)) co_return;
  CloudScriptResult result = co_await GetCore().User()->RemoveFriend(friendPlayFabId);
  OnRemoveFriendResult.Raise(result.code, result.message);
}

CommandTable FriendCommands() {
  // Words separated by spaces in the first field are names for the same command, so afr also
  // accepts a request. That row is the one marked AllowExternal::Yes; a new row without the mark
  // gets the default.
  static const CommandInfo table[] = {
      {"acceptfriendrequest afr friendrequest", "Accepts a friend request", "acceptfriendrequest <friendPlayFabId>", 1,
       0, [](CommandAcceptFriendRequestDef& command, Arguments args) { return command.Execute(args.Text(1)); },
       AllowExternal::Yes},
      {"removefriend", "Removes a friend", "removefriend <friendPlayFabId>", 1, 0,
       [](CommandRemoveFriendDef& command, Arguments args) { return command.Execute(args.Text(1)); }},
      {"request.status.online", "request.status.online",
       "request.status.online <PlayFaId;PlayFaId> or request.status.online", 0, 1, RequestStatusOnline},

      {"chat.open", "Connects user with the chat system", "", 0, 0,
       [](Core& core) {
         Logger::Log("Initializing chat system");
         // What Initialize returns is handed on to the command system, as the other chat rows do
         // with their client calls.
         return core.ChatClient()->Initialize();
       }},
      {"chat.connect", "Connects to clan chat using custom clan id", "", 0, 0,
       [](Core& core) { return core.ChatClient()->JoinClanChat(LogChatMessage); }},
      {"chat.sendmessage", "Sends a message using current clan chat channel", "chat.sendMessage <message>", 1, 0,
       [](Core& core, Arguments args) { return core.ChatClient()->SendSimpleTextMessage(args.Text(1)); }},
      {"chat.gethistory", "Retrieves latest X messages from clan chat",
       "chat.gethistory <latest_elements_to_retrieve_amount>", 1, 0, LogChatHistory},
      {"chat.close", "Closes current chat system", "", 0, 0, [](Core& core) { return core.ChatClient()->Close(); }},
      {"chat.blockuser", "Blocks a user", "chat.blockuser <userid>", 1, 0,
       [](Core& core, Arguments args) { return core.ChatClient()->BlockUserById(args.Text(1)); }},
      {"chat.unblockuser", "Unblocks a user", "chat.unblockuser <userid>", 1, 0,
       [](Core& core, Arguments args) { return core.ChatClient()->UnblockUserById(args.Text(1)); }},
      {"chat.isuserblockedbyme", "Checks whether a userid is blocked", "chat.isuserblockedbyme <userid>", 1, 0,
       LogIsUserBlocked},
      {"chat.blockedusers", "Retrieves the list of users that have been blocked", "chat.blockedusers", 0, 0,
       [](Core& core) { return core.ChatClient()->RetrieveBlockedUsersList(); }},
  };
  return table;
}

}  // namespace Kalvon::SDK
