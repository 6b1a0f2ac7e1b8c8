#pragma once
// Lets scene objects follow whichever game is running, without knowing its call-back set.

#include <cstdint>
#include <span>

#include "platform/base/lifetime.h"
#include "platform/simulation/callbacks.h"

namespace simulation {

// Called while it is enabled.
class SimulationListener {
 public:
  SimulationListener() = default;
  virtual ~SimulationListener() { Disable(); }
  SimulationListener(const SimulationListener&) = delete;
  SimulationListener& operator=(const SimulationListener&) = delete;

  void Enable();
  void Disable();

  virtual void OnGameStart(Game&) {}
  virtual void OnGameStartFromSnapshot(Game&, std::int32_t /*tick*/) {}
  virtual void OnGameDestroyed(Game&) {}
  virtual void OnUpdateView(Game&) {}
  virtual void OnSimulateFinished(Game&, FrameBase&) {}
  virtual void OnSceneLoadBegin(Game&) {}
  virtual void OnSceneLoadDone(Game&) {}
  virtual void OnChecksumError(Game&, ChecksumError, std::span<FrameBase* const>) {}
};

// Passes a game's call-backs on to all enabled listeners, the newest first. Belongs into the call-back set
// (`AddDisposableObject`), which ends it.
class ListenerDispatcher : public Disposable, private base::Lifetime {
 public:
  explicit ListenerDispatcher(GameCallbacks& callbacks);
  void Dispose() override { EndLifetime(); }
};

}  // namespace simulation
