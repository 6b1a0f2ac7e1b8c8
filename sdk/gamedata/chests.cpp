/*
 * Reads chests and the chests that matches give, and works out what a chest contains.
 * ChestGameData holds no contents itself: it goes from the chest's id to its bundle id and asks
 * the BundleContentData for that bundle. ChestRewards is separate and only yields chest ids, which
 * can then be looked up in ChestGameData.
 */
#include "sdk/gamedata/chests.h"

namespace Kalvon::SDK {

ChestDefinition::ChestDefinition(const Value& row) : sourceData(row) {
  ReadTrimmed(row, "id", id, EOnNotFound::LogError);
  ReadTrimmed(row, "displayName", displayName, EOnNotFound::LogError);
  ReadTrimmed(row, "description", description, EOnNotFound::LogError);
  ReadTrimmed(row, "class", classId, EOnNotFound::LogError);
  ReadTrimmed(row, "bundle", bundle, EOnNotFound::LogError);
  ReadTrimmed(row, "unlockCurrency", unlockCurrency, EOnNotFound::Nothing);
  Read(row, "unlockCost", unlockCost, EOnNotFound::Nothing);
  Read(row, "unlockTime", unlockTime, EOnNotFound::Nothing);
}

ChestGameData::ChestGameData(const Value& titleData, const BundleContentData& bundles)
    : m_chests(ReadRows<ChestDefinition>(ReadList(titleData, "chests", EOnNotFound::Log), "chests")),
      m_bundles(&bundles) {}

const ChestDefinition* ChestGameData::GetById(std::string_view id) const {
  auto found = std::ranges::find(m_chests, id, &ChestDefinition::id);
  return found == m_chests.end() ? nullptr : &*found;
}

std::optional<BundleContents> ChestGameData::GetBundleContentDefinition(std::string_view chestId,
                                                                        std::int32_t stadium) const {
  const ChestDefinition* chest = GetById(chestId);
  if (!chest) {
    Logger::LogError("Could not find chest list by id:{}", chestId);
    return std::nullopt;
  }
  // m_bundles is null in a default-made object, but that one has no chests either, so the return
  // above comes first.
  const BundleDefinition* bundle = m_bundles->GetById(chest->bundle);
  if (!bundle) {
    Logger::LogError("Could not find bundle content id:{}", chest->bundle);
    return std::nullopt;
  }
  // Only entries that name this stadium count here. If there are none, the result is an empty
  // list, which differs from the nullopt of a failed lookup.
  return bundle->GetGroupByTypeStadium(stadium);
}

ChestRewardEntry::ChestRewardEntry(const Value& row) {
  Read(row, "stadiumId", stadiumId, EOnNotFound::LogError);
  Read(row, "matchTypeId", matchTypeId, EOnNotFound::LogError);
  for (const Value& chest : ReadList(row, "chests", EOnNotFound::LogError).Items()) {
    // An entry that does not come out as text is kept as an empty id, so the list has as many
    // entries as the row.
    chests.push_back(chest.As<std::string>().value_or(""));
  }
}

ChestRewards::ChestRewards(const Value& titleData)
    : entries(ReadRows<ChestRewardEntry>(ReadList(titleData, "rewardChests", EOnNotFound::LogError), "rewardChests")) {}

std::vector<std::string> ChestRewards::GetRewards(std::string_view matchTypeId, std::string_view stadiumId) const {
  std::vector<std::string> chests;
  // Rows may hold empty ids, so an empty argument could otherwise match them.
  if (matchTypeId.empty() || stadiumId.empty()) return chests;
  for (const ChestRewardEntry& entry : entries) {
    if (entry.matchTypeId != matchTypeId || entry.stadiumId != stadiumId) continue;
    // Several rows can fit the same match type and stadium; their chests are joined in table order
    // and repeats are kept.
    chests.insert(chests.end(), entry.chests.begin(), entry.chests.end());
  }
  return chests;
}

StatChestCustomData::StatChestCustomData(const Value& data) {
  Read(data, "startDate", startDateTs);
  Read(data, "resetTime", resetTime);
  Read(data, "points", points);
  Read(data, "targetPoints", targetPoints);
  Read(data, "lastUpdated", lastUpdatedTs);
  Read(data, "stadium", stadium);
  Read(data, "bundle", bundle, EOnNotFound::LogError);
  Read(data, "stadiumBundle", stadiumBundle, EOnNotFound::LogError);
}

}  // namespace Kalvon::SDK
