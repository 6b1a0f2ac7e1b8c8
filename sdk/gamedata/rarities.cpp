/*
 * Reads the rarities with their upgrade tables, and the backend's answer to an upgrade. Each
 * rarity row builds its own UpgradeCosts, which turns a wanted level into a position in a vector.
 * Failures inside a rarity are logged with its name and id and then travel up to RaritiesGameData,
 * where they end the loading but not the program. Rarities are stored by id, yet can also be found
 * by name.
 */
#include "sdk/gamedata/rarities.h"

#include <charconv>

namespace Kalvon::SDK {
namespace {

constexpr std::int32_t HighestLevel = 1000;  // each card has a template for every level

}  // namespace

UpgradeRequirement::UpgradeRequirement(const Value& row) {
  Read(row, "cardCount", cardCount);
  resourceCost = CurrencyData(ReadMap(row, "currencies", EOnNotFound::LogError));
  Read(row, "experience", experience, EOnNotFound::Warning);
}

UpgradeCosts::UpgradeCosts(const Value& levels) {
  if (!levels.IsMap()) throw std::runtime_error("Couldn't get Upgrade costs dictionary");
  for (const auto& [key, row] : levels.Entries()) {
    LogAndRethrow("Error while creating upgrade cost object", [&, &key = key, &row = row] {
      std::int32_t level = 0;
      auto result = std::from_chars(key.data(), key.data() + key.size(), level);
      // The whole key has to be a number: "12" passes, while "12a" stops before its end and an
      // empty key gives an error code.
      if (result.ec != std::errc() || result.ptr != key.data() + key.size()) {
        throw std::runtime_error(fmt::format("The upgrade level [{}] is no number", key));
      }
      m_requirements.emplace_back(row);
      m_minLevel = std::min(m_minLevel, level);
      m_maxLevel = std::max(m_maxLevel, level);
    });
  }
}

const UpgradeRequirement* UpgradeCosts::GetUpgradeCost(std::int32_t nextLevel) const {
  // With a lowest level of 2, level 3 gives position 1, the second row. The subtraction is done in
  // 64 bits because an empty table keeps INT32_MAX as its lowest level, and a negative level minus
  // that could overflow 32 bits.
  std::int64_t position = std::int64_t{nextLevel} - m_minLevel;
  if (position >= 0 && position < std::ssize(m_requirements)) {
    return &m_requirements[static_cast<std::size_t>(position)];
  }
  Logger::LogError("Level [{}] not defined for card", nextLevel);
  return nullptr;
}

bool UpgradeCosts::IsReadyToUpgrade(std::int32_t level, std::int32_t repetitions) const {
  // The cost is stored under the level to be reached, hence the + 1. For a card on the last level
  // there is no such row, so the answer is false and GetUpgradeCost leaves an error in the log.
  const UpgradeRequirement* cost = GetUpgradeCost(level + 1);
  return cost && repetitions >= cost->cardCount && level <= m_maxLevel;
}

Rarity::Rarity(const Value& row) {
  // The id and the name are read outside the guarded block, because its message is put together
  // from them before the block runs.
  Read(row, "_id", id, EOnNotFound::LogError);
  Read(row, "name", name, EOnNotFound::LogError);
  LogAndRethrow(fmt::format("Failed to deserialize Rarity: {};{}", name, id), [&] {
    Read(row, "minLevel", minLevel);
    Read(row, "maxLevel", maxLevel);
    if (minLevel < 0 || maxLevel > HighestLevel) throw std::runtime_error("The rarity's levels are out of range");
    upgrade = UpgradeCosts(ReadMap(row, "upgrade", EOnNotFound::LogError));
    Read(row, "requestDonateQuantity", requestDonateQuantity, EOnNotFound::Warning);
    Read(row, "maxUserDonate", maxUserDonate, EOnNotFound::Warning);
    Read(row, "awardExperience", awardExperience);
    Read(row, "awardCurrencyCode", awardCurrencyCode, EOnNotFound::LogError);
    Read(row, "awardCurrencyAmount", awardCurrencyAmount);
  });
}

RaritiesGameData::RaritiesGameData(const Value& list) {
  try {
    ForEachRow(list, "rarities", [&](const Value& row) {
      Rarity rarity(row);
      // The dictionary is keyed by id, so a repeated name has to be caught here; otherwise
      // GetRarity would only ever find the first of the two.
      if (GetRarity(rarity.name)) throw std::runtime_error(fmt::format("There are two rarities [{}]", rarity.name));
      m_byId.Add(rarity.id, std::move(rarity));
    });
  } catch (...) {
    Logger::LogException(std::current_exception(), "Failed to load rarities data");
  }
}

// Walks through all rarities, as the name is not the key. The pointer is valid only as long as
// this object keeps its table.
const Rarity* RaritiesGameData::GetRarity(std::string_view name) const {
  auto found = std::ranges::find(m_byId, name, &Rarity::name);
  return found == m_byId.end() ? nullptr : &*found;
}

UpgradeCardResult UpgradeCardResult::CreateFailResult(UpgradeRequestResult result) {
  return {.responseDetails = result};
}

// All three keys are required. A missing one throws, so no half-filled success reaches the caller.
UpgradeCardResult UpgradeCardResult::CreateSuccessResult(const Value& answer) {
  UpgradeCardResult result{.success = true};
  Read(answer, "card", result.card);
  Read(answer, "fromLevel", result.fromLevel);
  Read(answer, "toLevel", result.toLevel);
  return result;
}

}  // namespace Kalvon::SDK
