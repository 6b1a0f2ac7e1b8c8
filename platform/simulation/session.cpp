/*
 * Turns elapsed engine time into whole game ticks. The constructor configures or restores the game
 * and picks the tick source for the mode; `Join` has to follow before `Update` will run. An update
 * waits until the source is ready, starts the game once, and runs the ticks that the source calls
 * due, with one input per player. `m_time` carries the unspent part of a tick to the next update
 * and is handed to the view. `Destroy` inside an update is put off until its end.
 */
#include "platform/simulation/session.h"

#include <fmt/core.h>

#include <cmath>

#include "platform/simulation/log.h"
#include "platform/simulation/online_ticks.h"
#include "platform/simulation/tick_source.h"

namespace simulation {
namespace {

constexpr std::int32_t MaxTick = 1 << 30;  // leaves room to count on

void Require(bool condition, std::string_view reason) {
  if (!condition) throw SimulationError(fmt::format("no session: {}", reason));
}

std::unique_ptr<TickSource> MakeSource(const SessionArguments& arguments) {
  const SessionConfig& config = arguments.config;
  switch (arguments.mode) {
    case SessionMode::Local:
      return std::make_unique<LocalTicks>(*arguments.game);
    case SessionMode::Replay:
      Require(arguments.replayInputs != nullptr, "the replay has no inputs");
      return std::make_unique<ReplayTicks>(arguments.replayInputs, config.playerCount);
    case SessionMode::Multiplayer:
      Require(arguments.communicator != nullptr, "no room to play in");
      Require(config.playerCount == 2, "an online match has two players");
      return std::make_unique<OnlineTicks>(*arguments.game, *arguments.communicator, config.checksumInterval);
  }
  throw SimulationError("no session: unknown mode");
}

}  // namespace

Session::Session(SessionArguments arguments)
    : m_mode(arguments.mode),
      m_config(arguments.config),
      m_game(arguments.game),
      m_communicator(arguments.communicator) {
  Require(m_game != nullptr, "no game");
  Require(m_config.updateFPS >= 1, "the update rate is below 1");
  Require(m_config.playerCount >= 1 && m_config.playerCount <= m_game->MaxPlayers(), "wrong number of players");
  if (m_config.runInBackgroundThread) {
    SessionLog().Warning("a match runs on the main thread, whatever its settings say");
  }
  m_game->Configure(std::move(arguments.runtimeConfig), m_config);
  if (!arguments.initialFrame.empty()) m_game->Restore(arguments.initialFrame);
  // Checked after `Restore`, because `FrameNumber` reads the game's own frame. It gives 0 without
  // one, so initialTick must then be 0.
  Require(FrameNumber() == arguments.initialTick, "the initial frame is of another tick");
  Require(arguments.initialTick <= MaxTick, "the initial frame is beyond any match");
  m_source = MakeSource(arguments);
}

Session::~Session() = default;

void Session::Join(const std::string& clientId, std::int32_t localPlayerCount, std::int32_t initialTick) {
  if (m_state != State::Created || initialTick != FrameNumber() || localPlayerCount < 1 ||
      localPlayerCount > m_config.playerCount) {
    throw SimulationError(
        fmt::format("{} cannot join with {} players at tick {}", clientId, localPlayerCount, initialTick));
  }
  m_localPlayers = m_source->LocalPlayers(localPlayerCount);
  if (m_mode != SessionMode::Replay) m_game->AcceptSendingsOf(m_localPlayers);
  m_state = State::Joined;
}

std::int32_t Session::FrameNumber() const {
  std::shared_ptr<FrameBase> frame = FrameVerified();
  return frame ? frame->Number() : 0;
}

void Session::Update(float seconds) {
  if (m_updating || m_state == State::Created || m_state == State::Destroyed) {
    SessionLog().Error(m_updating ? "update inside an update ignored" : "update of a session that does not run");
    return;
  }
  // NaN, infinity and negative time count as no time, since they would spoil the running sum in
  // `m_time`.
  if (!std::isfinite(seconds) || seconds < 0) seconds = 0;

  m_updating = true;
  if (m_state == State::Started || m_source->GetReady(seconds)) {
    if (m_state == State::Joined) StartGame();
    RunDueTicks(double{seconds} * m_config.updateFPS);
    m_game->UpdateView(static_cast<float>(std::min(m_time, 1.0)));
  }
  m_updating = false;
  if (m_destroyAfterUpdate) Destroy();
}

void Session::StartGame() {
  m_state = State::Started;
  GameCallbacks& callbacks = m_game->Callbacks();
  // Read before `StartNew`, so that it tells only of a frame restored by the constructor.
  bool fromSnapshot = FrameVerified() != nullptr;
  if (!fromSnapshot) m_game->StartNew();
  callbacks.Invoke(callbacks.OnGameStart, *m_game);
  if (fromSnapshot) callbacks.Invoke(callbacks.OnGameStartFromSnapshot, *m_game, FrameNumber());
}

void Session::RunDueTicks(double ticksPassed) {
  m_source->BeginUpdate(ticksPassed);
  m_time += ticksPassed;
  std::int32_t tick = FrameNumber() + 1;
  for (bool isDue = m_source->IsDue(tick, m_time >= 1); isDue; ++tick) {
    m_time = std::max(m_time - 1, 0.0);
    InputSet inputs{tick, {}};
    for (std::int32_t player = 0; player < m_config.playerCount; ++player) {
      TickInput input = m_source->TakeInput(tick, player);
      input.tick = tick;
      input.playerIndex = player;
      inputs.inputs.push_back(std::move(input));
    }
    // Asked before this tick runs, because the frame to keep is the one before the update's last
    // tick. With 2.4 ticks of time on a local source, the first tick leaves 1.4 and another is
    // due; the second leaves 0.4, so the frame is kept and the loop ends.
    isDue = m_source->IsDue(tick + 1, m_time >= 1);
    if (!isDue) m_game->KeepPreviousFrame();
    m_game->RunTick(inputs);
    m_source->TickDone(tick);
  }
  // The source holds the next tick back though its time has come. The backlog is cut so that no
  // burst of ticks follows: 3.2 becomes 1 online and 0 in a replay.
  if (m_time >= 1) m_time = std::min(m_time, m_source->TimeKeptWaiting());
}

void Session::Destroy() {
  if (m_updating) {
    m_destroyAfterUpdate = true;
    return;
  }
  if (m_state == State::Destroyed) return;
  // Set before the call-back, so that a `Destroy` from within it returns at once.
  m_state = State::Destroyed;
  GameCallbacks& callbacks = m_game->Callbacks();
  callbacks.Invoke(callbacks.OnGameDestroyed, *m_game);
  callbacks.Dispose();
  if (m_communicator) {
    m_communicator->RemoveEventListener();
    m_communicator->Destroy();
  }
}

}  // namespace simulation
