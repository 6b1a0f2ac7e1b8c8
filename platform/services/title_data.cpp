/*
 * Loads the shipped tables and replaces their relative dates by real ones, counted from the UTC
 * day of the given time. A text that does not fit the date form from end to end stays as it is.
 */
#include "platform/services/title_data.h"

#include <fmt/format.h>

#include <charconv>
#include <chrono>
#include <optional>

#include "platform/base/json.h"
#include "platform/base/json_folder.h"
#include "platform/base/text.h"

namespace services {
namespace {

using namespace std::chrono;

// A signed number at the front of the text, which it leaves.
std::optional<int> TakeNumber(std::string_view& text) {
  // The sign is required. On failure, an overflowing number included, the text is left untouched.
  if (!text.starts_with('+') && !text.starts_with('-')) return std::nullopt;
  int number = 0;
  auto result = std::from_chars(text.data() + 1, text.data() + text.size(), number);
  if (result.ec != std::errc()) return std::nullopt;
  if (text[0] == '-') number = -number;
  text.remove_prefix(static_cast<std::size_t>(result.ptr - text.data()));
  return number;
}

std::optional<sys_seconds> Resolve(std::string_view text, sys_days today) {
  if (text.size() < 2 || text[0] != '@') return std::nullopt;
  // The difference of two weekdays is 0 to 6, so on a Sunday this is the day six days before.
  sys_days monday = today - (weekday(today) - Monday);
  sys_seconds date;
  std::size_t length = 2;
  if (text[1] == 'D') {
    date = today;
  } else if (text[1] == 'W') {
    date = monday;
  } else if (text[1] >= '1' && text[1] <= '7') {
    sys_days day = monday + days(text[1] - '1');
    // On a Wednesday "@3" is today, and "@2" is Tuesday of next week.
    date = day < today ? day + days(7) : day;
  } else if (text[1] == 'T' && text.size() > 2 && text[2] >= '0' && text[2] <= '3') {
    // Monday 1970-01-05 is day 4, so its week is (4 + 3) / 7 = 1. There "@T1" gives that same
    // Monday, and "@T0" lies (0 - 1 + 4) % 4 = 3 weeks ahead.
    int week = (monday.time_since_epoch().count() + 3) / 7;  // 1970 began on a Thursday
    date = monday + days(7 * ((text[2] - '0' - week % 4 + 4) % 4));
    length = 3;
  } else {
    return std::nullopt;
  }
  text.remove_prefix(length);

  // Tried on a copy, as a colon after the number makes it an hour: "@D+09:30" has no days, while
  // "@D-2+09:30" takes -2 as days and leaves "+09:30".
  std::string_view rest = text;
  if (auto number = TakeNumber(rest); number && !rest.starts_with(':')) {
    date += days(*number);
    text = rest;
  }
  if (auto hour = TakeNumber(text)) {
    if (!text.starts_with(':')) return std::nullopt;
    int minute = 0;
    auto result = std::from_chars(text.data() + 1, text.data() + text.size(), minute);
    if (result.ec != std::errc()) return std::nullopt;
    text.remove_prefix(static_cast<std::size_t>(result.ptr - text.data()));
    date += hours(*hour) + minutes(minute);
  }
  // Anything left over means it was no date: "@Daily" starts like "@D" but is kept.
  return text.empty() ? std::optional(date) : std::nullopt;
}

std::string ToIso(sys_seconds time) {
  sys_days day = floor<days>(time);
  year_month_day date(day);
  hh_mm_ss clock(time - day);
  return fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:00Z", static_cast<int>(date.year()),
                     static_cast<unsigned>(date.month()), static_cast<unsigned>(date.day()), clock.hours().count(),
                     clock.minutes().count());
}

// Takes the value by copy, yet its changes must reach the caller's data, so it relies on copies
// sharing their content. Texts are replaced as entries of a map, not as items of a list.
void ResolveIn(base::Value value, sys_days today) {
  for (const base::Value& item : value.Items()) ResolveIn(item, today);
  // Collected first, so that the map is not changed while its entries are being walked.
  std::vector<std::pair<std::string, base::Value>> changes;
  for (const auto& [key, inner] : value.Entries()) {
    if (auto text = inner.As<std::string_view>()) {
      auto date = Resolve(*text, today);
      if (!date) continue;
      bool asNumber = key == "opening" || key == "closing";
      changes.emplace_back(key, asNumber ? base::Value(std::int64_t{date->time_since_epoch().count()} * 1000)
                                         : base::Value(ToIso(*date)));
    } else {
      ResolveIn(inner, today);
    }
  }
  for (auto& [key, date] : changes) value.Set(key, date);
}

}  // namespace

void ResolveDates(base::Value& data, std::int64_t now) {
  ResolveIn(data, floor<days>(sys_time<milliseconds>(milliseconds(now))));
}

base::Value ReadTitleData(const std::filesystem::path& folder, std::int64_t now) {
  base::Value data = base::ReadJsonFolder(folder);
  // Hashed before the dates are resolved; otherwise the same tables would get another hash on
  // another day.
  data.Set("contentHash", fmt::format("{:08x}", base::HashOf(base::WriteJson(data))));
  ResolveDates(data, now);
  return data;
}

}  // namespace services
