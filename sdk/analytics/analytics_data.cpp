/*
 * Builds analytics records and turns them into nested maps for sending. CreateAnalyticsData
 * gathers the sender's identity and build from the signed-in user and the running core, and puts
 * the caller's table header and data beside it. Until both a user and a version exist it gives an
 * empty record, which the other methods accept. The maps are made only when ToDictionary is
 * called, so clashes between keys show up then and not at creation.
 */
#include "sdk/analytics/analytics_data.h"

#include "platform/base/dictionary_tools.h"
#include "sdk/analytics/analytics_dispatcher.h"
#include "sdk/analytics/analytics_sources.h"
#include "sdk/core/core.h"
#include "sdk/core/version_handler.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

// Works on its own copy of the map and never overwrites: event data with a key "table_header"
// throws here. AnalyticsDispatcher::SendEvent converts records inside Attempt, so there the clash
// ends as a logged failure.
Value WithCustomData(Value map, const Value& customData) {
  for (const auto& [key, value] : customData.Entries()) {
    if (!base::TryAdd(map, key, value)) throw std::runtime_error("The record has this key already: " + key);
  }
  return map;
}

}  // namespace

Value KalvonHeader::ToDictionary() const {
  using Analytics::OrNone;
  // Optional ids keep their keys even when they have no value. The order differs from that of the
  // fields, with build_number before build_version.
  return WithCustomData(Value::Map({{"schemaVersion", SchemaVersion},
                                    {"master_account_id", masterAccountId},
                                    {"title_account_id", OrNone(titleAccountId)},
                                    {"platform", platform},
                                    {"session_id", sessionId},
                                    {"player_level", playerLevel},
                                    {"build_number", buildNumber},
                                    {"build_version", buildVersion},
                                    {"advertising_id", OrNone(advertisingId)},
                                    {"table_name", tableName},
                                    {"event_name", eventName},
                                    {"adid", OrNone(adjustId)},
                                    {"account_type", accountType}}),
                        customData);
}

Value KalvonData::ToDictionary() const {
  return WithCustomData(Value::Map({{"table_header", tableHeader}}), customData);
}

std::string AnalyticsData::GetTableEventName() const {
  return kalvonHeader ? base::ToLower(kalvonHeader->tableName + "_" + kalvonHeader->eventName) : "";
}

Value AnalyticsData::ToDictionary() const {
  // Both outer keys are present even in an empty record, each with an empty Value.
  return Value::Map({{"kalvon_header", kalvonHeader ? kalvonHeader->ToDictionary() : Value()},
                     {"kalvon_data", kalvonData ? kalvonData->ToDictionary() : Value()}});
}

AnalyticsData Analytics::CreateAnalyticsData(TableName table, EventTag tag, Value tableHeader, Value data) {
  const User* user = User::GetInstance();
  // The user is checked first, so the log names "User" when both are missing. The empty record
  // returned here makes AnalyticsDataIsOk false, by which SendPlayfabEvent drops it.
  if (!user || !RunningCore().Version()) {
    Logger::Log("{} not ready yet not sending analytics", user ? "Version" : "User");
    return {};
  }
  const Core& core = RunningCore();
  std::string titleAccount = user->TitleInfo().titlePlayerAccount;
  // An empty title account becomes nullopt, so that it is not reported as an empty text. The
  // advertising and adjust ids come from hooks and stay nullopt when no handler is installed. The
  // event's own data goes to KalvonData; the header's customData keeps its default.
  return {KalvonHeader{.masterAccountId = user->PlayFabId(),
                       .titleAccountId = titleAccount.empty() ? std::nullopt : std::optional(titleAccount),
                       .platform = std::string(NameOf(core.PlatformConfig().runtimePlatform)),
                       .sessionId = user->SessionId(),
                       .playerLevel = user->ExperienceLevel(),
                       .buildVersion = core.Version()->buildVersion,
                       .buildNumber = core.Version()->buildNumber,
                       .tableName = LowerName(table),
                       .eventName = LowerName(tag),
                       .advertisingId = core.AnalyticsDispatcher().OnGetAdvertisingId.Ask(std::nullopt),
                       .adjustId = core.AnalyticsDispatcher().OnGetAdjustId.Ask(std::nullopt),
                       .accountType = user->AccountType()},
          KalvonData{std::move(tableHeader), std::move(data)}};
}

}  // namespace Kalvon::SDK
