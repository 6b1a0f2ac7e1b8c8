/*
 * Opens Unix sockets under a name in a folder; binding and connecting differ only in the system
 * call handed to OpenSocket.
 */
#include "platform/base/local_socket.h"

#include <sys/un.h>

#include <cstdio>

namespace base {
namespace {

// A socket's address holds 107 bytes, so the folder is named by its descriptor.
Descriptor OpenSocket(const Descriptor& folder, const char* name, int type,
                      int (*attach)(int, const sockaddr*, socklen_t)) {
  sockaddr_un address{.sun_family = AF_UNIX, .sun_path = {}};
  // Folder descriptor 7 and the name "log" give /proc/self/fd/7/log, however long the folder's
  // real path is.
  std::snprintf(address.sun_path, sizeof address.sun_path, "/proc/self/fd/%d/%s", folder.Number(), name);
  Descriptor opened(socket(AF_UNIX, type | SOCK_CLOEXEC | SOCK_NONBLOCK, 0));
  // A socket that couldn't be attached is closed here, so callers need to check only the
  // descriptor.
  if (attach(opened.Number(), reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0) opened.Close();
  return opened;
}

}  // namespace

Descriptor BindSocket(const Descriptor& folder, const char* name, int type) {
  return OpenSocket(folder, name, type, bind);
}

Descriptor ConnectSocket(const Descriptor& folder, const char* name, int type) {
  return OpenSocket(folder, name, type, connect);
}

}  // namespace base
