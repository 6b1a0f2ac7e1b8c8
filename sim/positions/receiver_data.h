#pragma once
// How the receivers and running backs of each archetype run their routes.

#include <array>
#include <span>
#include <string_view>

#include "sim/positions/archetype_table.h"
#include "sim/positions/route.h"

namespace Kalvon::ZarnVorda {

using RouteOdds = std::array<FP, FieldDirectionCount>;  // weight of each FieldDirection, in parts of 100

struct ReceiverArchetypeData {
  ReceiverArchetypeData() = default;
  explicit ReceiverArchetypeData(const base::Value& row);

  RouteOdds odds{};
  FP waypointYards, firstWaypointYards;  // length of a leg, and of the first one
  FieldDirection firstWaypointDirection{};
  FP minTimeToReceivePass;
  FP stayNearQBDistance;
  FP maxDistanceChangeBlocker;  // an opponent this close to the ball carrier makes a blocker of an all-purpose back
  FP minTimeChangeReceiver;     // until an all-purpose back leaves the ball carrier and runs a route
  FP wrWaypointXOffset;         // how far a back's route may begin beside a wide receiver's place
  bool useFadeRouteWhenNoDefense = false;
};

class ReceiverData : public ArchetypeTable<ReceiverArchetypeData> {
 public:
  static constexpr std::string_view SheetName = "receiverRoutes";
  explicit ReceiverData(const base::Value& gameData) : ArchetypeTable(gameData, SheetName) {}

  // A direction by the archetype's odds, without the excluded ones; excluding all eight excludes none.
  FieldDirection GetReceiverDirection(Frame& f, std::string_view archetype,
                                      std::span<const FieldDirection> excludedDirs) const;
  static FieldDirection GetReceiverDirection(Frame& f, const RouteOdds& dirProbabilities,
                                             std::span<const FieldDirection> excludedDirs);
};

}  // namespace Kalvon::ZarnVorda
