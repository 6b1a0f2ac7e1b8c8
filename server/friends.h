#pragma once
// Friendships, which are mutual at once.

#include "server/call.h"

namespace server {

Routes FriendRoutes();
NamedRequests FriendRequests();

}  // namespace server
