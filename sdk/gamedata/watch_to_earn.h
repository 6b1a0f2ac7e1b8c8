#pragma once
// Rewards for watching a clip: where it is offered, how often, and what it gives to whom.

#include <set>

#include "sdk/gamedata/items.h"

namespace Kalvon::SDK {

class WatchToEarnGameData {
 public:
  using Segments = std::set<std::string, std::less<>>;

  // Which reward, wait and number of clips the players of a segment get. It holds for all placements.
  struct SegmentRule {
    std::string rewardId;
    std::string segment;
    std::int32_t segmentWeight = 0;
    std::int32_t cooldownTimeInMinutes = 0;
    std::int32_t maxAds = 0;
  };

  WatchToEarnGameData() = default;
  // Incomplete rows are left out; a placement that occurs twice is an exception.
  explicit WatchToEarnGameData(const Value& titleData);

  bool IsPlacementIdEnabled(std::string_view placementId) const;
  // The rule with the greatest weight among those of the player's segments; of equal ones the first. Null for none.
  const SegmentRule* CalculateBestReward(std::string_view placementId, const Segments& userSegments) const;
  std::int32_t GetCooldownTimeInMinutes(std::string_view placementId, const Segments& userSegments) const;
  std::int32_t GetMaxAds(std::string_view placementId, const Segments& userSegments) const;
  ItemCollection FindRewards(std::string_view placementId, std::string_view rewardId) const;
  bool ContainsRewardId(std::string_view rewardId) const;
  bool ContainsSegment(std::string_view segment) const;

 private:
  struct Placement {
    bool enable = false;
    std::int32_t cooldownTimeInMinutes = 0;
    std::int32_t maxAds = 0;
    std::string asset;
  };
  struct Reward {
    std::string placementId;
    std::string rewardId;
    Item item;
  };

  ListedValuesDictionary<std::string, Placement> m_placements;
  std::vector<Reward> m_rewards;
  std::vector<SegmentRule> m_rules;
};

}  // namespace Kalvon::SDK
