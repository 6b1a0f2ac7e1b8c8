#pragma once
// How long a player searches for an opponent, and when a bot takes the place.

#include <map>

#include "sdk/gamedata/rows.h"

namespace Kalvon::SDK {

struct MatchmakingParameters {
  struct Level {
    std::int32_t level = 0;
    std::int32_t matchBotSeconds = 0;
    std::int32_t fakeLevelParameter = 0;  // the level that the ticket carries
  };

  // After more wins or losses in a row than the threshold, the player is matched by another rating than his own.
  struct StreakBreaker {
    std::int32_t direction = 1;  // 1 after wins, -1 after losses
    std::int32_t streakThreshold = 3;
    std::int32_t streakSkillOffset = 10;
    std::int32_t streakSkillFactor = 90;  // percent

    std::int32_t Calculate(std::int32_t skillRating, std::int32_t streak) const;
  };

  std::string id;
  std::int32_t ticketDurationSeconds = 0;
  std::int32_t alwaysBotsTrophiesThreshold = 0;  // below this rating bots are allowed at once
  StreakBreaker winStreakBreaker;
  StreakBreaker loseStreakBreaker;
  std::map<std::int32_t, Level> levelParameters;
  Value data;

  MatchmakingParameters(const Value& row, const Value& levelRows);

  // The wait before the next look at the ticket, milliseconds.
  std::int32_t GetTicketQueryTime(std::size_t checkCount, bool isBot) const;
  // How long to search before bots are allowed.
  std::int32_t MatchBotSeconds(std::int32_t experienceLevel) const;
  std::int32_t FakeLevelParameter(std::int32_t level) const;

 private:
  std::vector<std::int32_t> m_ticketQueryTimeUser;
  std::vector<std::int32_t> m_ticketQueryTimeBot;
  std::int32_t m_matchBotSeconds = 0;
};

}  // namespace Kalvon::SDK
