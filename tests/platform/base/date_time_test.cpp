/*
 * Checks how dates are read from text, how dates and durations are written, and how the time left
 * until a date is counted. The fixture fixes the device's time zone and its clock, so the expected
 * values hold on every machine. The zone, the server time and the default time zone are shared by
 * the whole process, so the fixture's destructor puts them back for the tests that follow.
 */
#include "platform/base/date_time.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <ctime>

#include "platform/base/clock.h"

namespace base {
namespace {

// The device stands in Berlin: one hour ahead of UTC in winter, two in summer.
class DateTimeTest : public testing::Test {
 protected:
  // In this POSIX form the sign counts westwards, so CET-1 lies one hour ahead of UTC.
  DateTimeTest() { SetZone("CET-1CEST,M3.5.0,M10.5.0/3"); }
  ~DateTimeTest() override {
    SetServerTime(nullptr);
    SetDefaultTimeZone(nullptr);
    SetZone("UTC0");
  }
  // The C library takes over a changed TZ at the call of tzset.
  void SetZone(const char* zone) {
    setenv("TZ", zone, 1);
    tzset();
  }

  // The half second matters below, where one way of counting drops it.
  ManualClock clock{1'700'000'000'500};  // 2023-11-14T22:13:20.500Z
};

// A text without an offset is taken as the device's local time: noon on 1 October is 10:00 UTC,
// and midnight on 1 December is 23:00 the day before. Slashed dates put the month first. Digits
// after the milliseconds are cut, so .1234567 becomes .1230000.
TEST_F(DateTimeTest, ReadsDates) {
  struct {
    std::string_view text, utc;
  } cases[] = {
      {"2023-10-01T12:00:00Z", "2023-10-01T12:00:00.0000000Z"},
      {" 2023-10-01T12:00:00.1234567+02:30 ", "2023-10-01T09:30:00.1230000Z"},
      {"2023-10-01 12:00", "2023-10-01T10:00:00.0000000Z"},
      {"2023-12-01", "2023-11-30T23:00:00.0000000Z"},
      {"12/31/2023 1:05:09 PM", "2023-12-31T12:05:09.0000000Z"},
      {"1/2/2023 12:00 am -0500", "2023-01-02T05:00:00.0000000Z"},
      {"2024-02-29T00:00Z", "2024-02-29T00:00:00.0000000Z"},
  };
  for (const auto& [text, utc] : cases) EXPECT_EQ(ToIsoText(ToUtcDateTime(text)), utc) << text;

  for (std::string_view text :
       {"", "  ", "soon", "2023-02-29", "2023-13-01", "2023-10-01T", "2023-10-01T25:00", "2023-10-01T12:00x",
        "2023-10-01T12:00+99:00", "2023-10", "99999999999999-1-1", "13/1/2023", "1/1/2023 13:00 PM"}) {
    EXPECT_FALSE(ToDatimeOrNull(text, true)) << text;
    EXPECT_EQ(ToUtcDateTime(text).milliseconds, DateTime::Earliest);
  }
  EXPECT_EQ(ToIsoText(*ToDatimeOrNull("2023-10-01T12:00Z", false)), "2023-10-01T14:00:00.0000000");
}

// Parts that do not fit are dropped: 25 hours show as 01:00:00, 29 hours as "1d", and one
// millisecond less than an hour as "59min".
TEST_F(DateTimeTest, WritesTexts) {
  EXPECT_EQ(ToEpochTimeSecMsFormat({1'700'000'000'005}), "1700000000.005");
  EXPECT_EQ(ToTimeText(HourMs + 2 * MinuteMs + 3'999), "01:02:03");
  EXPECT_EQ(ToTimeText(-5), "00:00:00");
  EXPECT_EQ(ToTimeText(25 * HourMs), "01:00:00");
  EXPECT_EQ(ToDateString(29 * HourMs), "1d");
  EXPECT_EQ(ToDateString(HourMs - 1), "59min");
  EXPECT_EQ(ToDateString(999), "");
  EXPECT_EQ(ToDateString(-DayMs), "");
  DateTime date = ToUtcDateTime("2023-10-01T13:05:09Z");
  EXPECT_EQ(LongDateText(date) + " ; " + LongTimeText(date), "Sunday, October 1, 2023 ; 1:05:09 PM");
  EXPECT_EQ(ShortDateText(date) + " " + LongTimeText({0}), "10/1/2023 12:00:00 AM");
  // An empty DateTime is the first day of year 1, unlike {0}.
  EXPECT_EQ(ToIsoText({}), "0001-01-01T00:00:00.0000000Z");
}

// The first flag takes the server's time and the second applies the default time zone. A DateTime
// may give a negative result; a plain number is counted from the whole second and stops at 0, so
// now + 1000 leaves 1500 and now - 5000 leaves 0.
TEST_F(DateTimeTest, CountsTheTimeThatRemains) {
  std::int64_t now = UtcNow();
  EXPECT_EQ(CalculateRemainingTime(DateTime{now - 5}, true, true), -5);
  EXPECT_EQ(CalculateRemainingTime(now - 5000, false, false), 0);
  EXPECT_EQ(CalculateRemainingTime(now + 1000, false, false), 1500);  // counted from the whole second

  SetServerTime([] { return DateTime::Now() + 10'000; });
  EXPECT_EQ(CalculateRemainingTime(DateTime{now}, true, false), -10'000);
  EXPECT_EQ(CalculateRemainingTime(DateTime{now}, false, false), 0);

  // The moved reading counts as the device's local time: two hours on, less the device's own one.
  SetDefaultTimeZone([] { return 2 * HourMs; });
  EXPECT_EQ(CalculateRemainingTime(DateTime{now}, false, true), -2 * HourMs);
  // Three hours less the one hour of difference leave two, and the dropped half second adds 500.
  EXPECT_EQ(CalculateRemainingTime(now + 3 * HourMs, false, true), 2 * HourMs + 500);
  // Two hours after 22:13 it is already the next day.
  EXPECT_EQ(ChangeTimeZone({now}).Day(), DateTime{now}.Day() + 1);
}

}  // namespace
}  // namespace base
