#pragma once
// Two bots play each other on this device.

#include "sdk/gamedata/game_data.h"
#include "sim/host/basic_bot.h"

namespace Kalvon::ZarnVorda {

// A bot's deck as the match wants it, at the levels that the match type allows.
RuntimePlayer PlayerOf(const SDK::BotData& bot, const SDK::MatchSetup& setup);

class BotMatch {
 public:
  BotMatch(const SDK::GameData& gameData, const SDK::MatchSetup& setup, const SDK::BotData& home,
           const SDK::BotData& away, std::int32_t seed);

  void Tick();
  HostedMatch& Match() { return m_match; }

 private:
  HostedMatch m_match;
  BasicBot m_home, m_away;
  float m_tickLength;
};

}  // namespace Kalvon::ZarnVorda
