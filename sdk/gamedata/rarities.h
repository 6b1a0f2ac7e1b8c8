#pragma once
// Rarities: which levels a card can have, and what each upgrade costs.

#include "sdk/gamedata/currencies.h"

namespace Kalvon::SDK {

// The cost of reaching one level.
struct UpgradeRequirement {
  std::int32_t cardCount = 0;  // copies of the card that the upgrade consumes
  CurrencyData resourceCost;
  std::int32_t experience = 0;  // that the player gains

  explicit UpgradeRequirement(const Value& row);
};

class UpgradeCosts {
 public:
  UpgradeCosts() = default;
  explicit UpgradeCosts(const Value& levels);  // {"2": {...}, "3": {...}}

  // Found by position, so the levels must stand in ascending order without gaps. Null outside the table.
  const UpgradeRequirement* GetUpgradeCost(std::int32_t nextLevel) const;

  // Whether a card of this level has enough copies for the next one. Money plays no part.
  bool IsReadyToUpgrade(std::int32_t level, std::int32_t repetitions) const;

 private:
  std::vector<UpgradeRequirement> m_requirements;
  std::int32_t m_minLevel = INT32_MAX;
  std::int32_t m_maxLevel = INT32_MIN;
};

struct Rarity {
  std::string id;
  std::string name;
  std::int32_t minLevel = 0;
  std::int32_t maxLevel = 0;
  UpgradeCosts upgrade;
  std::int32_t requestDonateQuantity = 0;
  std::int32_t maxUserDonate = 0;
  std::int32_t awardExperience = 0;
  std::string awardCurrencyCode;
  std::int32_t awardCurrencyAmount = 0;

  explicit Rarity(const Value& row);
};

class RaritiesGameData {
 public:
  RaritiesGameData() = default;

  // A broken row ends the list there, with an error in the log; the cards of missing rarities then fail to load.
  explicit RaritiesGameData(const Value& list);

  const Rarity* GetRarity(std::string_view name) const;
  const Rarity& GetRarityById(std::string_view id) const { return m_byId.GetValue(id); }
  const ListedValuesDictionary<std::string, Rarity>& All() const { return m_byId; }

 private:
  ListedValuesDictionary<std::string, Rarity> m_byId;
};

struct UpgradeCardResult {
  enum class UpgradeRequestResult { None, Forbidden, NotFound, Success };

  bool success = false;
  UpgradeRequestResult responseDetails = UpgradeRequestResult::None;
  std::string card = {};
  std::int32_t fromLevel = 0;
  std::int32_t toLevel = 0;

  static UpgradeCardResult CreateFailResult(UpgradeRequestResult result);
  static UpgradeCardResult CreateSuccessResult(const Value& answer);
};

}  // namespace Kalvon::SDK
