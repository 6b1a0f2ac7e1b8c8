/*
 * Takes the measures of the field and answers a bot's questions about positions and units. The
 * constructor reads edges, line, goal and ball once, while the counts go through the frame's units
 * at each call. Sides are worked out as if the team attacked in the positive direction and are
 * mirrored for the other team, both on the way in and on the way out.
 */
#include "sim/host/bot_view.h"

#include "sim/units/play_field.h"
#include "sim/units/unit_attributes.h"

namespace Kalvon::ZarnVorda {
namespace {

// Takes the bounds in either order, because a team's goal can lie on either side of the line.
bool IsBetween(FP value, FP a, FP b) { return value >= Min(a, b) && value <= Max(a, b); }

}  // namespace

BotView::BotView(Frame& frame, EntityRefOf<Team> ownTeam)
    : f(frame), data(frame.GetGameData()), team(ownTeam), opponent(data.GetOpponentTeam(ownTeam)) {
  const PlayField& field = *f.Globals().playField;
  const FP halfWidth = field.GetSizeWithoutBorders(f).x * FP_0_50;
  centerX = field.Center.x;
  xMin = centerX - halfWidth;
  xMax = centerX + halfWidth;
  line = data.GetLineOfScrimmage(f)->Z();
  ownGoal = f.GetGameData().GetTeamGameData(team).GetEndZoneZPosition(f);
  ball = Ground(data.GetBall(f)->transform.position);
}

// Left and right are a team's own: bots prefer sides, and neither team may gain by that.
FP BotView::Mirrored(FP x) const { return f.GetGameData().GetTeamGameData(team).Direction() > 0 ? x : centerX * 2 - x; }

// For a mirrored team, from is larger than to: with xMin -10 and the centre at 0, Left is 10 to 6.
BotView::Band BotView::BandOf(SideOfField side) const {
  switch (side) {
    case SideOfField::Left:
      return {Mirrored(xMin), Mirrored(xMin + 4)};
    case SideOfField::Middle:
      return {Mirrored(centerX - 2), Mirrored(centerX + 2)};
    case SideOfField::Right:
      return {Mirrored(centerX + 2), Mirrored(centerX + 6)};
    case SideOfField::None:
      break;
  }
  return {Mirrored(xMin), Mirrored(xMax)};
}

// Mirroring twice gives the same x again, so this undoes BandOf. With xMin -10 and the centre at
// 0, an unmirrored -10 is Left, -6 None, 2 still Middle, 6 Right and 7 None.
SideOfField BotView::SideAt(FP fieldX) const {
  const FP x = Mirrored(fieldX);
  if (x >= xMin && x < xMin + 4) return SideOfField::Left;
  if (IsBetween(x, centerX - 2, centerX + 2)) return SideOfField::Middle;
  return x > centerX + 2 && x <= centerX + 6 ? SideOfField::Right : SideOfField::None;
}

FPVector2 BotView::ClampToOwnHalf(FPVector2 position) const {
  // The y of a ground position is the field's z, hence the limits from goal and line.
  return {Clamp(position.x, xMin, xMax), Clamp(position.y, Min(ownGoal, line), Max(ownGoal, line))};
}

bool BotView::BallOnMySide() const { return IsBetween(ball.x, xMin, xMax) && IsBetween(ball.y, line, ownGoal); }
bool BotView::IsKickLike() const { return data.OnMainPhase() && data.OnKickoffTypeMainPhase(); }

template <class Fits>
int BotView::CountUnits(EntityRefOf<Team> of, Fits fits) const {
  int count = 0;
  // A match adds 1. The test runs on units of the wanted team alone.
  for (const ZarnUnit& unit : f.All<ZarnUnit>()) count += unit.team == of && fits(unit);
  return count;
}

int BotView::Count(EntityRefOf<Team> of, SideOfField side, Roles roles) const {
  return CountUnits(of, [&](const ZarnUnit& unit) {
    return SideAt(unit.GetXZPosition().x) == side &&
           std::ranges::find(roles, unit.GetAttributes()->Role()) != roles.end();
  });
}

bool BotView::DoesAnybody(const AssetClass& behaviour) const {
  // Behaviours are compared by address, so this asks for exactly that class object.
  return CountUnits(team, [&](const ZarnUnit& unit) { return unit.GetCurrentBehaviourType() == &behaviour; }) > 0;
}

}  // namespace Kalvon::ZarnVorda
