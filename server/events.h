#pragma once
// A player's runs in live events: he enters, his matches complete the steps, and too many losses lock him out.

#include "server/call.h"

namespace server {

void ForgetPastEvents(Player& player);  // runs from before an event's start, so that a weekly one begins anew

// The counts are those of this one match. Nothing happens unless he has a run that the match can advance.
void CountEventMatch(Player& player, std::string_view eventId, std::string_view matchType, const Value& counts);

NamedRequests EventRequests();

}  // namespace server
