#include "sim/behaviours/unit_path.h"

#include <cstdlib>

#include "sim/behaviours/grid_search.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr int UnitPenalty = 20;
constexpr int PenaltyRadius = 3;        // cells
constexpr std::size_t PointsAhead = 5;  // what the direction leads to; a shorter way leads straight to the target
constexpr FP StraightDistance = 1;      // within which it does so, too
constexpr FP TurnSpeed = 2;             // change of the direction per second
constexpr FP BackwardsRoom = 1;

// A diamond of cells.
void AddPenaltyCircle(Astar& astar, Astar::PenaltyMode mode, int penalty, FPVector2 position) {
  std::optional<Astar::Cell> center = astar.CellAt(position);
  if (!center) return;
  for (int row = -PenaltyRadius; row <= PenaltyRadius; ++row) {
    astar.SetPenaltyArea(mode, penalty, {center->x, center->y + row}, PenaltyRadius - std::abs(row), 0);
  }
}

}  // namespace

void UnitPath::Reset() {
  minYPosition = FPMax;
  framesOnSameDirection = 0;
  movementDirection = {};
}

void UnitPath::CalculatePathToTarget(Frame& f, Astar& astar, const ZarnUnit& unit, FPVector2 targetPosition,
                                     bool walkBackwards) {
  astar.Clear();
  for (const ZarnUnit& other : f.All<ZarnUnit>()) {
    if (&other == &unit) continue;
    AddPenaltyCircle(astar, Astar::PenaltyMode::BiggerOverride, UnitPenalty, other.GetXZPosition());
  }
  AddPenaltyCircle(astar, Astar::PenaltyMode::Set, 0, targetPosition);
  if (!walkBackwards) LimitBackwards(f, astar, unit);

  FPVector2 position = unit.GetXZPosition();
  std::span<const FPVector2> path = astar.FindPath(position, targetPosition, false);
  if (path.size() <= PointsAhead || Distance(position, targetPosition) < StraightDistance) {
    movementDirection = Normalize(targetPosition - position);
    return;
  }
  FPVector2 wanted = Normalize(path[PointsAhead] - position);
  movementDirection =
      movementDirection == FPVector2{} ? wanted : MoveTowards(movementDirection, wanted, TurnSpeed * f.DeltaTime());
}

// The line follows the unit on its way to the end zone that it attacks, and never moves back.
void UnitPath::LimitBackwards(Frame& f, Astar& astar, const ZarnUnit& unit) {
  FP y = unit.transform.position.z;
  if (unit.GetOpponentTeamGameData(f).GetEndZoneClosestZ(f) <= 0) {
    minYPosition = Min(minYPosition, y + BackwardsRoom);
  } else {
    minYPosition = minYPosition == FPMax ? y - BackwardsRoom : Max(minYPosition, y - BackwardsRoom);
  }
  if (std::optional<Astar::Cell> line = astar.CellAt({0, minYPosition})) {
    astar.SetNotWalkableArea(*line, astar.Width() / 2, 0);
  }
}

}  // namespace Kalvon::ZarnVorda
