/*
 * Reads placements, rewards and segment rules from three lists of the title data and answers how
 * often a clip may be watched and what it gives. GetCooldownTimeInMinutes and GetMaxAds first ask
 * CalculateBestReward for a rule that fits the player's segments and fall back to the placement's
 * own numbers. A rule names its reward by id only, so FindRewards needs the placement as well to
 * reach the items.
 */
#include "sdk/gamedata/watch_to_earn.h"

namespace Kalvon::SDK {
namespace {

template <class T>
bool Has(const Value& row, std::string_view key, T& to) {
  return Read(row, key, to, EOnNotFound::Nothing);
}

}  // namespace

WatchToEarnGameData::WatchToEarnGameData(const Value& titleData) {
  ForEachRow(ReadList(titleData, "watchToEarn", EOnNotFound::Nothing), "watchToEarn", [&](const Value& row) {
    std::string id;
    Placement placement;
    if (!Has(row, "id", id) || !Has(row, "enable", placement.enable)) return;
    Has(row, "asset", placement.asset);
    // Both numbers are taken together or not at all: a row with a cooldown of 30 but no maxAds
    // keeps 0 for both.
    std::int32_t cooldown = 0, maxAds = 0;
    if (Has(row, "cooldownTimeInMinutes", cooldown) && Has(row, "maxAds", maxAds)) {
      placement.cooldownTimeInMinutes = cooldown;
      placement.maxAds = maxAds;
    }
    m_placements.Add(id, std::move(placement));
  });
  ForEachRow(ReadList(titleData, "watchToEarnRewards", EOnNotFound::Nothing), "watchToEarnRewards",
             [&](const Value& row) {
               Reward reward;
               // The conditions stop at the first key that fails, and the half-filled reward is
               // then dropped.
               if (Has(row, "watchToEarnId", reward.placementId) && Has(row, "id", reward.rewardId) &&
                   Has(row, "item", reward.item.id) && Has(row, "type", reward.item.type) &&
                   Has(row, "quantity", reward.item.amount)) {
                 m_rewards.push_back(std::move(reward));
               }
             });
  ForEachRow(ReadList(titleData, "watchToEarnRewardsSegments", EOnNotFound::Nothing), "watchToEarnRewardsSegments",
             [&](const Value& row) {
               SegmentRule rule;
               if (!Has(row, "watchToEarnRewardId", rule.rewardId) || !Has(row, "segment", rule.segment)) return;
               // These three may be missing and then stay 0; such a rule still goes before the
               // placement's own numbers.
               Has(row, "segmentWeight", rule.segmentWeight);
               Has(row, "cooldownTimeInMinutes", rule.cooldownTimeInMinutes);
               Has(row, "maxAds", rule.maxAds);
               m_rules.push_back(std::move(rule));
             });
}

bool WatchToEarnGameData::IsPlacementIdEnabled(std::string_view placementId) const {
  const Placement* placement = m_placements.Find(placementId);
  return placement && placement->enable;
}

const WatchToEarnGameData::SegmentRule* WatchToEarnGameData::CalculateBestReward(std::string_view placementId,
                                                                                 const Segments& userSegments) const {
  const SegmentRule* best = nullptr;
  if (!IsPlacementIdEnabled(placementId)) return best;
  for (const SegmentRule& rule : m_rules) {
    // A rule whose reward is in no row of m_rewards is passed over. The strict comparison keeps
    // the earlier of equals: weights 5, 9, 9 give the second rule.
    bool qualifies = userSegments.contains(rule.segment) && ContainsRewardId(rule.rewardId);
    if (qualifies && (!best || rule.segmentWeight > best->segmentWeight)) best = &rule;
  }
  return best;
}

std::int32_t WatchToEarnGameData::GetCooldownTimeInMinutes(std::string_view placementId,
                                                           const Segments& userSegments) const {
  if (const SegmentRule* best = CalculateBestReward(placementId, userSegments)) return best->cooldownTimeInMinutes;
  const Placement* placement = m_placements.Find(placementId);
  // A disabled placement still gives its own wait, while an unknown one gives the largest number,
  // a wait that is practically endless.
  return placement ? placement->cooldownTimeInMinutes : INT32_MAX;
}

std::int32_t WatchToEarnGameData::GetMaxAds(std::string_view placementId, const Segments& userSegments) const {
  if (const SegmentRule* best = CalculateBestReward(placementId, userSegments)) return best->maxAds;
  const Placement* placement = m_placements.Find(placementId);
  return placement ? placement->maxAds : 0;
}

ItemCollection WatchToEarnGameData::FindRewards(std::string_view placementId, std::string_view rewardId) const {
  ItemCollection items;
  for (const Reward& reward : m_rewards) {
    // Several rows may share both ids, and each adds its item; without a match the collection
    // stays empty.
    if (reward.placementId == placementId && reward.rewardId == rewardId) items.AddItem(reward.item);
  }
  return items;
}

bool WatchToEarnGameData::ContainsRewardId(std::string_view rewardId) const {
  return std::ranges::count(m_rewards, rewardId, &Reward::rewardId) > 0;
}

bool WatchToEarnGameData::ContainsSegment(std::string_view segment) const {
  return std::ranges::count(m_rules, segment, &SegmentRule::segment) > 0;
}

}  // namespace Kalvon::SDK
