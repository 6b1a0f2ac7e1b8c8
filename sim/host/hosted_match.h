#pragma once
// One running match on this device: its session, and the way in for those who play it from here.
//
//   HostedMatch match({.runtimeConfig = config, .sessionConfig = settings, .players = players});
//   match.Update(seconds);                     // once per engine frame
//   match.PlayCard(player, handIndex, place);  // works from the next tick on

#include <memory>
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
  std::vector<RuntimePlayer> players{};  // those who play from here; a replay brings them itself
  std::shared_ptr<InputStore> replay{};
  MatchSnapshot snapshot{};
};

// The match's assets have to be in the database before.
class HostedMatch : public base::Lifetime {
 public:
  explicit HostedMatch(MatchArguments arguments);  // throws SimulationError

  void Update(float seconds);
  void Tick() { Update(1.0f / static_cast<float>(m_config.updateFPS)); }

  MatchGame& Game() const { return *m_game; }
  Session& GetSession() const { return *m_session; }
  Frame* CurrentFrame() const { return m_game->CurrentFrame(); }  // none before the first update
  bool IsOver() const;
  // It will never be over: a player's data were refused, or the rules fail again and again on a damaged snapshot.
  bool IsBroken() const;
  MatchSnapshot TakeSnapshot() const;

  // ---- What a player does

  void SelectCard(std::int32_t player, std::uint8_t handIndex);
  void PlayCard(std::int32_t player, std::uint8_t handIndex, FPVector2 position);
  void SendEmoji(std::int32_t player, std::int32_t emojiIndex);
  void SelectPlayType(std::int32_t player, PlayType playType);
  void ForceUserTeamWin(std::int32_t player);
  void ForceOpponentTeamWin(std::int32_t player);

 private:
  Input& PendingInput(std::int32_t player);

  SessionConfig m_config;
  std::vector<RuntimePlayer> m_players;
  std::vector<Input> m_pendingInputs;  // each player's next one; taken once, or a pressed button would stay pressed
  std::shared_ptr<MatchGame> m_game;
  std::unique_ptr<Session> m_session;
};

}  // namespace Kalvon::ZarnVorda
