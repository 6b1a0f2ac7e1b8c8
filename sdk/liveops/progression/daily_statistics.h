#pragma once
// The profile's records of the day: the counters that the backend starts afresh,
// and the challenges that they completed.

#include <map>
#include <vector>

#include "platform/base/date_time.h"
#include "platform/base/value.h"

namespace Kalvon::SDK {

struct DailyStatistics {
  std::int64_t startDate = 0;  // Unix milliseconds
  std::int64_t endDate = 0;
  base::Value statistics = base::Value::Map();  // under flattened keys: "matches.won"

  DailyStatistics() = default;
  explicit DailyStatistics(const base::Value& dailyStatistics);  // "dailyStatistics" of the profile document

  void ProcessBackendData(const DailyStatistics* data);  // a copy of its own; null empties it

  // By the UTC calendar, on the server's clock unless a time is given.
  bool IsTodayStatistics() const;
  bool IsTodayStatistics(base::DateTime today) const;
  std::int64_t RemainingTime() const;  // milliseconds until the end date; 0 for today's
  std::int64_t RemainingTime(base::DateTime today) const;
};

using DailyStatisticsData = DailyStatistics;

struct CompletedDailyChallenges {
  std::int64_t date = 0;                   // the start of the day's statistics
  std::map<std::string, bool> challenges;  // by id: whether it is claimed

  // From "completedDailyChallenges" of the profile document; what has no date above 0 or no list is left out.
  static std::vector<CompletedDailyChallenges> ReadAll(const base::Value& days);
};

}  // namespace Kalvon::SDK
