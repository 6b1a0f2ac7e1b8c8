#pragma once
// The rooms' client, over a link of its own to the hub.

#include <memory>

#include "platform/services/rooms.h"

namespace services {

class HubFinder;

std::unique_ptr<IRoomClient> MakeRoomClient(std::shared_ptr<HubFinder> finder);

}  // namespace services
