/*
 * Checks how ResolveDates turns relative texts, counted from a fixed moment, into dates in event
 * rows and into milliseconds for a store's times.
 */
#include "platform/services/title_data.h"

#include <gtest/gtest.h>

#include "support/json_text.h"

namespace services {
namespace {

// Wednesday, 3 January 2024, 15:20 UTC; its week has the number 2818 since 1970, which leaves 2 by 4.
constexpr std::int64_t Now = 1704295200000;

// A digit is the next such weekday, today included: @2 is Tuesday the 9th, plus one day the 10th.
// @T counts weeks by 4: with 2 left over now, @T2 is this Monday, and @T1 starts three weeks on,
// the 22nd, plus 7 days the 29th.
TEST(TitleData, ResolvesRelativeDates) {
  for (const auto& [text, date] : {std::pair("@D", "2024-01-03T00:00:00Z"),
                                   {"@D-2+09:30", "2024-01-01T09:30:00Z"},
                                   {"@D+09:30", "2024-01-03T09:30:00Z"},
                                   {"@W", "2024-01-01T00:00:00Z"},
                                   {"@W+7", "2024-01-08T00:00:00Z"},
                                   {"@3", "2024-01-03T00:00:00Z"},
                                   {"@2+1", "2024-01-10T00:00:00Z"},
                                   {"@T2", "2024-01-01T00:00:00Z"},
                                   {"@T3", "2024-01-08T00:00:00Z"},
                                   {"@T1+7", "2024-01-29T00:00:00Z"},
                                   {"@Wilma", "@Wilma"},
                                   {"2024-01-01", "2024-01-01"}}) {
    base::Value data = Json(R"({"events": [{"startDate": ""}]})");
    // The row shares its content with data, so the text set on it is what ResolveDates finds.
    base::Value row = data["events"].Items()[0];
    row.Set("startDate", text);
    ResolveDates(data, Now);
    EXPECT_EQ(data["events"].Items()[0]["startDate"].As<std::string>(), date) << text;
  }
}

TEST(TitleData, StoresGetTheirTimesAsNumbers) {
  base::Value data = Json(R"({"opening": "@D", "closing": "@D+1"})");
  ResolveDates(data, Now);
  EXPECT_EQ(base::WriteJson(data), R"({"opening":1704240000000,"closing":1704326400000})");
}

}  // namespace
}  // namespace services
