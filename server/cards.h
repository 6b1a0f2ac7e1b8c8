#pragma once
// Upgrading cards and building decks.

#include "server/call.h"

namespace server {

NamedRequests CardRequests();

}  // namespace server
