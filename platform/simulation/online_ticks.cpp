/*
 * Decides which ticks of an online match may run and exchanges inputs and checksums through
 * SharedTicks. BeginUpdate opens an update and sends the local input when it is time; IsDue then
 * judges each tick, and TickDone follows a tick that has run. BeginUpdate must come first, as it
 * sets the tick from which IsDue counts.
 */
#include "platform/simulation/online_ticks.h"

#include "platform/simulation/game.h"

namespace simulation {
namespace {

// Whoever lags by more than this many ticks runs them at once, but never so many that the device seems to hang.
constexpr std::int32_t UsualLag = 4;
constexpr std::int32_t MostTicksInUpdate = 1000;

std::optional<std::int32_t> LastTick(const Game& game) {
  std::shared_ptr<FrameBase> frame = game.CurrentFrameBase();
  return frame ? std::optional(frame->Number()) : std::nullopt;
}

}  // namespace

OnlineTicks::OnlineTicks(Game& game, Communicator& room, std::int32_t checksumInterval)
    : m_game(game),
      m_shared(std::make_shared<SharedTicks>(room, game.Record(), LastTick(game), game.InputRecordBytes())),
      m_checksumInterval(checksumInterval) {
  // The listener holds the shared state and not `this`, so it can still receive after this object
  // is gone.
  room.AddEventListener(
      [shared = m_shared](std::uint8_t code, std::int32_t sender, std::span<const std::uint8_t> content) {
        shared->Receive(code, sender, content);
      });
}

std::vector<std::int32_t> OnlineTicks::LocalPlayers(std::int32_t) const { return {m_shared->LocalPlayer()}; }

void OnlineTicks::BeginUpdate(double ticksPassed) {
  // Without a frame the count begins at tick 1.
  m_firstTick = LastTick(m_game).value_or(0) + 1;
  if (m_shared->IsTimeToSend(ticksPassed)) m_shared->SendTick(m_game.TakeInput(m_shared->LocalPlayer()));

  // A difference is reported once; sending above goes on regardless.
  if (m_differs) return;
  if (std::optional<std::int32_t> tick = m_shared->DifferingTick()) {
    m_differs = true;
    FrameBase* frame = m_game.CurrentFrameBase().get();
    GameCallbacks& callbacks = m_game.Callbacks();
    callbacks.Invoke(callbacks.OnChecksumError, m_game, ChecksumError{*tick}, std::span<FrameBase* const>(&frame, 1));
  }
}

bool OnlineTicks::IsDue(std::int32_t tick, bool timeIsUp) const {
  // With tick 10 closed, tick 7 has 4 waiting and runs only when time is up, while tick 6 has 5
  // and runs at once. An update that begins at tick 7 ends with 1006 at the latest.
  std::int32_t waiting = m_shared->Closed() - tick + 1;
  return waiting > 0 && (timeIsUp || waiting > UsualLag) && tick - m_firstTick < MostTicksInUpdate;
}

void OnlineTicks::TickDone(std::int32_t tick) {
  m_shared->Forget(tick);
  // An interval of 0 turns checksums off and must not reach the modulo. With 60, ticks 60 and 120
  // send one.
  if (m_checksumInterval > 0 && tick % m_checksumInterval == 0) {
    m_shared->SendChecksum(tick, m_game.ComputeChecksum());
  }
}

}  // namespace simulation
