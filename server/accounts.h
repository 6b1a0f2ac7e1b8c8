#pragma once
// Accounts and the ways into them: device ids, social identities, e-mail with password, mailed codes.

#include "server/call.h"

namespace server {

Routes AccountRoutes();
NamedRequests AccountRequests();

}  // namespace server
