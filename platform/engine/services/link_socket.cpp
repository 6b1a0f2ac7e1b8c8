/*
 * Passes links between two running programs as datagrams over a Unix socket that stands as a file
 * at a given path. The constructor probes that path with an empty datagram through Send: when it
 * arrives, this object stays without a socket, otherwise it removes the old file and binds its
 * own. Receive then empties the queue, and the destructor removes the file only if this object
 * bound it.
 */
#include "platform/engine/services/link_socket.h"

#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include <cstring>
#include <optional>
#include <system_error>

namespace engine {
namespace {

constexpr std::size_t kLongestLink = 4096;

// None when the path is too long for a socket.
std::optional<sockaddr_un> AddressOf(const std::filesystem::path& path) {
  sockaddr_un address{};
  address.sun_family = AF_UNIX;
  // One byte stays free for the closing zero that strcpy writes.
  if (path.string().size() >= sizeof address.sun_path) return std::nullopt;
  std::strcpy(address.sun_path, path.c_str());
  return address;
}

}  // namespace

// One datagram is one link.
LinkSocket::LinkSocket(const std::filesystem::path& path) {
  auto address = AddressOf(path);
  if (!address || Send(path, {})) return;
  std::error_code error;
  std::filesystem::create_directories(path.parent_path(), error);
  // bind refuses a path that exists, even when nobody listens on it.
  std::filesystem::remove(path, error);
  m_socket = socket(AF_UNIX, SOCK_DGRAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
  if (bind(m_socket, reinterpret_cast<const sockaddr*>(&*address), sizeof *address) == 0) {
    m_path = path;
  } else {
    close(std::exchange(m_socket, -1));
  }
}

LinkSocket::~LinkSocket() {
  if (m_socket < 0) return;
  close(m_socket);
  std::error_code error;
  std::filesystem::remove(m_path, error);
}

std::vector<std::string> LinkSocket::Receive() {
  std::vector<std::string> links;
  char buffer[kLongestLink];
  while (m_socket >= 0) {
    ssize_t length = recv(m_socket, buffer, sizeof buffer, 0);
    if (length < 0) break;
    // An empty datagram is the constructor's probe from another program, not a link.
    if (length > 0) links.emplace_back(buffer, static_cast<std::size_t>(length));
  }
  return links;
}

bool LinkSocket::Send(const std::filesystem::path& path, const std::string& link) {
  auto address = AddressOf(path);
  if (!address || link.size() > kLongestLink) return false;
  int sender = socket(AF_UNIX, SOCK_DGRAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
  if (sender < 0) return false;
  bool sent = sendto(sender, link.data(), link.size(), 0, reinterpret_cast<const sockaddr*>(&*address),
                     sizeof *address) == static_cast<ssize_t>(link.size());
  close(sender);
  return sent;
}

}  // namespace engine
