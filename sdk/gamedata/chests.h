#pragma once
// The chests of the game: how long they take to open, what is in them, and which one a match gives.

#include "sdk/gamedata/bundles.h"
#include "sdk/gamedata/dates.h"

namespace Kalvon::SDK {

struct ChestDefinition {
  std::string id;
  std::string displayName;
  std::string description;
  std::string classId;  // "chest-timed", "chest-free" or "chest-stat"
  std::string bundle;   // what it opens into
  std::string unlockCurrency;
  std::int64_t unlockCost = 0;  // of opening it at once while the whole time is left
  std::int64_t unlockTime = 0;  // milliseconds
  Value sourceData;

  explicit ChestDefinition(const Value& row);
};

class ChestGameData {
 public:
  ChestGameData() = default;
  // The bundles must live as long as this.
  ChestGameData(const Value& titleData, const BundleContentData& bundles);

  const std::vector<ChestDefinition>& Chests() const { return m_chests; }
  const ChestDefinition* GetById(std::string_view id) const;

  // What the chest gives in a stadium, equal entries summed. None, with an error in the log, for an unknown chest.
  std::optional<BundleContents> GetBundleContentDefinition(std::string_view chestId, std::int32_t stadium) const;

 private:
  std::vector<ChestDefinition> m_chests;
  const BundleContentData* m_bundles = nullptr;
};

struct ChestRewardEntry {
  std::string stadiumId;
  std::string matchTypeId;
  std::vector<std::string> chests;

  explicit ChestRewardEntry(const Value& row);
};

struct ChestRewards {
  std::vector<ChestRewardEntry> entries;

  ChestRewards() = default;
  explicit ChestRewards(const Value& titleData);

  // The ids of the chests that a match of this type gives in this stadium.
  std::vector<std::string> GetRewards(std::string_view matchTypeId, std::string_view stadiumId) const;
};

// A chest that fills with points instead of opening after a time.
struct StatChestCustomData {
  UnixMs startDateTs = 0;  // from when on it can be claimed
  std::int32_t resetTime = 0;
  std::int16_t points = 0;
  std::int16_t targetPoints = 0;
  UnixMs lastUpdatedTs = 0;
  std::int32_t stadium = 0;
  std::string bundle;
  std::string stadiumBundle;

  explicit StatChestCustomData(const Value& data);
};

}  // namespace Kalvon::SDK
