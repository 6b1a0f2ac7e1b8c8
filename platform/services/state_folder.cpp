/*
 * Opens the folder once and reaches the lock and the socket through that descriptor. The program
 * that gets the lock listens; the others read its version from the lock file and connect.
 */
#include "platform/services/state_folder.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include "platform/base/file.h"
#include "platform/base/local_socket.h"

namespace services {
namespace {

using base::Descriptor;

constexpr const char* kSocketName = "hub.sock";
constexpr const char* kLockName = "hub.lock";

}  // namespace

StateFolder::StateFolder(const std::filesystem::path& path) {
  base::MakeFolders(path);
  m_folder = Descriptor(open(path.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
  struct stat facts {};
  // Strips the rights of group and others and adds none: 0755 becomes 0700. A folder that could
  // not be opened fails here too, and Writable() then says no.
  if (fstat(m_folder.Number(), &facts) != 0 || fchmod(m_folder.Number(), facts.st_mode & 0700) != 0) m_folder.Close();
}

bool StateFolder::Writable() const { return m_folder && faccessat(m_folder.Number(), ".", W_OK | X_OK, 0) == 0; }

Descriptor StateFolder::Lock(std::string_view version) const {
  Descriptor lock(openat(m_folder.Number(), kLockName, O_RDWR | O_CREAT | O_CLOEXEC, 0600));  // no child keeps it
  // Does not wait for the holder. The file is emptied after the lock is won, so a loser leaves the
  // holder's version as it is.
  if (flock(lock.Number(), LOCK_EX | LOCK_NB) != 0) {
    lock.Close();
  } else if (ftruncate(lock.Number(), 0) == 0) {
    lock.WriteAll(version);
  }
  return lock;
}

std::string StateFolder::HolderVersion() const {
  return Descriptor(openat(m_folder.Number(), kLockName, O_RDONLY | O_CLOEXEC)).ReadAll().value_or("");
}

Descriptor StateFolder::Listen() const {
  // A socket file outlives its program, and binding to an existing name fails.
  unlinkat(m_folder.Number(), kSocketName, 0);
  Descriptor listener = base::BindSocket(m_folder, kSocketName, SOCK_STREAM);
  fchmodat(m_folder.Number(), kSocketName, 0600, 0);
  if (listen(listener.Number(), SOMAXCONN) != 0) listener.Close();
  return listener;
}

Descriptor StateFolder::Connect() const { return base::ConnectSocket(m_folder, kSocketName, SOCK_STREAM); }

}  // namespace services
