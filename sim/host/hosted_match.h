#pragma once
// One running match on this device: its session, and the way in for those who play it from here.
//
//   HostedMatch match({.runtimeConfig = config, .sessionConfig = settings, .players = players});
//   match.Update(seconds);                     // once per engine frame
//   match.PlayCard(player, handIndex, place);  // works from the next tick on

#include <memory>
#include <string>
#include <vector>

#include "platform/base/lifetime.h"
#include "platform/simulation/session.h"
#include "sim/host/runtime_config.h"
#include "sim/schema/match_game.h"
#include "sim/schema/runtime_player.h"

namespace Kalvon::ZarnVorda {

struct MatchSnapshot {
  std::int32_t tick = 0;
  Bytes frame;  // none: the match begins
};

struct MatchArguments {
  SessionMode mode = SessionMode::Local;
  RuntimeConfig runtimeConfig{};
  SessionConfig sessionConfig{};
  std::vector<RuntimePlayer> players{};  // those who play from here, online only one; a replay brings them itself
  std::shared_ptr<InputStore> replay{};
  MatchSnapshot snapshot{};
  std::shared_ptr<simulation::Communicator> communicator{};  // online only
  std::string clientId = "local";
};

// The match's assets have to be in the database before.
class HostedMatch : public base::Lifetime {
 public:
  explicit HostedMatch(MatchArguments arguments);  // throws SimulationError

  void Update(float seconds);
  void Tick() { Update(TickLength()); }

  // After a connection loss it goes on from its last frame, in a new game and session. Call-backs and record stay.
  void Reconnect();
  void Destroy();  // tells the call-backs and ends them; inside an update it takes effect when that returns

  GameCallbacks& Callbacks() const { return *m_callbacks; }
  float TickLength() const { return 1.0f / static_cast<float>(m_arguments.sessionConfig.updateFPS); }
  MatchGame& Game() const { return *m_game; }
  Session& GetSession() const { return *m_session; }
  Frame* CurrentFrame() const { return m_game->CurrentFrame(); }  // none before the first update
  bool IsOver() const;
  // It will never be over: a player's data were refused, or the rules fail again and again on a damaged snapshot.
  bool IsBroken() const;
  bool HasRunOut() const;  // a replay of a match that was left before its end
  MatchSnapshot TakeSnapshot() const;

  // ---- What a player does

  void SelectCard(std::int32_t player, std::uint8_t handIndex);
  void PlayCard(std::int32_t player, std::uint8_t handIndex, FPVector2 position);
  void SendEmoji(std::int32_t player, std::int32_t emojiIndex);
  void SelectPlayType(std::int32_t player, PlayType playType);
  void ForceUserTeamWin(std::int32_t player);
  void ForceOpponentTeamWin(std::int32_t player);

 private:
  void Join(std::shared_ptr<MatchGame> game, const MatchSnapshot& from);
  void SendPlayerData();
  Input& PendingInput(std::int32_t player);

  MatchArguments m_arguments;
  std::shared_ptr<GameCallbacks> m_callbacks = std::make_shared<GameCallbacks>();
  std::vector<Input> m_pendingInputs;  // each player's next one; taken once, or a pressed button would stay pressed
  std::shared_ptr<MatchGame> m_game;
  std::unique_ptr<Session> m_session;
};

}  // namespace Kalvon::ZarnVorda
