#include "platform/engine/services/later_starts.h"

#include <fcntl.h>
#include <fmt/core.h>
#include <sys/file.h>

#include <algorithm>
#include <chrono>
#include <stdexcept>
#include <thread>

#include "platform/base/local_socket.h"

namespace engine {
namespace {

using base::Descriptor;

constexpr std::size_t kLongestLink = 4096;
constexpr const char* kSocketName = "links.socket";

// One datagram is one link.
Descriptor OpenSocket(const std::filesystem::path& profile, decltype(base::BindSocket) attach) {
  const Descriptor folder(open(profile.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
  return attach(folder, kSocketName, SOCK_DGRAM);
}

bool HandOver(const std::filesystem::path& profile, const std::vector<std::string>& links) {
  const Descriptor sender = OpenSocket(profile, base::ConnectSocket);
  auto send = [&](const std::string& text) { return ::send(sender.Number(), text.data(), text.size(), 0) >= 0; };
  return sender && (links.empty() ? send("") : std::ranges::all_of(links, send));
}

}  // namespace

// A program that is just starting does not listen yet, one that is ending no longer: the lock comes free, or it
// answers.
Descriptor LockProfile(const std::filesystem::path& profile, const std::vector<std::string>& links) {
  constexpr int kMostTries = 500, kPauseMs = 20;
  for (const std::string& link : links) {
    if (link.size() > kLongestLink) throw std::runtime_error("This link is too long");
  }
  Descriptor lock(open((profile / "game.lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600));
  if (!lock) throw std::runtime_error(fmt::format("Cannot write to {}", profile.string()));
  for (int tries = 0; tries < kMostTries; ++tries) {
    if (flock(lock.Number(), LOCK_EX | LOCK_NB) == 0) return lock;
    if (HandOver(profile, links)) return {};
    std::this_thread::sleep_for(std::chrono::milliseconds(kPauseMs));
  }
  throw std::runtime_error("The game runs already, and does not answer");
}

// A developers' program may open a window beside the game, whose place it leaves alone.
LaterStarts::LaterStarts(const std::filesystem::path& profile) : m_path(profile / kSocketName) {
  if (OpenSocket(profile, base::ConnectSocket)) return;
  std::error_code error;
  std::filesystem::remove(m_path, error);  // of a program that was killed
  m_socket = OpenSocket(profile, base::BindSocket);
}

LaterStarts::~LaterStarts() {
  std::error_code error;
  if (m_socket) std::filesystem::remove(m_path, error);
}

std::vector<std::string> LaterStarts::Receive() {
  std::vector<std::string> links;
  char buffer[kLongestLink];
  for (ssize_t length; (length = recv(m_socket.Number(), buffer, sizeof buffer, 0)) >= 0;) {
    links.emplace_back(buffer, static_cast<std::size_t>(length));
  }
  return links;
}

}  // namespace engine
