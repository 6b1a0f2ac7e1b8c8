#pragma once
// One analytics record: who sends it from which build, and what happened.
//
//   {"kalvon_header": {"schemaVersion": 2, "master_account_id": ..., "table_name": ..., "event_name": ...},
//    "kalvon_data": {"table_header": {...}, the event's own keys ...}}

#include <optional>
#include <string>

#include "platform/base/value.h"
#include "sdk/analytics/event_tags.h"

namespace Kalvon::SDK {

using base::Value;

struct KalvonHeader {
  static constexpr std::int32_t SchemaVersion = 2;

  std::string masterAccountId = {};
  std::optional<std::string> titleAccountId = {};
  std::string platform = {};
  std::string sessionId = {};
  std::int32_t playerLevel = 0;
  std::string buildVersion = {};
  std::int32_t buildNumber = 0;
  std::string tableName = {};
  std::string eventName = {};
  std::optional<std::string> advertisingId = {};
  std::optional<std::string> adjustId = {};
  std::string accountType = {};
  Value customData = {};

  Value ToDictionary() const;  // a custom key that the header has already is an exception
};

struct KalvonData {
  Value tableHeader = {};
  Value customData = {};

  Value ToDictionary() const;  // the custom key "table_header" is an exception
};

struct AnalyticsData {
  std::optional<KalvonHeader> kalvonHeader = {};
  std::optional<KalvonData> kalvonData = {};

  bool AnalyticsDataIsOk() const { return kalvonHeader.has_value(); }
  std::string GetTableEventName() const;  // "gameplay_match_finish"; empty without a header
  Value ToDictionary() const;
};

namespace Analytics {

// Before the running core has a player the record has neither header nor data.
AnalyticsData CreateAnalyticsData(TableName table, EventTag tag, Value tableHeader, Value data = {});

}  // namespace Analytics
}  // namespace Kalvon::SDK
