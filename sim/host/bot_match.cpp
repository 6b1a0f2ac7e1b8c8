/*
 * Sets up a match between two bots and drives it in fixed steps. Both decks and the seed go into
 * the match arguments, with home as player 0 and away as player 1, the same numbers that the bots
 * get.
 */
#include "sim/host/bot_match.h"

#include <fmt/format.h>

namespace Kalvon::ZarnVorda {
namespace {

MatchArguments ArgumentsOf(const SDK::GameData& gameData, const SDK::MatchSetup& setup, const SDK::BotData& home,
                           const SDK::BotData& away, std::int32_t seed) {
  MatchArguments arguments;
  arguments.runtimeConfig.seed = seed;
  arguments.sessionConfig = CreateSessionConfig(setup.totalPlayers, false, gameData.quantumSessionSettings);
  arguments.players = {PlayerOf(home, setup), PlayerOf(away, setup)};
  return arguments;
}

}  // namespace

RuntimePlayer PlayerOf(const SDK::BotData& bot, const SDK::MatchSetup& setup) {
  RuntimePlayer player;
  for (const SDK::BotDeckCardData& card : bot.botDeck->cards) {
    // A deck entry is the card's name and level: a card whose level the setup turns into 5 ends in
    // "_5".
    player.deck.push_back(fmt::format("{}_{}", card.cardName, setup.GetCardLevel(card.level)));
  }
  player.experienceLevel = static_cast<std::uint8_t>(bot.experienceLevel);
  player.debug = GlobalDebugSettings::attributes;
  player.debugAttributes.emplace();
  return player;
}

// The match has to be declared before the bots in the class, since they take a reference to it.
// Seed 5 gives the bots 11 and 12, seed 6 gives 13 and 14, so neighbouring matches share none. The
// cast comes first so that large seeds wrap instead of overflowing.
BotMatch::BotMatch(const SDK::GameData& gameData, const SDK::MatchSetup& setup, const SDK::BotData& home,
                   const SDK::BotData& away, std::int32_t seed)
    : m_match(ArgumentsOf(gameData, setup, home, away, seed)),
      m_home(m_match, 0, home, static_cast<std::uint32_t>(seed) * 2 + 1),
      m_away(m_match, 1, away, static_cast<std::uint32_t>(seed) * 2 + 2),
      m_tickLength(1.0f / static_cast<float>(gameData.quantumSessionSettings.updateFps)) {}

void BotMatch::Tick() {
  // The bots act before the match moves on, so what they ask for is there when Update runs.
  m_home.Tick(m_tickLength);
  m_away.Tick(m_tickLength);
  m_match.Update(m_tickLength);
}

}  // namespace Kalvon::ZarnVorda
