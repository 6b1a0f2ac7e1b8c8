#include "sim/host/hosted_match.h"

#include <fmt/format.h>

namespace Kalvon::ZarnVorda {

HostedMatch::HostedMatch(MatchArguments arguments)
    : m_config(arguments.sessionConfig),
      m_players(std::move(arguments.players)),
      m_pendingInputs(static_cast<std::size_t>(m_config.playerCount)) {
  auto callbacks = std::make_shared<GameCallbacks>();
  callbacks->OnGameStart.Add(*this, [this](simulation::Game& game) {
    for (std::size_t player = 0; player < m_players.size(); ++player) {
      game.SendPlayerData(static_cast<std::int32_t>(player), m_players[player].ToByteArray());
    }
  });
  callbacks->OnPollInput.Add(*this, [this](simulation::Game&, std::int32_t player, PolledInput& polled) {
    polled.data = EncodeRecord(std::exchange(PendingInput(player), {}));
    polled.flags = simulation::Repeatable;
  });

  m_game = std::make_shared<MatchGame>(callbacks);
  m_session = std::make_unique<Session>(SessionArguments{
      .mode = arguments.mode,
      .runtimeConfig = arguments.runtimeConfig.ToByteArray(),
      .config = m_config,
      .game = m_game,
      .replayInputs = arguments.replay,
      .initialTick = arguments.snapshot.tick,
      .initialFrame = arguments.snapshot.frame,
  });
  m_session->Join("local", m_config.playerCount, arguments.snapshot.tick);
}

void HostedMatch::Update(float seconds) {
  if (!IsBroken()) m_session->Update(seconds);
}

bool HostedMatch::IsBroken() const {
  constexpr std::int32_t HopelessFailures = 50;
  const Frame* f = CurrentFrame();
  if (!f) return false;
  if (f->Globals().matchStarted) return f->SystemFailures() >= HopelessFailures;
  for (std::int32_t player = 0; player < f->PlayerCount(); ++player) {
    if (f->PlayerData(player).empty()) return false;
  }
  return true;
}

bool HostedMatch::IsOver() const {
  const Frame* f = CurrentFrame();
  return f && f->Globals().matchFinished;
}

MatchSnapshot HostedMatch::TakeSnapshot() const {
  const Frame* f = CurrentFrame();
  return f ? MatchSnapshot{f->Number(), f->Serialize()} : MatchSnapshot{};
}

void HostedMatch::SelectCard(std::int32_t player, std::uint8_t handIndex) {
  m_game->SendCommand(player, SelectCardCommand{handIndex});
}
void HostedMatch::PlayCard(std::int32_t player, std::uint8_t handIndex, FPVector2 position) {
  m_game->SendCommand(player, PlayCardCommand{handIndex, position});
}
void HostedMatch::SendEmoji(std::int32_t player, std::int32_t emojiIndex) {
  m_game->SendCommand(player, EmojiCommand{emojiIndex});
}

void HostedMatch::SelectPlayType(std::int32_t player, PlayType playType) {
  PendingInput(player).selectPlayType = {true, playType};
}
void HostedMatch::ForceUserTeamWin(std::int32_t player) { PendingInput(player).forceUserTeamWin = true; }
void HostedMatch::ForceOpponentTeamWin(std::int32_t player) { PendingInput(player).forceOpponentTeamWin = true; }

Input& HostedMatch::PendingInput(std::int32_t player) { return m_pendingInputs.at(static_cast<std::size_t>(player)); }

}  // namespace Kalvon::ZarnVorda
