#pragma once
// Dates: Unix time, texts, and how long something still takes.

#include <compare>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace base {

// What a calendar and a clock show. A reading that is not UTC is the device's local time wherever it becomes Unix time.
struct DateTime {
  std::int64_t milliseconds = Earliest;  // since 1970-01-01 00:00 on that clock
  bool isUtc = true;

  static constexpr std::int64_t Earliest = -62'135'596'800'000;  // 0001-01-01, also for "never"
  static constexpr std::int64_t Latest = 253'402'300'799'999;    // the end of 9999

  static DateTime Now();                           // the device's UTC clock
  static DateTime Clamped(std::int64_t unixTime);  // for a number from outside: sums with it cannot overflow
  std::int64_t Day() const;                        // days since 1970-01-01: the same for one calendar date
  DateTime operator+(std::int64_t span) const { return {milliseconds + span, isUtc}; }
  std::int64_t operator-(const DateTime& other) const { return milliseconds - other.milliseconds; }

  // By reading, like the difference: nobody converts.
  std::strong_ordering operator<=>(const DateTime& other) const { return milliseconds <=> other.milliseconds; }
  bool operator==(const DateTime& other) const { return milliseconds == other.milliseconds; }
};

constexpr std::int64_t SecondMs = 1000, MinuteMs = 60 * SecondMs, HourMs = 60 * MinuteMs, DayMs = 24 * HourMs;

// What only the layers above know: the server's clock, and the offset from UTC in which the game data counts its days
// (none: not set). Without them it is the device's UTC clock.
void SetServerTime(std::function<DateTime()> source);
void SetDefaultTimeZone(std::function<std::optional<std::int64_t>()> milliseconds);

bool IsValidDefaultTimeout();  // whether there is a default time zone
// Moved into the default time zone and no longer UTC; unchanged without one.
DateTime ChangeTimeZone(DateTime dateTime);

// Milliseconds from now until a time, on the server's or the device's clock, moved into the default time zone or not.
// Negative when a date has passed; Unix time (in milliseconds) ends at 0.
std::int64_t CalculateRemainingTime(DateTime dateTime, bool serverTime, bool defaultTimeZone);
std::int64_t CalculateRemainingTime(std::int64_t time, bool serverTime, bool defaultTimeZone);

DateTime ToLocalTime(DateTime date);  // as the device's clock reads it
std::int64_t ToUnixTimestampMiliSeconds(DateTime date);
std::int64_t ToUnixTimestampSeconds(DateTime date);                  // rounded down
DateTime FromUnixTimestampMilliseconds(std::int64_t unixTimeStamp);  // the UTC reading, not marked as UTC
std::int64_t MillisecondsToSeconds(std::int64_t value);              // never below 0

std::string ToEpochTimeSecMsFormat(DateTime date);    // "1700000000.005"
std::string ToTimeText(std::int64_t milliseconds);    // "01:02:03"; starts again after a day
std::string ToDateString(std::int64_t milliseconds);  // the largest unit only: "1d", "5h", "59min", "3s"
std::string ToIsoText(DateTime date);                 // "2023-10-01T12:00:00.0000000Z"
std::string LongDateText(DateTime date);              // "Sunday, October 1, 2023"
std::string ShortDateText(DateTime date);             // "10/1/2023"
std::string LongTimeText(DateTime date);              // "1:05:09 PM"
std::string GeneralDateText(DateTime date);           // "10/1/2023 1:05:09 PM"
std::string DurationText(std::int64_t milliseconds);  // "-2.01:02:03.0040000"; days and fraction only if any

// Read "2023-10-01", "2023-10-01T12:00:00.5Z", "10/1/2023 1:05 PM" and their mixtures, with an offset such as +02:00 or
// without one: then it is the device's local time.
std::optional<DateTime> ToDatimeOrNull(std::string_view value, bool isUTC);  // in UTC or as the device's local reading
DateTime ToUtcDateTime(std::string_view value);                              // the earliest date when it cannot be read

}  // namespace base
