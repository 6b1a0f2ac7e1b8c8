/*
 * Runs one match by tying a game to a session and passing the local players' wishes to it. Card
 * plays and emojis go out as commands at once, while play types and forced wins wait in
 * m_pendingInputs until the session polls. The call-backs and pending inputs belong to the match
 * and not to the game, so they outlast a reconnection, which replaces both game and session.
 * Frames answer the questions about state, and there may be none yet.
 */
#include "sim/host/hosted_match.h"

#include "sim/host/written_frames.h"

namespace Kalvon::ZarnVorda {

HostedMatch::HostedMatch(MatchArguments arguments)
    : m_arguments(std::move(arguments)), m_pendingInputs(Frame::MaxPlayers) {
  m_callbacks->OnGameStart.Add(*this, [this](simulation::Game&) { SendPlayerData(); });
  m_callbacks->OnPollInput.Add(*this, [this](simulation::Game&, std::int32_t player, PolledInput& polled) {
    // The exchange leaves an empty input behind, so each wish reaches a single poll.
    polled.data = EncodeRecord(std::exchange(PendingInput(player), {}));
  });
  if (m_arguments.mode == SessionMode::Replay) TakeWrittenFrames(*m_callbacks, *this, m_arguments.replay);
  Join(std::make_shared<MatchGame>(m_callbacks), m_arguments.snapshot);
}

void HostedMatch::Join(std::shared_ptr<MatchGame> game, const MatchSnapshot& from) {
  auto session = std::make_unique<Session>(SessionArguments{
      .mode = m_arguments.mode,
      .runtimeConfig = m_arguments.runtimeConfig.ToByteArray(),
      .config = m_arguments.sessionConfig,
      .game = game,
      .communicator = m_arguments.communicator,
      .replayInputs = m_arguments.replay,
      .initialTick = from.tick,
      .initialFrame = from.frame,
  });
  const bool online = m_arguments.mode == SessionMode::Multiplayer;
  session->Join(m_arguments.clientId, online ? 1 : m_arguments.sessionConfig.playerCount, from.tick);
  // The members change only after the new session has joined. If that throws, m_session and m_game
  // are still the former ones.
  m_session = std::move(session);
  m_game = std::move(game);
}

// Also after a reconnection, which may have swallowed them. A match that has started takes no notice.
void HostedMatch::SendPlayerData() {
  const std::vector<std::int32_t>& numbers = m_session->LocalPlayers();
  // Pairs the local numbers with the players in order and stops at the shorter list.
  for (std::size_t i = 0; i < std::min(numbers.size(), m_arguments.players.size()); ++i) {
    m_game->SendPlayerData(numbers[i], m_arguments.players[i].ToByteArray());
  }
}

void HostedMatch::Reconnect() {
  auto game = std::make_shared<MatchGame>(m_callbacks);
  game->ContinueFrom(*m_game);
  // The snapshot still comes from the old game, since m_game is replaced only at the end of Join.
  // Without a frame it is empty, and the match begins anew.
  Join(std::move(game), TakeSnapshot());
}

void HostedMatch::Destroy() { m_session->Destroy(); }

void HostedMatch::Update(float seconds) {
  if (!IsBroken()) m_session->Update(seconds);
}

bool HostedMatch::IsBroken() const {
  constexpr std::int32_t HopelessFailures = 50;
  const Frame* f = CurrentFrame();
  if (!f) return false;
  if (f->Globals().matchStarted) return f->SystemFailures() >= HopelessFailures;
  // Before the start, one player without data means that the match is still waiting. If all data
  // are there and it hasn't started, it counts as broken, and Update stops driving the session.
  for (std::int32_t player = 0; player < f->PlayerCount(); ++player) {
    if (f->PlayerData(player).empty()) return false;
  }
  return true;
}

bool HostedMatch::IsOver() const {
  const Frame* f = CurrentFrame();
  return f && f->Globals().matchFinished;
}

bool HostedMatch::HasRunOut() const { return m_arguments.replay && m_arguments.replay->Finished() && !IsOver(); }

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

// A number outside 0 to Frame::MaxPlayers - 1 throws std::out_of_range.
Input& HostedMatch::PendingInput(std::int32_t player) { return m_pendingInputs.at(static_cast<std::size_t>(player)); }

}  // namespace Kalvon::ZarnVorda
