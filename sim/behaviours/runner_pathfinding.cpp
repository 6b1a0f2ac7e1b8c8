#include "sim/behaviours/runner_pathfinding.h"

#include "sim/behaviours/runner_data.h"
#include "sim/schema/frame.h"
#include "sim/units/play_field.h"

namespace Kalvon::ZarnVorda {
namespace {

using Units = FixedList<const ZarnUnit*, ZarnUnit::MaxCount>;

constexpr FP AreaDepth = 4;     // how far behind the first opponent the others still count
constexpr FP SegmentReach = 1;  // units this far beside a gap still belong to it
constexpr FP ScoreToTurn = 6;   // a gap must be so much better to turn round for it
constexpr FP LevelWithRunner = FP_0_20 + FP_0_50;

// With an opponent this close there is no time for a longer way across the field.
constexpr FP CloseTackler = 4;
constexpr FP MaxWayAcross = 6;
constexpr FP MaxWayAcrossToTurn = 4;

// A gap between two opponents, or between one and the edge of the field.
class RunSegment {
 public:
  RunSegment() = default;
  RunSegment(FP startX, FP endX, const ZarnUnit* startUnit, const ZarnUnit* endUnit)
      : m_startX(startX), m_endX(endX), m_startUnit(startUnit), m_endUnit(endUnit) {
    if (startUnit) AddUnit(startUnit);
    if (endUnit) AddUnit(endUnit);
  }

  FPVector2 BestPoint() const { return m_bestPoint; }
  FP Score() const { return m_score; }
  bool ChangingDirection() const { return m_changingDirection; }  // the best point reverses the runner's direction

  void AddUnit(const ZarnUnit* unit) {
    if (!m_units.Contains(unit) && GetXDistance(unit->transform.position.x) <= SegmentReach) m_units.Add(unit);
  }

  // Away from where the units crowd: their average, mirrored about the middle. An open side draws the runner outside.
  FPVector2 UpdateBestPoint(FP y, const ZarnUnit& runner) {
    FP sum = m_startX + m_endX;
    int count = m_units.Count() + (m_startUnit ? 0 : 1) + (m_endUnit ? 0 : 1);
    for (const ZarnUnit* unit : m_units) {
      if (unit != m_startUnit && unit != m_endUnit) sum += Clamp(unit->transform.position.x, m_startX, m_endX);
    }
    FP x = m_startX + m_endX - sum / count;
    FP runnerX = runner.transform.position.x;
    if (!m_startUnit && runnerX < x) {
      x = m_startX;
    } else if (!m_endUnit && x < runnerX) {
      x = m_endX;
    }
    m_bestPoint = {x, y};
    m_changingDirection = runner.IsChangingHorizontalDirection(Normalize(m_bestPoint - runner.GetXZPosition()));
    return m_bestPoint;
  }

  void UpdateScore(const ZarnUnit& runner, const RunnerDefinition& definition) {
    FP units;
    for (const ZarnUnit* unit : m_units) {
      bool struggles = unit->IsBlockStruggling();
      if (unit->team == runner.team) {
        units += struggles ? definition.scoreBlockerStruggle : definition.scoreBlocker;
      } else {
        units += struggles ? definition.scoreTacklerStruggle : definition.scoreTackler;
      }
    }
    m_score = units * definition.scoreUnitsInfluence +
              Abs(runner.transform.position.x - m_bestPoint.x) * definition.scoreXDistanceInfluence -
              Abs(m_endX - m_startX) * definition.scoreLengthInfluence;
  }

 private:
  FP GetXDistance(FP x) const {
    if (m_startX <= x && x <= m_endX) return 0;
    return Min(Abs(x - m_startX), Abs(m_endX - x));
  }

