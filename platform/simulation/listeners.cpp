/*
 * Keeps one list of enabled listeners for the whole process and adds forwarders to a game's
 * callbacks that walk it.
 */
#include "platform/simulation/listeners.h"

#include "platform/simulation/log.h"

namespace simulation {
namespace {

std::vector<SimulationListener*> g_listeners;

bool IsEnabled(SimulationListener* listener) { return std::ranges::find(g_listeners, listener) != g_listeners.end(); }

// A listener may enable, disable and destroy listeners, itself included, while the list is walked.
template <class... A>
auto Forward(void (SimulationListener::*operation)(A...)) {
  return [operation](A... arguments) {
    // A copy, as a listener that enables another would change the list during the walk. The new
    // one is first called at the next event.
    const std::vector<SimulationListener*> listeners = g_listeners;
    for (std::size_t i = listeners.size(); i-- > 0;) {
      // Checked against the live list: a listener destroyed earlier in this walk has disabled
      // itself, and its copied pointer must not be used.
      if (!IsEnabled(listeners[i])) continue;
      try {
        (listeners[i]->*operation)(arguments...);
      } catch (...) {
        // Caught for each listener, so that the others still get their call.
        LogException(SimulationLog(), "listener");
      }
    }
  };
}

}  // namespace

void SimulationListener::Enable() {
  // A second entry would get every call twice.
  if (!IsEnabled(this)) g_listeners.push_back(this);
}

void SimulationListener::Disable() { std::erase(g_listeners, this); }

ListenerDispatcher::ListenerDispatcher(GameCallbacks& callbacks) {
  callbacks.OnGameStart.Add(*this, Forward(&SimulationListener::OnGameStart));
  callbacks.OnGameStartFromSnapshot.Add(*this, Forward(&SimulationListener::OnGameStartFromSnapshot));
  callbacks.OnGameDestroyed.Add(*this, Forward(&SimulationListener::OnGameDestroyed));
  callbacks.OnUpdateView.Add(*this, Forward(&SimulationListener::OnUpdateView));
  callbacks.OnSimulateFinished.Add(*this, Forward(&SimulationListener::OnSimulateFinished));
  callbacks.OnChecksumError.Add(*this, Forward(&SimulationListener::OnChecksumError));
}

}  // namespace simulation
