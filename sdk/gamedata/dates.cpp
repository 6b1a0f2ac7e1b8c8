/*
 * Turns date text into milliseconds since 1970 and milliseconds into short text. ParseDate drives
 * a DateReader, which takes the text from the front piece by piece, so its calls must follow the
 * order in which the parts are written. A text with Z or an offset is reckoned in UTC, one without
 * goes through FromDeviceTime. The two formatters below share no state with the parser.
 */
#include "sdk/gamedata/dates.h"

#include <fmt/format.h>

#include <charconv>
#include <chrono>
#include <ctime>

#include "platform/base/text.h"

namespace Kalvon::SDK {
namespace {

using namespace std::chrono;

// Takes what it recognises from the front of the text.
class DateReader {
 public:
  explicit DateReader(std::string_view text) : m_text(text) {}

  // Wants exactly this many digits: of "5:" a count of 2 gets only one and fails. The leading
  // minus is refused by hand because from_chars would accept it for an int. On failure nothing is
  // taken from the text.
  std::optional<int> Digits(std::size_t count) {
    int number = 0;
    const char* end = m_text.data() + count;
    if (m_text.size() < count || m_text[0] == '-') return std::nullopt;
    if (auto result = std::from_chars(m_text.data(), end, number); result.ec != std::errc() || result.ptr != end) {
      return std::nullopt;
    }
    m_text.remove_prefix(count);
    return number;
  }

  // 0 means no match and leaves the text untouched, which lets ParseDate try for parts that may be
  // absent.
  char AnyOf(std::string_view characters) {
    if (m_text.empty() || characters.find(m_text[0]) == characters.npos) return 0;
    char found = m_text[0];
    m_text.remove_prefix(1);
    return found;
  }

  // The digits behind the point as milliseconds; finer ones are dropped.
  int Fraction() {
    // The weight runs 100, 10, 1, 0, so "5" gives 500 and "1234" gives 123.
    int value = 0, weight = 100;
    for (; !m_text.empty() && m_text[0] >= '0' && m_text[0] <= '9'; m_text.remove_prefix(1), weight /= 10) {
      value += (m_text[0] - '0') * weight;
    }
    return value;
  }

  bool AtEnd() const { return m_text.empty(); }

 private:
  std::string_view m_text;
};

UnixMs FromDeviceTime(year_month_day date, milliseconds time) {
  std::tm local{};
  local.tm_year = static_cast<int>(date.year()) - 1900;
  local.tm_mon = static_cast<int>(static_cast<unsigned>(date.month())) - 1;
  local.tm_mday = static_cast<int>(static_cast<unsigned>(date.day()));
  local.tm_sec = static_cast<int>(floor<seconds>(time).count());
  // With -1 mktime itself works out whether daylight saving applies.
  local.tm_isdst = -1;
  return std::int64_t{std::mktime(&local)} * 1000 + time.count() % 1000;
}

}  // namespace

std::optional<UnixMs> ParseDate(std::string_view text) {
  DateReader reader(base::Trim(text));
  auto y = reader.Digits(4);
  if (!y || !reader.AnyOf("-")) return std::nullopt;
  auto m = reader.Digits(2);
  if (!m || !reader.AnyOf("-")) return std::nullopt;
  auto d = reader.Digits(2);
  if (!d) return std::nullopt;
  year_month_day date{year(*y), month(static_cast<unsigned>(*m)), day(static_cast<unsigned>(*d))};
  // The digits alone would let 2023-02-29 through.
  if (!date.ok()) return std::nullopt;

  milliseconds time{};
  if (reader.AnyOf("T ")) {
    auto hour = reader.Digits(2);
    if (!hour || *hour > 23 || !reader.AnyOf(":")) return std::nullopt;
    auto minute = reader.Digits(2);
    if (!minute || *minute > 59) return std::nullopt;
    time = hours(*hour) + minutes(*minute);
    if (reader.AnyOf(":")) {
      auto second = reader.Digits(2);
      if (!second || *second > 59) return std::nullopt;
      time += seconds(*second);
      if (reader.AnyOf(".")) time += milliseconds(reader.Fraction());
    }
  }

  milliseconds offset{};
  char zone = reader.AnyOf("Z+-");
  if (zone == '+' || zone == '-') {
    auto hour = reader.Digits(2);
    reader.AnyOf(":");
    auto minute = reader.Digits(2);
    if (!hour || !minute) return std::nullopt;
    // A zone ahead of UTC has a positive offset, which is subtracted at the end: 12:00+02:00 is
    // 10:00 UTC.
    offset = (hours(*hour) + minutes(*minute)) * (zone == '+' ? 1 : -1);
  }
  if (!reader.AtEnd()) return std::nullopt;
  if (!zone) return FromDeviceTime(date, time);
  return duration_cast<milliseconds>(sys_days(date).time_since_epoch() + time - offset).count();
}

// Whole days drop out and times below 0 count as 0: 90061000 gives "01:01:01".
std::string ToTimeText(std::int64_t time) {
  std::int64_t seconds = time > 0 ? time / 1000 % 86400 : 0;
  return fmt::format("{:02}:{:02}:{:02}", seconds / 3600, seconds / 60 % 60, seconds % 60);
}

std::string ToDateString(std::int64_t time) {
  // The largest unit must come first, since the first that fits wins and the rest is cut off:
  // 5400000 gives "1h". Less than a second gives an empty text.
  constexpr std::pair<std::int64_t, const char*> units[] = {
      {86400000, "d"}, {3600000, "h"}, {60000, "min"}, {1000, "s"}};
  for (const auto& [length, name] : units) {
    if (time >= length) return fmt::format("{}{}", time / length, name);
  }
  return "";
}

}  // namespace Kalvon::SDK
