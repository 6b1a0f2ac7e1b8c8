/*
 * Moves a user's drop to a point where it may land. BaseDeploymentArea passes each query to its
 * behaviour asset together with the play field and the data entity that the behaviour made in
 * Init. The behaviours clamp the point to the field, then to the user's rectangle where they have
 * one, and end on the centre of a cell. UpdateDeploymentAreas writes the rectangles that
 * RectDeploymentArea reads, so a drop is judged by the line of scrimmage as it was at the last
 * update.
 */
#include "sim/rules/deployment_areas.h"

#include "sim/rules/deployment_area.h"
#include "sim/rules/match_data.h"
#include "sim/schema/frame.h"
#include "sim/units/play_field.h"

namespace Kalvon::ZarnVorda {

// ---- A user's area

void BaseDeploymentArea::Init(Frame& f, const DeploymentArea* areaBehavior, AssetRef<PlayField> field, User& user) {
  behavior = areaBehavior;
  playField = field;
  // The reference is empty when the data could not be created; the behaviours then fall back to
  // the field alone.
  deploymentAreaEntity = areaBehavior->CreateEntity(f, user);
}

FPVector2 BaseDeploymentArea::GetClosestDeployPosition(Frame& f, FPVector2 desiredPosition) const {
  return behavior->GetClosestDeployPosition(f, desiredPosition, *playField, deploymentAreaEntity);
}

bool BaseDeploymentArea::IsPositionValid(Frame& f, FPVector2 desiredPosition) const {
  return behavior->IsPositionValid(f, desiredPosition, *playField, deploymentAreaEntity);
}

// ---- The kinds of areas

namespace {

template <class Data>
EntityRef CreateData(Frame& f, const DeploymentArea& area, User& user) {
  Data* data = f.Create<Data>();
  if (!data) return {};
  data->owner = user.Ref();
  data->behavior = &area;
  return data->Ref();
}

// A rectangle without extent still holds its middle.
FP ClampTo(FP value, FP middle, FP size) {
  // A negative size gives half 0, so the lower bound can't rise above the upper one. Around middle
  // 10, size 6 turns 15 into 13, and size -6 turns it into 10.
  FP half = Max(0, FP::FromRaw(size.raw / 2));
  return Clamp(value, middle - half, middle + half);
}

}  // namespace

EntityRef RectDeploymentArea::CreateEntity(Frame& f, User& user) const {
  return CreateData<RectDeploymentData>(f, *this, user);
}

FPVector2 RectDeploymentArea::GetClosestDeployPosition(Frame& f, FPVector2 desiredPosition, const PlayField& field,
                                                       EntityRef reference) const {
  // The centre of the cell comes last, since a clamp after it could push the point off the centre
  // again.
  FPVector2 position = field.ClampPosition(desiredPosition);
  if (const auto* data = f.Get<RectDeploymentData>(reference)) {
    position.x = ClampTo(position.x, data->origin.x, data->size.x);
    position.y = ClampTo(position.y, data->origin.y, data->size.y);
  }
  return field.FieldToCellCenterPosition(position);
}

EntityRef FullScreenDeploymentArea::CreateEntity(Frame& f, User& user) const {
  return CreateData<FullScreenDeploymentData>(f, *this, user);
}

FPVector2 FullScreenDeploymentArea::GetClosestDeployPosition(Frame&, FPVector2 desiredPosition, const PlayField& field,
                                                             EntityRef) const {
  return field.FieldToCellCenterPosition(field.ClampPosition(desiredPosition));
}

EntityRef VerticalDeploymentArea::CreateEntity(Frame& f, User& user) const {
  return CreateData<VerticalDeploymentData>(f, *this, user);
}

FPVector2 VerticalDeploymentArea::GetClosestDeployPosition(Frame& f, FPVector2 desiredPosition, const PlayField& field,
                                                           EntityRef reference) const {
  FPVector2 position = field.ClampPosition(desiredPosition);
  if (const auto* data = f.Get<VerticalDeploymentData>(reference)) {
    // Only y is limited; x stays where the field's clamp left it.
    position.y = ClampTo(position.y, data->origin.y, data->size.y);
  }
  return field.FieldToCellCenterPosition(position);
}

// ---- The rectangle of each play: from the team's own end line to a front

void ZarnGameData::UpdateDeploymentAreas(Frame& f) {
  const PlayField& field = *f.Globals().playField;
  const FP line = GetLineOfScrimmage(f)->Z();
  // Relies on the order of GamePhase: a phase with a value up to that of PreSnap counts as before
  // the snap.
  const bool beforeSnap = currentState.gamePhase <= GamePhase::PreSnap;

  for (RectDeploymentData& area : f.All<RectDeploymentData>()) {
    const User* user = f.Get(area.owner);
    // An area whose owner is gone keeps its last rectangle.
    if (!user) continue;
    // The override holds for team 0 alone and is taken as it is, without the size factor below.
    if (overridePlayCardsZone && user->team.index == 0) {
      area.origin = overridePlayCardsOrigin;
      area.size = overridePlayCardsSize;
      continue;
    }

    const TeamGameData& team = GetTeamGameData(user->team);
    FP front = line;
    if (OnSnapTypeMainPhase()) {
      if (!beforeSnap) front += f.YardsToFieldUnits(matchData->deploymentAreaExtraYards) * team.Direction();
    } else if (IsOffenseTeam(user)) {
      front -= f.YardsToFieldUnits(10) * team.Direction();  // who receives a kick keeps his distance
    }
    const FP ownEnd = team.GetEndZoneZPosition(f);
    // Abs, because the own end has the larger Z for one of the teams. With the own end at 4 and
    // the front at 24 the length is 20 and the middle 14; a factor of 0.9 leaves 18, from 5 to 23.
    FPVector2 size = {field.GetSizeWithoutBorders(f).x, Abs(front - ownEnd)};
    area.origin = {field.Center.x, (front + ownEnd) * FP_0_50};
    area.size = size * matchData->deploymentAreaSizeFactor;  // or the far edge would belong to the next cell
  }
}

}  // namespace Kalvon::ZarnVorda