  FP m_startX, m_endX;
  const ZarnUnit* m_startUnit = nullptr;  // the opponents that bound it; none at the edge of the field
  const ZarnUnit* m_endUnit = nullptr;
  Units m_units;
  FPVector2 m_bestPoint{};
  FP m_score;
  bool m_changingDirection = false;
};

using Segments = FixedList<RunSegment, ZarnUnit::MaxCount + 1>;

// The opponents from here on towards the goal of the runner, in whatever state they are.
template <class Measure>
const ZarnUnit* GetClosestFrontTackler(Frame& f, const ZarnUnit& runner, Measure distanceTo) {
  const FPVector2 position = runner.GetXZPosition();
  const EntityRefOf<Team> opponents = f.GetGameData().GetOpponentTeam(runner.team);
  const ZarnUnit* closest = nullptr;
  for (const ZarnUnit& unit : f.All<ZarnUnit>()) {
    if (unit.team != opponents || unit.IsBehindPosition(f, position, runner.team)) continue;
    if (!closest || distanceTo(unit) < distanceTo(*closest)) closest = &unit;
  }
  return closest;
}

void GetFrontUnitsInArea(Frame& f, const ZarnUnit& runner, FPVector2 from, Units& tacklers, Units& blockers) {
  const EntityRefOf<Team> opponents = f.GetGameData().GetOpponentTeam(runner.team);
  for (const ZarnUnit& unit : f.All<ZarnUnit>()) {
    if (&unit == &runner || !unit.deployed || unit.IsBehindPosition(f, from, runner.team)) continue;
    if (Abs(unit.transform.position.z - from.y) > AreaDepth) continue;
    if (unit.team == opponents) tacklers.Add(&unit);
    if (unit.team == runner.team) blockers.Add(&unit);
  }
  auto byX = [](const ZarnUnit* a, const ZarnUnit* b) { return a->transform.position.x < b->transform.position.x; };
  SortStable(tacklers.Items(), byX);
  SortStable(blockers.Items(), byX);
}

// Both lists run from the low side of the field to the high one. Whoever stands between two gaps is offered to both.
void BuildSegments(Frame& f, const Units& tacklers, const Units& blockers, FP minWidth, Segments& segments) {
  const PlayField& field = *f.Globals().playField;
  int firstTackler = 0, firstBlocker = 0;  // that no gap has been offered yet
  for (int i = 0; i <= tacklers.Count(); ++i) {
    const ZarnUnit* start = i == 0 ? nullptr : tacklers[i - 1];
    const ZarnUnit* end = i == tacklers.Count() ? nullptr : tacklers[i];
    const FP startX = start ? start->transform.position.x : field.GetMin(f).x;
    const FP endX = end ? end->transform.position.x : field.GetMax(f).x;
    RunSegment* last = segments.IsEmpty() ? nullptr : &segments[segments.Count() - 1];
    if (Abs(endX - startX) < minWidth) {
      if (last && end) last->AddUnit(end);
      continue;
    }

    RunSegment segment(startX, endX, start, end);
    for (; firstTackler < i; ++firstTackler) segment.AddUnit(tacklers[firstTackler]);
    for (; firstBlocker < blockers.Count(); ++firstBlocker) {
      const ZarnUnit* blocker = blockers[firstBlocker];
      if (blocker->transform.position.x > endX) break;
      segment.AddUnit(blocker);
      if (last) last->AddUnit(blocker);
    }
    segments.Add(segment);
  }
}

const RunSegment& GetBestSegment(const Segments& sorted, bool firstTime) {
  const RunSegment* ahead = nullptr;  // the best one that keeps the runner's direction
  for (const RunSegment& segment : sorted) {
    if (!ahead && !segment.ChangingDirection()) ahead = &segment;
  }
  if (firstTime || !ahead || ahead->Score() - sorted[0].Score() > ScoreToTurn) return sorted[0];
  return *ahead;
}

}  // namespace

FPVector2 RunnerPathfinding::GetNextPoint(Frame& f, const ZarnUnit& runner, bool firstTime) {
  const FPVector2 position = runner.GetXZPosition();
  const FPVector2 goal = runner.GetPointToOpponentEndzone(f);
  const FP goalDistance = Abs(goal.y - position.y);

  auto distance = [&](const ZarnUnit& unit) { return runner.DistanceFromUnit(unit); };
  auto distanceY = [&](const ZarnUnit& unit) { return Abs(unit.transform.position.z - position.y); };
  const ZarnUnit* closest = GetClosestFrontTackler(f, runner, distance);
  if (!closest) return goal;
  const FPVector2 line = GetClosestFrontTackler(f, runner, distanceY)->GetXZPosition();

  Units tacklers, blockers;
  GetFrontUnitsInArea(f, runner, line, tacklers, blockers);
  if (tacklers.IsEmpty()) return goal;
  const RunnerDefinition& definition = f.Globals().runnerData->GetDefinition(f, runner);
  Segments segments;
  BuildSegments(f, tacklers, blockers, definition.minSegmentDistance, segments);

  segments.RemoveIf([&](RunSegment& segment) {
    const FPVector2 point = segment.UpdateBestPoint(line.y, runner);
    const FP way = Distance(position, point), across = Abs(point.x - position.x);
    if (way > distance(*closest) && !closest->IsBlockStruggling() && way > goalDistance) return true;
    return distanceY(*closest) < CloseTackler &&
           across > (segment.ChangingDirection() ? MaxWayAcrossToTurn : MaxWayAcross);
  });
  if (segments.IsEmpty()) return goal;

  for (RunSegment& segment : segments) segment.UpdateScore(runner, definition);
  SortStable(segments.Items(), [](const RunSegment& a, const RunSegment& b) { return a.Score() < b.Score(); });
  const FPVector2 best = GetBestSegment(segments, firstTime).BestPoint();
  return {Distance(position, best) > goalDistance ? (best.x + goal.x) * FP_0_50 : best.x,
          Abs(best.y - position.y) < LevelWithRunner ? goal.y : best.y};
}

}  // namespace Kalvon::ZarnVorda
