/*
 * Converts between dates, unix times and texts. A DateTime holds milliseconds and a flag: with
 * isUtc it is a moment, without it a reading of some zone's clock, stored as if it were UTC, so
 * that CalendarOf can take both apart. DateReader turns a text into a reading and perhaps an
 * offset, from which ToDatimeOrNull makes either kind. The server's time and the default zone come
 * from functions set from outside; until then the machine's clock holds and nothing is shifted.
 */
#include "platform/base/date_time.h"

#include <fmt/chrono.h>
#include <fmt/core.h>

#include <algorithm>
#include <charconv>
#include <chrono>
#include <ctime>

#include "platform/base/clock.h"
#include "platform/base/text.h"

namespace base {
namespace {

std::function<DateTime()>& ServerTime() {
  static std::function<DateTime()> source;
  return source;
}

std::function<std::optional<std::int64_t>()>& TimeZone() {
  static std::function<std::optional<std::int64_t>()> source;
  return source;
}

// Rounds down below zero too, where plain division rounds towards zero: -1 by 1000 gives -1 and
// not 0. So the milliseconds left over stay between 0 and 999 for times before 1970 as well. The
// divisor must be positive.
std::int64_t FloorDivide(std::int64_t value, std::int64_t by) { return value / by - (value % by < 0); }

std::tm CalendarOf(DateTime date) {
  std::time_t seconds = FloorDivide(date.milliseconds, SecondMs);
  std::tm calendar{};
  gmtime_r(&seconds, &calendar);
  return calendar;
}

std::int64_t LocalToUtc(std::int64_t reading) {
  std::tm calendar = CalendarOf({reading});
  // A negative value lets mktime find out by itself whether daylight saving time holds on that
  // date.
  calendar.tm_isdst = -1;
  // mktime knows whole seconds only, so the milliseconds are added again.
  return std::mktime(&calendar) * SecondMs + (reading - FloorDivide(reading, SecondMs) * SecondMs);
}

std::int64_t UtcToLocal(std::int64_t utc) {
  std::time_t seconds = FloorDivide(utc, SecondMs);
  std::tm calendar{};
  localtime_r(&seconds, &calendar);
  // The offset is the one in force at that moment, daylight saving time included.
  return utc + calendar.tm_gmtoff * SecondMs;
}

DateTime Now(bool serverTime, bool defaultTimeZone) {
  DateTime now = serverTime && ServerTime() ? ServerTime()() : DateTime::Now();
  return defaultTimeZone ? ChangeTimeZone(now) : now;
}

// Reads a date text from front to back.
class DateReader {
 public:
  explicit DateReader(std::string_view text) : m_text(Trim(text)) {}

  // Milliseconds of the reading, and the offset from UTC when the text names one.
  struct Result {
    std::int64_t reading;
    std::optional<std::int64_t> offset;
  };

  // Each part is cut off the front of m_text as it is read. The time and the offset may be
  // missing, so a date alone means midnight, but a rest that nothing has taken makes the whole
  // text invalid.
  std::optional<Result> Read() {
    std::optional<std::int64_t> date = ReadDate();
    if (!date) return std::nullopt;
    Result result{*date * DayMs, std::nullopt};
    if (Take('T') || Take(' ')) {
      std::optional<std::int64_t> time = ReadTime();
      if (!time) return std::nullopt;
      result.reading += *time;
    }
    Take(' ');
    if (Take('Z')) {
      result.offset = 0;
    } else if (!m_text.empty() && (m_text[0] == '+' || m_text[0] == '-')) {
      std::int64_t sign = Take('-') ? -1 : (Take('+'), 1);
      // The colon and the minutes may be left out: +05:30, +0530 and +05 are all read. After a
      // colon the minutes must follow, or Number gives -1 and the text is refused.
      int hours = Number(2), minutes = Take(':') || !m_text.empty() ? Number(2) : 0;
      if (hours < 0 || hours > 14 || minutes < 0 || minutes > 59) return std::nullopt;
      result.offset = sign * (hours * HourMs + minutes * MinuteMs);
    }
    return m_text.empty() ? std::optional(result) : std::nullopt;
  }

 private:
  bool Take(char c) {
    if (!m_text.starts_with(c)) return false;
    m_text.remove_prefix(1);
    return true;
  }

  int Number(std::size_t mostDigits) {  // -1: none
    int number = -1;
    std::string_view digits = m_text.substr(0, mostDigits);
    // A sign is refused here, because from_chars would accept a minus.
    if (digits.empty() || digits[0] < '0' || digits[0] > '9') return -1;
    auto result = std::from_chars(digits.data(), digits.data() + digits.size(), number);
    m_text.remove_prefix(static_cast<std::size_t>(result.ptr - digits.data()));
    return number;
  }

