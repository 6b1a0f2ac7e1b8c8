#include "platform/simulation/callbacks.h"

namespace simulation {

PolledInput GameCallbacks::Poll(Game& game, std::int32_t player) {
  PolledInput input;
  return Invoke(OnPollInput, game, player, input) ? input : PolledInput{};
}

void GameCallbacks::AddDisposableObject(std::shared_ptr<Disposable> object) {
  m_cleanupObjects.push_back(std::move(object));
}

void GameCallbacks::Dispose() {
  [](auto&... list) { (list.Clear(), ...); }(OnPollInput, OnPollInputLockstep, OnGameStart, OnGameStartFromSnapshot,
                                             OnGameDestroyed, OnUpdateView, OnSimulateFinished, OnEventCanceled,
                                             OnEventConfirmed, OnChecksumError, OnChecksumErrorFrameDump,
                                             OnInputConfirmed, OnChecksumComputed);
  for (const std::shared_ptr<Disposable>& object : std::exchange(m_cleanupObjects, {})) {
    try {
      object->Dispose();
    } catch (...) {
      LogException(SimulationLog(), "end of a game");
    }
  }
}

}  // namespace simulation
