#pragma once
// "ClaimItem": the reward of a watched clip, a step of the login bonus, or what a message of the inbox holds.

#include "server/call.h"

namespace server {

// Puts the player on the first step of the enabled cycle of the login bonus, unless he is on one of its steps.
void JoinLoginCycle(Player& player);

NamedRequests ClaimRequests();

}  // namespace server
