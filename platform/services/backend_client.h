#pragma once
// The backend's five interfaces as requests over the link to the hub.

#include "platform/services/backend.h"

namespace services {

class HubConnection;
class LogFiles;

class BackendClient : public IAccounts, public IFunctions, public ICommerce, public IPlayers, public IMatchmaking {};

std::unique_ptr<BackendClient> MakeBackendClient(HubConnection& connection, LogFiles& logs);

}  // namespace services
