#pragma once
// The settings of online bots, and what such a bot tells its monitor.

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "platform/base/value.h"

namespace Kalvon::SDK {

struct OnlineBotConfig {
  static constexpr std::string_view AnyOnlineEvent = "_AnyOnlineEvent_";
  static constexpr std::string_view AnyOnlineEventWithSteps = "_AnyOnlineEventWithSteps_";

  std::string id;
  std::vector<std::string> alias;       // it takes one of them
  std::vector<std::string> eventTypes;  // ids of events, or the two words above
  std::string botDataId;                // empty: any bot of the game data
  bool canSearchRooms = false;          // false: it meets people only
  std::int32_t reportTime = 60;         // seconds, like the next two
  std::int32_t maxMatchmakingDuration = 600;
  std::int32_t maxMatchDuration = 600;

  // For the tools that launch and watch bots.
  bool registerAsBot = true;
  std::string additionalParameters;
  std::int32_t minAvailableCount = 1;
  std::int32_t maxAvailableCount = 3;
  std::int32_t maxCount = 5;
  bool useRandomId = false;

  // Throws without an id.
  static OnlineBotConfig LoadFromDeserializedObject(const base::Value& json, const OnlineBotConfig& defaultConfig);
  std::string ToString() const;
};

// A list of configurations. A first one with the id "_Default_" gives the others what they lack.
struct OnlineBotGroupConfig {
  std::vector<OnlineBotConfig> botConfigs;

  static std::optional<OnlineBotGroupConfig> LoadFromFile(const std::filesystem::path& file);
  static std::optional<OnlineBotGroupConfig> LoadFromDeserializedObject(const base::Value& json);
  const OnlineBotConfig* GetConfig(std::string_view configId) const;
};

struct OnlineBotReport {
  std::string id;
  std::string eventId;
  std::string userId;
  std::string alias;
  std::int32_t skillRating = 0;
  std::int32_t experienceLevel = 0;
  std::int32_t avgCardsLevel = 0;
  std::int32_t exceptionsCount = 0;
  std::int32_t errorsCount = 0;
  std::int32_t warningsCount = 0;
  std::int32_t matchesCount = 0;
  std::string matchState;
  std::string photonState;
  std::int32_t photonRTT = 0;
  std::int32_t backendRTT = 0;
  std::string connectionMonitorState;
  std::string matchmakingAppVersion;
  std::int32_t buildNumber = 0;
  std::string envName;
  std::vector<std::string> logsTail;

  base::Value GetSerializedObj() const;
  static OnlineBotReport LoadFromDeserializedObject(const base::Value& json);  // every key may be missing

  bool operator==(const OnlineBotReport&) const = default;
};

}  // namespace Kalvon::SDK
