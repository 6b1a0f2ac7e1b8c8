#include "platform/services/state_folder.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/un.h>
#include <unistd.h>

#include <cstdio>

#include "platform/base/file.h"

namespace services {
namespace {

using base::Descriptor;

constexpr const char* kSocketName = "hub.sock";

// A socket's address holds 107 bytes, so the folder is named by its descriptor.
Descriptor OpenSocket(const Descriptor& folder, int (*attach)(int, const sockaddr*, socklen_t)) {
  sockaddr_un address{.sun_family = AF_UNIX, .sun_path = {}};
  std::snprintf(address.sun_path, sizeof address.sun_path, "/proc/self/fd/%d/%s", folder.Number(), kSocketName);
  Descriptor opened(socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0));
  if (attach(opened.Number(), reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0) opened.Close();
  return opened;
}

}  // namespace

StateFolder::StateFolder(const std::filesystem::path& path) {
  base::MakeFolders(path);
  m_folder = Descriptor(open(path.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
  struct stat facts {};
  if (fstat(m_folder.Number(), &facts) != 0 || fchmod(m_folder.Number(), facts.st_mode & 0700) != 0) m_folder.Close();
}

bool StateFolder::Writable() const { return m_folder && faccessat(m_folder.Number(), ".", W_OK | X_OK, 0) == 0; }

Descriptor StateFolder::Lock() const {
  Descriptor lock(openat(m_folder.Number(), "hub.lock", O_RDWR | O_CREAT | O_CLOEXEC, 0600));  // no child keeps it
  if (flock(lock.Number(), LOCK_EX | LOCK_NB) != 0) lock.Close();
  return lock;
}

Descriptor StateFolder::Listen() const {
  unlinkat(m_folder.Number(), kSocketName, 0);
  Descriptor listener = OpenSocket(m_folder, bind);
  fchmodat(m_folder.Number(), kSocketName, 0600, 0);
  if (listen(listener.Number(), SOMAXCONN) != 0) listener.Close();
  return listener;
}

Descriptor StateFolder::Connect() const { return OpenSocket(m_folder, connect); }

}  // namespace services
