#pragma once
// A member asks his clan for copies of a card, and the others give theirs. A request ends when it is complete, after a
// day, or when he leaves.

#include "server/call.h"

namespace server {

NamedRequests DonationRequests();

}  // namespace server
