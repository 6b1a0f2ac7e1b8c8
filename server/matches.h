#pragma once
// Reports of matches, what a player gets for one, and their recordings. Each player reports for himself, and only his
// own account is settled.

#include "server/call.h"

namespace server {

NamedRequests MatchRequests();

}  // namespace server
