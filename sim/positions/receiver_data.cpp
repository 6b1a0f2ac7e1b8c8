/*
 * Turns a row of route data into an archetype's settings and draws route directions from its odds.
 */
#include "sim/positions/receiver_data.h"

#include <algorithm>

#include "sim/schema/frame.h"
#include "sim/schema/json_utils.h"

namespace Kalvon::ZarnVorda {

namespace {

// In the order of FieldDirection, because the index into this table is also the index into the
// odds and is cast back to a direction. Reordering one without the other would give directions the
// wrong weights.
constexpr std::string_view DirectionKeys[FieldDirectionCount] = {
    "straightAhead", "aheadCenter", "center", "backCenter", "back", "backOutside", "outside", "aheadOutside"};

}  // namespace

ReceiverArchetypeData::ReceiverArchetypeData(const base::Value& row) {
  using JsonUtils::GetFloatValue;
  for (int i = 0; i < FieldDirectionCount; ++i) odds[i] = GetFloatValue(row, DirectionKeys[i]);
  waypointYards = GetFloatValue(row, "waypointYards");
  firstWaypointYards = GetFloatValue(row, "firstWaypointYards");
  std::int32_t direction = 0;
  base::TryGetInt(row, "firstWaypointDirection", direction, base::EOnNotFound::LogError);
  firstWaypointDirection = static_cast<FieldDirection>(direction);
  minTimeToReceivePass = GetFloatValue(row, "minTimeToReceivePass", 10);
  stayNearQBDistance = GetFloatValue(row, "stayNearQBDistance", 10);
  maxDistanceChangeBlocker = GetFloatValue(row, "maxDistanceChangeBlocker", 10);
  minTimeChangeReceiver = GetFloatValue(row, "minTimeChangeReceiver", 10);
  wrWaypointXOffset = GetFloatValue(row, "wrWaypointXOffset", 10);
  base::TryGetBool(row, "useFadeRouteWhenNoDefense", useFadeRouteWhenNoDefense);
}

FieldDirection ReceiverData::GetReceiverDirection(Frame& f, std::string_view archetype,
                                                  std::span<const FieldDirection> excludedDirs) const {
  // An archetype without a row goes straight ahead, and no random number is drawn for it.
  const ReceiverArchetypeData* row = Find(archetype);
  return row ? GetReceiverDirection(f, row->odds, excludedDirs) : FieldDirection::StraightAhead;
}

FieldDirection ReceiverData::GetReceiverDirection(Frame& f, const RouteOdds& dirProbabilities,
                                                  std::span<const FieldDirection> excludedDirs) {
  auto isExcluded = [&](int direction) {
    // A list of all eight entries is ignored, so that some direction is left to draw.
    return excludedDirs.size() != FieldDirectionCount &&
           std::ranges::find(excludedDirs, static_cast<FieldDirection>(direction)) != excludedDirs.end();
  };
  // The odds are taken to add up to 100, so the weight left over is found by subtracting the
  // excluded ones.
  FP total = 100;
  for (int i = 0; i < FieldDirectionCount; ++i) {
    if (isExcluded(i)) total -= dirProbabilities[i];
  }

  const FP roll = f.RNG().Next();  // drawn whatever the odds: the number of draws is part of the match
  if (total <= 0) return FieldDirection::StraightAhead;
  FP sum = 0;
  for (int i = 0; i < FieldDirectionCount; ++i) {
    if (isExcluded(i)) continue;
    // Dividing by the remaining total stretches the allowed odds to fill 0 to 1. With 40 ahead, 30
    // center and 30 outside, excluding center leaves 70: ahead covers rolls below about 0.57, and
    // a roll of 0.6 falls to outside.
    sum += dirProbabilities[i] / total;
    if (roll < sum) return static_cast<FieldDirection>(i);
  }
  // Reached when the shares add up to no more than the roll, through rounding or odds that sum to
  // less than 100.
  return FieldDirection::StraightAhead;
}

}  // namespace Kalvon::ZarnVorda