  // Gives days since 1970. Both separators must be the same.
  std::optional<std::int64_t> ReadDate() {
    int first = Number(4);
    char separator = m_text.empty() ? 0 : m_text[0];
    if ((separator != '-' && separator != '/') || !Take(separator)) return std::nullopt;
    int second = Number(2);
    if (!Take(separator)) return std::nullopt;
    int third = Number(4);
    // A first number above 31 can only be a year; otherwise the month comes first. So 2024-03-05
    // and 3/5/2024 are both the fifth of March.
    bool yearFirst = first > 31;
    int year = yearFirst ? first : third, month = yearFirst ? second : first, day = yearFirst ? third : second;
    if (year < 1 || month < 1 || day < 1) return std::nullopt;
    auto date = std::chrono::year(year) / month / day;
    // The calendar check refuses days that the month lacks, such as 30 February.
    return date.ok() ? std::optional<std::int64_t>(std::chrono::sys_days(date).time_since_epoch().count())
                     : std::nullopt;
  }

  std::optional<std::int64_t> ReadTime() {
    int hours = Number(2);
    int minutes = Take(':') ? Number(2) : -1;
    // Seconds may be left out, but not after a second colon.
    int seconds = Take(':') ? Number(2) : 0;
    if (hours < 0 || hours > 23 || minutes < 0 || minutes > 59 || seconds < 0 || seconds > 59) return std::nullopt;
    std::int64_t fraction = 0;
    if (Take('.')) {
      std::int64_t digit = 100;
      if (m_text.empty()) return std::nullopt;
      // The digits weigh 100, 10 and 1, and further ones are read but weigh nothing: .25 gives 250
      // milliseconds and .1239 gives 123.
      for (int number; (number = Number(1)) >= 0; digit /= 10) fraction += number * digit;
    }
    // Only looked at for now: if no AM or PM follows, the space stays for Read, which allows one
    // before the offset.
    std::string_view half = m_text.starts_with(' ') ? m_text.substr(1, 2) : m_text.substr(0, 2);
    bool afternoon = EqualsIgnoringCase(half, "PM");
    if (afternoon || EqualsIgnoringCase(half, "AM")) {
      if (hours < 1 || hours > 12) return std::nullopt;
      // Twelve counts as zero: 12:30 AM becomes 0:30, and 12:30 PM stays 12:30.
      hours = hours % 12 + (afternoon ? 12 : 0);
      // half points into m_text, so the difference is 1 if a space stood before it and 0 if not.
      m_text.remove_prefix(static_cast<std::size_t>(half.data() - m_text.data()) + 2);
    }
    return hours * HourMs + minutes * MinuteMs + seconds * SecondMs + fraction;
  }

