#pragma once
// The tiers in which players compete for a season, what ranks earn there, and which seasons are announced.

#include <optional>

#include "sdk/gamedata/dates.h"
#include "sdk/gamedata/rows.h"

namespace Kalvon::SDK {

struct DivisionReward {
  std::int32_t id = 0;  // the division's
  std::int32_t fromRank = 0;
  std::int32_t toRank = 0;  // included
  std::string reward;
  std::string asset;

  explicit DivisionReward(const Value& row);
};

struct DivisionDefinition {
  std::int32_t id = 0;
  std::string name;
  std::int32_t demotionZone = 0;
  std::int32_t promotionZone = 0;  // this many first ranks move up
  std::vector<DivisionReward> rewards;

  explicit DivisionDefinition(const Value& row);
};

struct DivisionAnnouncement {
  std::int32_t id = 0;
  std::string name;
  UnixMs startDate = 0;
  std::optional<UnixMs> showSinceDate;
  std::optional<UnixMs> endDate;

  explicit DivisionAnnouncement(const Value& row);
};

struct DivisionsGameData {
  ListedValuesDictionary<std::int32_t, DivisionDefinition> definitions;
  std::vector<DivisionReward> allRewards;
  std::vector<DivisionAnnouncement> announcements;  // the earliest first

  DivisionsGameData() = default;
  explicit DivisionsGameData(const Value& titleData);
};

// The season that the backend says is running.
struct DivisionSeason {
  bool active = false;
  std::int32_t seasonCount = 0;
  std::string seasonId;

  DivisionSeason() = default;
  explicit DivisionSeason(const Value& answer);
};

}  // namespace Kalvon::SDK
