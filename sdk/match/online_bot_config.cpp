/*
 * Reads bot settings and bot reports from parsed JSON and writes reports back to it. A group file
 * is parsed into a list, and each row starts as a copy of the group's current defaults, so a key
 * that the row lacks keeps the default's value. The keys of a report are listed in one place that
 * both writing and reading walk, which keeps the two directions in step.
 */
#include "sdk/match/online_bot_config.h"

#include <fmt/ranges.h>

#include "platform/base/file.h"
#include "sdk/gamedata/rows.h"

namespace Kalvon::SDK {
namespace {

constexpr std::string_view DefaultBotConfigId = "_Default_";

// Keeps what it has when the key is missing.
template <class T>
void ReadIfPresent(const Value& json, std::string_view key, T& to) {
  if constexpr (std::same_as<T, std::vector<std::string>>) {
    // The field may already hold inherited entries. With the default ["A"] and a row giving ["B"],
    // the result is ["B"]; without the clearing it would be ["A", "B"]. An empty list in the row
    // empties the field.
    if (json[key].IsList()) to.clear();
    for (const Value& item : json[key].Items()) to.push_back(base::TextOf(item));
  } else {
    Read(json, key, to, EOnNotFound::Nothing);
  }
}

// Report is a template parameter so that one table serves a const report when writing and a
// mutable one when reading. The fields differ in type, so the visitor must be generic.
template <class Report, class Visit>
void ForEachReportField(Report& report, Visit visit) {
  visit("id", report.id);
  visit("eventId", report.eventId);
  visit("userId", report.userId);
  visit("alias", report.alias);
  visit("skillRating", report.skillRating);
  visit("experienceLevel", report.experienceLevel);
  visit("avgCardsLevel", report.avgCardsLevel);
  visit("exceptionsCount", report.exceptionsCount);
  visit("errorsCount", report.errorsCount);
  visit("warningsCount", report.warningsCount);
  visit("matchesCount", report.matchesCount);
  visit("matchState", report.matchState);
  visit("photonState", report.photonState);
  visit("photonRTT", report.photonRTT);
  visit("backendRTT", report.backendRTT);
  visit("connectionMonitorState", report.connectionMonitorState);
  visit("matchmakingAppVersion", report.matchmakingAppVersion);
  // Here the key differs from the name of the field. Readers of reports depend on the key.
  visit("buildVersion", report.buildNumber);
  visit("envName", report.envName);
  visit("logsTail", report.logsTail);
}

}  // namespace

// ---- One bot

OnlineBotConfig OnlineBotConfig::LoadFromDeserializedObject(const Value& json, const OnlineBotConfig& defaultConfig) {
  OnlineBotConfig config = defaultConfig;
  // The id is not inherited: without one this throws, instead of letting the row pass under the id
  // of the defaults.
  Read(json, "id", config.id);
  ReadIfPresent(json, "alias", config.alias);
  ReadIfPresent(json, "eventTypes", config.eventTypes);
  ReadIfPresent(json, "botDataId", config.botDataId);
  ReadIfPresent(json, "canSearchRooms", config.canSearchRooms);
  ReadIfPresent(json, "registerAsBot", config.registerAsBot);
  ReadIfPresent(json, "additionalParams", config.additionalParameters);
  ReadIfPresent(json, "reportTime", config.reportTime);
  ReadIfPresent(json, "minAvailableCount", config.minAvailableCount);
  ReadIfPresent(json, "maxAvailableCount", config.maxAvailableCount);
  ReadIfPresent(json, "maxCount", config.maxCount);
  ReadIfPresent(json, "maxMatchmakingDuration", config.maxMatchmakingDuration);
  ReadIfPresent(json, "maxMatchDuration", config.maxMatchDuration);
  ReadIfPresent(json, "useRandomId", config.useRandomId);
  return config;
}

std::string OnlineBotConfig::ToString() const {
  // The arguments must follow the order of the placeholders. Several neighbours are integers, so
  // swapping two of them would still compile.
  return fmt::format(
      "Id: {}\nAlias: {}\nEventIds: {}\nBotDataId: {}\nCanSearchRooms: {}\nRegisterAsBot: {}\n"
      "AdditionalParameters: {}\nReportTime: {}\nMinAvailableCount: {}\nMaxAvailableCount: {}\nMaxCount: {}\n"
      "MaxMatchmakingDuration: {}\nMaxMatchDuration: {}\nUseRandomId: {}",
      id, fmt::join(alias, ","), fmt::join(eventTypes, ","), botDataId, base::TextOf(canSearchRooms),
      base::TextOf(registerAsBot), additionalParameters, reportTime, minAvailableCount, maxAvailableCount, maxCount,
      maxMatchmakingDuration, maxMatchDuration, base::TextOf(useRandomId));
}

// ---- A group

std::optional<OnlineBotGroupConfig> OnlineBotGroupConfig::LoadFromFile(const std::filesystem::path& file) {
  try {
    std::optional<std::string> text = base::ReadFile(file);
    // Thrown so that an unreadable file takes the same path as a parse error or a row without an
    // id: it is logged and the whole group is refused.
    if (!text) throw std::runtime_error("The file cannot be read");
    return LoadFromDeserializedObject(base::DeserializeObject(*text));
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Failed to load bots group config file: {}", file.string());
    return std::nullopt;
  }
}

std::optional<OnlineBotGroupConfig> OnlineBotGroupConfig::LoadFromDeserializedObject(const Value& json) {
  // Anything but a list gives no group, and nothing is logged here. An empty list gives a group
  // without configurations.
  if (!json.IsList()) return std::nullopt;
  OnlineBotGroupConfig group;
  OnlineBotConfig defaults;
  for (const Value& row : json.Items()) {
    OnlineBotConfig config = OnlineBotConfig::LoadFromDeserializedObject(row, defaults);
    if (config.id != DefaultBotConfigId) {
      group.botConfigs.push_back(std::move(config));
    } else if (group.botConfigs.empty()) {
      // Applies to the rows that follow and is not stored as a bot. With reportTime 30 here, a
      // later row without that key gets 30 and one with 10 keeps 10.
      defaults = std::move(config);
    } else {
      // The late row is dropped, and the rows after it go on with the earlier defaults.
      Logger::LogError("Default bot config must be the first one in the group!");
    }
  }
  return group;
}

const OnlineBotConfig* OnlineBotGroupConfig::GetConfig(std::string_view configId) const {
  // With duplicate ids the first one wins. The pointer leads into botConfigs and is good only
  // until that vector changes or the group goes.
  auto config = std::ranges::find(botConfigs, configId, &OnlineBotConfig::id);
  return config == botConfigs.end() ? nullptr : &*config;
}

// ---- The report

Value OnlineBotReport::GetSerializedObj() const {
  Value json = Value::Map();
  ForEachReportField(*this, [&]<class T>(std::string key, const T& field) {
    if constexpr (std::same_as<T, std::vector<std::string>>) {
      json.Set(std::move(key), Value::List({field.begin(), field.end()}));
    } else {
      json.Set(std::move(key), field);
    }
  });
  // An empty text is left out, and the reader leaves the field empty when the key is missing, so
  // the report comes back the same.
  if (eventId.empty()) json.Erase("eventId");
  if (photonState.empty()) json.Erase("photonState");
  return json;
}

OnlineBotReport OnlineBotReport::LoadFromDeserializedObject(const Value& json) {
  OnlineBotReport report;
  ForEachReportField(report, [&](std::string_view key, auto& field) { ReadIfPresent(json, key, field); });
  return report;
}

}  // namespace Kalvon::SDK
