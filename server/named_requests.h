#pragma once
// The requests of the game, which arrive by name inside "ExecuteScript" and "ExecuteFunction" and are answered by the
// envelope {"code", "message", "payload"}.

#include "server/call.h"

namespace server {

const NamedRequests& AllNamedRequests();

Routes ExecutionRoutes();

}  // namespace server
