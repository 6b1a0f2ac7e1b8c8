#pragma once
// Chat as requests over the link to the hub.

#include "platform/services/chat.h"

namespace services {

class HubConnection;

std::unique_ptr<IChatClient> MakeChatClient(HubConnection& connection);

}  // namespace services
