/*
 * Reads the day's counters and the records of completed challenges from the profile, and tells
 * whether the counters belong to the current day.
 */
#include "sdk/liveops/progression/daily_statistics.h"

#include "platform/base/dictionary_tools.h"
#include "sdk/core/clock.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/rows.h"

namespace Kalvon::SDK {

DailyStatistics::DailyStatistics(const Value& dailyStatistics)
    : startDate(dailyStatistics["date"]["startDate"].As<std::int64_t>().value_or(0)),
      endDate(dailyStatistics["date"]["endDate"].As<std::int64_t>().value_or(0)),
      statistics(base::StatsToDictionary(dailyStatistics["statistics"], ".")) {}

void DailyStatistics::ProcessBackendData(const DailyStatistics* data) {
  *this = data ? *data : DailyStatistics();
  // Detaches the counters from those of the source, so that a later change to one does not show in
  // the other.
  statistics = statistics.Clone();
}

bool DailyStatistics::IsTodayStatistics() const { return IsTodayStatistics(Core::Instance()->Clock()->Time()); }

bool DailyStatistics::IsTodayStatistics(base::DateTime today) const {
  return base::DateTime{startDate}.Day() == today.Day();
}

std::int64_t DailyStatistics::RemainingTime() const { return RemainingTime(Core::Instance()->Clock()->Time()); }

std::int64_t DailyStatistics::RemainingTime(base::DateTime today) const {
  // The maximum keeps the result from going negative: with an end of 500 and a time of 800 it is
  // 800 - 800 = 0.
  return IsTodayStatistics(today) ? 0 : std::max(endDate, today.milliseconds) - today.milliseconds;
}

std::vector<CompletedDailyChallenges> CompletedDailyChallenges::ReadAll(const Value& days) {
  std::vector<CompletedDailyChallenges> records;
  for (const auto& [key, entries] : days.Entries()) {
    // A key that is no number becomes 0 and is dropped by the next test.
    const std::int64_t date = base::ToLong(key).value_or(0);
    if (date <= 0 || !entries.IsList()) continue;
    CompletedDailyChallenges& record = records.emplace_back();
    record.date = date;
    for (const Value& entry : entries.Items()) {
      const auto id = entry["id"].As<std::string>();
      // The index operator creates the entry as false before the lookup. A challenge without
      // "claimed" is therefore kept as completed but unclaimed, which DailyChallenges::Load takes
      // as a mark.
      if (id) base::TryGetBool(entry, "claimed", record.challenges[*id], EOnNotFound::Nothing);
    }
  }
  return records;
}

}  // namespace Kalvon::SDK
