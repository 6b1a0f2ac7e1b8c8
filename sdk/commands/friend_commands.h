#pragma once
// The commands that make and end friendships. Their table also has the chat's, for a state that wants to add them.

#include "platform/base/event.h"
#include "sdk/core/command.h"
#include "sdk/gamedata/response_code.h"

namespace Kalvon::SDK {

using FriendResultEvent = base::Event<ResponseCode, const std::string&>;  // the backend's code and message

class CommandAcceptFriendRequestDef : public CommandDef {
 public:
  base::Task<> Execute(std::string friendPlayFabId);
  base::Event<const std::string&> OnAcceptFriendRequestRequest;
  FriendResultEvent OnAcceptFriendRequestResult;
};

class CommandRemoveFriendDef : public CommandDef {
 public:
  base::Task<> Execute(std::string friendPlayFabId);
  base::Event<const std::string&> OnRemoveFriendRequest;
  FriendResultEvent OnRemoveFriendResult;
};

}  // namespace Kalvon::SDK
