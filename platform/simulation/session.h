#pragma once
// Runs a game in time: alone on this device, against another player, or from a recording.
//
//   Session session({.runtimeConfig = config, .config = settings, .game = game});
//   session.Join(userId, 2, 0);
//   session.Update(seconds);   // once per engine frame; ticks, events and call-backs happen inside

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "platform/simulation/communicator.h"
#include "platform/simulation/game.h"
#include "platform/simulation/input.h"
#include "platform/simulation/session_config.h"

namespace simulation {

class TickSource;

enum class SessionMode : std::int32_t { Multiplayer, Local, Replay };

struct SessionArguments {
  SessionMode mode = SessionMode::Local;
  Bytes runtimeConfig = {};
  SessionConfig config = {};
  std::shared_ptr<Game> game = {};
  std::shared_ptr<Communicator> communicator = {};  // Multiplayer only
  std::shared_ptr<InputStore> replayInputs = {};    // Replay only
  std::int32_t initialTick = 0;
  Bytes initialFrame = {};  // empty: a new frame 0
};

class Session {
 public:
  explicit Session(SessionArguments arguments);  // throws SimulationError
  // Without `Destroy` a session just falls silent: call-backs, communicator and room stay for the next one.
  ~Session();
  Session(const Session&) = delete;
  Session& operator=(const Session&) = delete;

  void Join(const std::string& clientId, std::int32_t localPlayerCount, std::int32_t initialTick);
  void Update(float seconds);

  std::shared_ptr<FrameBase> FrameVerified() const { return m_game->VerifiedFrameBase(); }
  std::int32_t FrameNumber() const;  // the last tick; 0 before the first
  const std::vector<std::int32_t>& LocalPlayers() const { return m_localPlayers; }
  Game& GetGame() const { return *m_game; }

  // Ends the game and leaves the room. Inside `Update` it takes effect when that returns.
  void Destroy();

 private:
  enum class State { Created, Joined, Started, Destroyed };

  void StartGame();
  void RunDueTicks(double ticksPassed);

  SessionMode m_mode;
  SessionConfig m_config;
  std::shared_ptr<Game> m_game;
  std::shared_ptr<Communicator> m_communicator;
  std::unique_ptr<TickSource> m_source;
  std::vector<std::int32_t> m_localPlayers;

  State m_state = State::Created;
  bool m_updating = false, m_destroyAfterUpdate = false;
  double m_time = 0;  // not yet simulated, in ticks
};

}  // namespace simulation
