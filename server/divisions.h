#pragma once
// Seasons, in which groups of ten of one division compete for rating. House players take the seats that are left.

#include "server/call.h"

namespace server {

// Settles the player's season when it has ended, and lets him join the one that runs.
void FollowSeasons(Player& player);
void AddSeasonPoints(Player& player, std::int64_t points);

NamedRequests DivisionRequests();

}  // namespace server
