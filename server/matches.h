#pragma once
// Reports of matches, what a player gets for one, and their recordings. Each player reports for himself, and only his
// own account is settled. Who leaves a match for good reports nothing: he has lost it once the other player reports it.
// Whom a crash or a lost link has kept away until then has the result that the other one reports.

#include "server/call.h"

namespace server {

void SettleDesertedMatches(Player& player);

NamedRequests MatchRequests();

}  // namespace server
