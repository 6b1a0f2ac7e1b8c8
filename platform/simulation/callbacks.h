#pragma once
// What a running game tells its host, and the one question it asks: a player's input.

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string_view>
#include <utility>
#include <vector>

#include "platform/base/event.h"
#include "platform/simulation/bit_stream.h"
#include "platform/simulation/events.h"
#include "platform/simulation/log.h"

namespace simulation {

class FrameBase;
class Game;

struct PolledInput {
  Bytes data;
  std::uint8_t flags = 0;
};

struct ChecksumError {
  std::int32_t tick;
};

struct Disposable {
  virtual ~Disposable() = default;
  virtual void Dispose() = 0;
};

// Outlives its game: after a connection loss the next game goes on with the same set.
class GameCallbacks {
 public:
  Event<Game&, std::int32_t, PolledInput&> OnPollInput;                        // player
  Event<Game&, std::int32_t, std::int32_t, PolledInput&> OnPollInputLockstep;  // tick, player; never called
  Event<Game&> OnGameStart;
  Event<Game&, std::int32_t> OnGameStartFromSnapshot;  // tick
  Event<Game&> OnGameDestroyed;
  Event<Game&> OnUpdateView;
  Event<Game&, FrameBase&> OnSimulateFinished;
  Event<Game&, EventKey> OnEventCanceled;
  Event<Game&, EventKey> OnEventConfirmed;
  Event<Game&, ChecksumError, std::span<FrameBase* const>> OnChecksumError;
  Event<Game&, std::int32_t, std::int32_t, std::string_view> OnChecksumErrorFrameDump;  // actor, tick; never called
  Event<Game&, std::int32_t, std::int32_t, const std::optional<Bytes>&, const std::optional<Bytes>&, std::uint8_t>
      OnInputConfirmed;                                          // tick, player, rpc, input record, flags
  Event<Game&, std::int32_t, std::uint64_t> OnChecksumComputed;  // tick, checksum

  // Calls the subscribers in order. A failure skips the rest of the list, is logged, goes no further and answers false.
  template <class... A, class... B>
  bool Invoke(const Event<A...>& list, B&&... arguments) {
    try {
      list.Raise(std::forward<B>(arguments)...);
      return true;
    } catch (...) {
      LogException(SimulationLog(), "call-back");
      return false;
    }
  }

  // The last subscriber's answer; empty after a failure.
  PolledInput Poll(Game& game, std::int32_t player);

  void AddDisposableObject(std::shared_ptr<Disposable> object);  // disposed together with this set
  void Dispose();

 private:
  std::vector<std::shared_ptr<Disposable>> m_cleanupObjects;
};

}  // namespace simulation
