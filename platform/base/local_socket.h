#pragma once
// Sockets by which the programs of one machine meet: each lies under a name in a folder. Neither waits, and no child
// program inherits them.

#include <sys/socket.h>

#include "platform/base/descriptor.h"

namespace base {

// The type is SOCK_STREAM or SOCK_DGRAM. None when the name is taken, or nobody listens there.
Descriptor BindSocket(const Descriptor& folder, const char* name, int type);
Descriptor ConnectSocket(const Descriptor& folder, const char* name, int type);

}  // namespace base
