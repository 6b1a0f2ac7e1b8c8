#pragma once
// Goals on a player's statistics: achievements for good, and the challenges of a day.

#include "server/call.h"

namespace server {

void ForgetOldChallenges(Player& player);  // those of the days before yesterday, which cannot be claimed any more

NamedRequests ChallengeRequests();

}  // namespace server
