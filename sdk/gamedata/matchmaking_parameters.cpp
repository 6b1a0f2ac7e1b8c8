/*
 * Reads one set of matchmaking parameters and answers how long to wait between ticket checks, when
 * a bot steps in, and how a streak shifts the skill rating. Settings for single levels come from a
 * second list, filtered by id, and take precedence over the set's own values. Wait times that
 * cannot be read are replaced by built-in defaults.
 */
#include "sdk/gamedata/matchmaking_parameters.h"

#include <charconv>

#include "platform/base/text.h"

namespace Kalvon::SDK {
namespace {

// The number must fill the whole trimmed text: "12ms", an empty text and a value beyond 32 bits
// all give nullopt. A minus sign is accepted.
std::optional<std::int32_t> ParseTime(std::string_view text) {
  text = base::Trim(text);
  std::int32_t time = 0;
  auto result = std::from_chars(text.data(), text.data() + text.size(), time);
  return result.ec == std::errc() && result.ptr == text.data() + text.size() ? std::optional(time) : std::nullopt;
}

// "2000|6500", or one number.
std::vector<std::int32_t> LoadWaitTime(const Value& settings, std::string_view key,
                                       std::vector<std::int32_t> defaults) {
  std::string text;
  if (!Read(settings, key, text, EOnNotFound::Nothing)) {
    Logger::LogError("Failed to get wait time with key {}", key);
    return defaults;
  }
  std::vector<std::int32_t> times;
  bool good = true;
  for (std::string_view part : base::Split(text, '|')) {
    if (auto time = ParseTime(part)) {
      times.push_back(*time);
    } else {
      Logger::LogError("could not parse time \"{}\" in {}:{}", part, key, text);
      good = false;
    }
  }
  // One bad part discards the whole list, since a gap would shift later times to earlier checks.
  // The loop still runs to its end, so each bad part is logged.
  return good ? times : defaults;
}

MatchmakingParameters::StreakBreaker ReadBreaker(const Value& settings, const std::string& type,
                                                 std::int32_t direction) {
  MatchmakingParameters::StreakBreaker breaker{.direction = direction};
  Read(settings, type + "StreakThreshold", breaker.streakThreshold, EOnNotFound::Nothing);
  Read(settings, type + "StreakSkillOffset", breaker.streakSkillOffset, EOnNotFound::Nothing);
  Read(settings, type + "StreakSkillFactor", breaker.streakSkillFactor, EOnNotFound::Nothing);
  return breaker;
}

}  // namespace

// With threshold 3, offset 20, factor 50 and streak 5, the increase is 2 * 20 = 40, halved to 20.
// A rating of 1000 becomes 1040 with direction 1 and 960 with direction -1. At streak 3 it stays
// 1000.
std::int32_t MatchmakingParameters::StreakBreaker::Calculate(std::int32_t skillRating, std::int32_t streak) const {
  if (streak <= streakThreshold) return skillRating;
  double increase = static_cast<double>(streak - streakThreshold) * streakSkillOffset;
  // The factor is a percentage, and 0 means no scaling, the same as 100.
  if (streakSkillFactor != 0) increase *= streakSkillFactor / 100.0;
  return static_cast<std::int32_t>(skillRating + direction * (streakSkillOffset + increase));
}

MatchmakingParameters::MatchmakingParameters(const Value& row, const Value& levelRows) : data(row) {
  Read(row, "Id", id);
  Read(row, "MatchBotSeconds", m_matchBotSeconds);
  Read(row, "TicketDurationSeconds", ticketDurationSeconds);
  Read(row, "AlwaysBotsTrophiesThreshold", alwaysBotsTrophiesThreshold);
  m_ticketQueryTimeUser = LoadWaitTime(row, "TicketQueryTimeUser", {2000, 6500});
  m_ticketQueryTimeBot = LoadWaitTime(row, "TicketQueryTimeBot", {6000});
  winStreakBreaker = ReadBreaker(row, "Win", 1);
  loseStreakBreaker = ReadBreaker(row, "Lose", -1);

  for (const Value& levelRow : levelRows.Items()) {
    // A row without a readable id compares as unequal and is skipped as well.
    if (levelRow["id"].As<std::string_view>() != id) continue;
    Level entry;
    Read(levelRow, "level", entry.level, EOnNotFound::Nothing);
    Read(levelRow, "matchBotSeconds", entry.matchBotSeconds, EOnNotFound::Nothing);
    // Set after the level is read and before the optional key, so a row without that key maps the
    // level to itself.
    entry.fakeLevelParameter = entry.level;
    Read(levelRow, "fakeLevelParameter", entry.fakeLevelParameter, EOnNotFound::Nothing);
    levelParameters.emplace(entry.level, entry);  // the first row of a level counts
  }
}

std::int32_t MatchmakingParameters::GetTicketQueryTime(std::size_t checkCount, bool isBot) const {
  const auto& times = isBot ? m_ticketQueryTimeBot : m_ticketQueryTimeUser;
  // The last time repeats: with 2000 and 6500, check 0 waits 2000 and all later ones 6500. The
  // list must not be empty, because size() - 1 would wrap around.
  return times[std::min(checkCount, times.size() - 1)];
}

// A level's own value replaces the general one and is not added to it.
std::int32_t MatchmakingParameters::MatchBotSeconds(std::int32_t experienceLevel) const {
  auto found = levelParameters.find(experienceLevel);
  return found == levelParameters.end() ? m_matchBotSeconds : found->second.matchBotSeconds;
}

std::int32_t MatchmakingParameters::FakeLevelParameter(std::int32_t level) const {
  auto found = levelParameters.find(level);
  // A level without a row stands for itself.
  return found == levelParameters.end() ? level : found->second.fakeLevelParameter;
}

}  // namespace Kalvon::SDK