  std::string_view m_text;
};

}  // namespace

DateTime DateTime::Now() { return {UtcNow()}; }
DateTime DateTime::Clamped(std::int64_t unixTime) { return {std::clamp(unixTime, Earliest, Latest)}; }

std::int64_t DateTime::Day() const { return FloorDivide(milliseconds, DayMs); }

void SetServerTime(std::function<DateTime()> source) { ServerTime() = std::move(source); }
void SetDefaultTimeZone(std::function<std::optional<std::int64_t>()> milliseconds) {
  TimeZone() = std::move(milliseconds);
}

// True when a default zone is set and gives an offset at present. An offset of zero counts too.
bool IsValidDefaultTimeout() { return TimeZone() && TimeZone()(); }

DateTime ChangeTimeZone(DateTime dateTime) {
  std::optional<std::int64_t> offset = TimeZone() ? TimeZone()() : std::nullopt;
  // The shifted value is no longer marked as UTC. Without an offset the date comes back unchanged,
  // its mark included.
  return offset ? DateTime{dateTime.milliseconds + *offset, false} : dateTime;
}

std::int64_t CalculateRemainingTime(DateTime dateTime, bool serverTime, bool defaultTimeZone) {
  return dateTime - Now(serverTime, defaultTimeZone);
}

std::int64_t CalculateRemainingTime(std::int64_t time, bool serverTime, bool defaultTimeZone) {
  // The present is cut to whole seconds first: at 10400 a time of 12000 is 2000 away, not 1600. A
  // time that has passed gives 0.
  return std::max<std::int64_t>(0, time - ToUnixTimestampSeconds(Now(serverTime, defaultTimeZone)) * SecondMs);
}

DateTime ToLocalTime(DateTime date) { return date.isUtc ? DateTime{UtcToLocal(date.milliseconds), false} : date; }

std::int64_t ToUnixTimestampMiliSeconds(DateTime date) {
  // A reading without the UTC mark is taken as the local time of this machine, whichever zone it
  // came from.
  return date.isUtc ? date.milliseconds : LocalToUtc(date.milliseconds);
}
std::int64_t ToUnixTimestampSeconds(DateTime date) { return FloorDivide(ToUnixTimestampMiliSeconds(date), SecondMs); }
DateTime FromUnixTimestampMilliseconds(std::int64_t unixTimeStamp) { return {unixTimeStamp, false}; }
std::int64_t MillisecondsToSeconds(std::int64_t value) { return std::max<std::int64_t>(value, 0) / SecondMs; }

std::string ToEpochTimeSecMsFormat(DateTime date) {
  std::int64_t time = ToUnixTimestampMiliSeconds(date), seconds = FloorDivide(time, SecondMs);
  return fmt::format("{}.{:03}", seconds, time - seconds * SecondMs);
}

std::string ToTimeText(std::int64_t milliseconds) {
  // Whole days fall away and negative values count as zero: 25 hours give 01:00:00.
  std::int64_t time = std::max<std::int64_t>(milliseconds, 0) % DayMs;
  return fmt::format("{:02}:{:02}:{:02}", time / HourMs, time / MinuteMs % 60, time / SecondMs % 60);
}

std::string ToDateString(std::int64_t milliseconds) {
  constexpr std::pair<std::int64_t, std::string_view> units[] = {
      {DayMs, "d"}, {HourMs, "h"}, {MinuteMs, "min"}, {SecondMs, "s"}};
  // The largest unit that fits is the only one shown, rounded down: 90 minutes give 1h. Less than
  // a second gives an empty text.
  for (const auto& [length, name] : units) {
    if (milliseconds >= length) return fmt::format("{}{}", milliseconds / length, name);
  }
  return {};
}

std::string ToIsoText(DateTime date) {
  std::int64_t fraction = date.milliseconds - FloorDivide(date.milliseconds, SecondMs) * SecondMs;
  // The fraction has seven digits, of which the last four are fixed zeros: 5 milliseconds give
  // .0050000.
  return fmt::format("{:%Y-%m-%dT%H:%M:%S}.{:03}0000{}", CalendarOf(date), fraction, date.isUtc ? "Z" : "");
}

std::string LongDateText(DateTime date) {
  std::tm calendar = CalendarOf(date);
  return fmt::format("{:%A, %B} {}, {}", calendar, calendar.tm_mday, calendar.tm_year + 1900);
}

std::string ShortDateText(DateTime date) {
  std::tm calendar = CalendarOf(date);
  return fmt::format("{}/{}/{}", calendar.tm_mon + 1, calendar.tm_mday, calendar.tm_year + 1900);
}

std::string LongTimeText(DateTime date) {
  std::tm calendar = CalendarOf(date);
  // Turns hours 0 to 23 into 12 and 1 to 11: 0 gives 11 % 12 + 1 = 12, and 13 gives 24 % 12 + 1 =
  // 1.
  return fmt::format("{}:{:%M:%S} {}", (calendar.tm_hour + 11) % 12 + 1, calendar, calendar.tm_hour < 12 ? "AM" : "PM");
}

std::string GeneralDateText(DateTime date) { return ShortDateText(date) + " " + LongTimeText(date); }

// The parts are made positive and the sign is put in front once. Days and fraction appear only
// when they are not zero: 90061500 gives 1.01:01:01.5000000.
std::string DurationText(std::int64_t milliseconds) {
  const std::int64_t days = std::abs(milliseconds / DayMs), rest = std::abs(milliseconds % DayMs);
  return fmt::format("{}{}{}{}", milliseconds < 0 ? "-" : "", days > 0 ? fmt::format("{}.", days) : "",
                     ToTimeText(rest), rest % SecondMs > 0 ? fmt::format(".{:03}0000", rest % SecondMs) : "");
}

// isUTC chooses the kind of the result, not how the text is understood. An offset in the text is
// always taken off first, so 12:00 with +02:00 is 10:00 UTC. Without one the reading counts as
// this machine's local time.
std::optional<DateTime> ToDatimeOrNull(std::string_view value, bool isUTC) {
  auto read = DateReader(value).Read();
  if (!read) return std::nullopt;
  if (isUTC) return DateTime{read->offset ? read->reading - *read->offset : LocalToUtc(read->reading), true};
  return DateTime{read->offset ? UtcToLocal(read->reading - *read->offset) : read->reading, false};
}

// A text that can't be read gives a default DateTime; a caller who must notice the failure needs
// ToDatimeOrNull.
DateTime ToUtcDateTime(std::string_view value) { return ToDatimeOrNull(value, true).value_or(DateTime{}); }

}  // namespace base
