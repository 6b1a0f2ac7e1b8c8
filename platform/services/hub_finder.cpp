/*
 * Finds a socket for each new Link: from the hub this program hosts, or else by a search that
 * first tries to become the host and then to join whoever is. Once Search has opened a hub, m_hub
 * keeps it alive and later calls to Connect go straight to it. Failed attempts set m_nextSearch,
 * so callers may ask in every frame without paying for a search each time.
 */
#include "platform/services/hub_finder.h"

#include <thread>

#include "platform/base/clock.h"
#include "platform/services/state_folder.h"

namespace services {

// Members are initialised in the order of their declaration: m_options has to come before m_hub,
// which takes the hub out of it.
HubFinder::HubFinder(ServiceOptions options) : m_options(std::move(options)), m_hub(std::move(m_options.hub)) {}

Link HubFinder::Connect(bool isForRooms) {
  constexpr std::int64_t kSearchIntervalMs = 500;
  if (m_closed || base::SteadyNow() < m_nextSearch) return {};
  base::Descriptor socket = m_hub ? m_hub->Connect() : Search();
  if (!socket) m_nextSearch = base::SteadyNow() + kSearchIntervalMs;
  // A hub in manual mode works in this program's own frames, so blocking for its answers would
  // stop the one who gives them. Hence the check of m_hub, made after Search may have set it.
  return Link(std::move(socket), m_options.latencyMs, m_options.awaitAnswers && !m_hub && !isForRooms);
}

// A program that is just starting or ending holds the lock for a moment without listening.
base::Descriptor HubFinder::Search() {
  constexpr int kMostLooks = 10;
  for (int look = 0; look < kMostLooks; ++look) {
    Outcome<std::shared_ptr<Hub>> opened = Hub::Open(m_options);
    if (opened.Ok()) return (m_hub = opened.Result())->Connect();
    const StateFolder folder(m_options.stateFolder);
    base::Descriptor socket = folder.Connect();
    if (opened.Error().code == ErrorCode::InternalError) m_failure = opened.Error();
    // The two would never find an opponent for each other's players.
    const std::string other = socket ? folder.HolderVersion() : "";
    // Only two known versions can differ. The mismatch is noted in m_failure, and the socket is
    // returned all the same.
    if (!other.empty() && !m_options.version.empty() && other != m_options.version) {
      m_failure = MakeError(ErrorCode::WrongState, "another version of the game is running. Close it first");
    }
    if (socket || opened.Error().code != ErrorCode::WrongState) return socket;
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  return {};
}

void HubFinder::Close() {
  // Set before the listeners hear of it, so that one who asks for a new link gets an ended one.
  // The hub is released last and still runs while they let go of their links.
  m_closed = true;
  closing.Raise();
  m_hub.reset();
}

}  // namespace services
