#pragma once
// The requests about the player himself: his start, name, picture and own data, and what he may see of others.

#include "server/call.h"

namespace server {

Routes ProfileRoutes();
NamedRequests ProfileRequests();

}  // namespace server
