/*
 * Builds the field areas from the title data and answers where they lie, who stands in them and
 * which one is nearest. The queries go through GetFieldCenterAndSize, which works out the place
 * anew on each call, so an area follows the line of scrimmage and the team's direction. The groups
 * sort the areas by role and hold bare pointers; the match's asset list shares ownership of the
 * areas and has to outlive the groups.
 */
#include "sim/rules/field_areas.h"

#include <fmt/format.h>

#include "platform/simulation/log.h"
#include "sim/rules/constants_data.h"
#include "sim/schema/frame.h"
#include "sim/schema/json_utils.h"
#include "sim/units/play_field.h"
#include "sim/units/unit_attributes.h"
#include "sim/units/unit_search.h"

namespace Kalvon::ZarnVorda {

// ---- One area

bool FieldArea::Placed::Contains(FPVector2 position) const {
  // The size is the full extent and the edges count as inside: centre 5 with width 4 holds 3 to 7.
  return Abs(position.x - center.x) <= size.x * FP_0_50 && Abs(position.y - center.y) <= size.y * FP_0_50;
}

FPVector2 FieldArea::Placed::Clamp(FPVector2 position) const {
  FPVector2 half = size * FP_0_50;
  // The namespace has to be named, because inside this struct the member Clamp hides the function.
  return {simulation::Clamp(position.x, center.x - half.x, center.x + half.x),
          simulation::Clamp(position.y, center.y - half.y, center.y + half.y)};
}

FieldArea::Placed FieldArea::GetFieldCenterAndSize(Frame& f, EntityRefOf<Team> team, bool useVisualSize,
                                                   std::optional<FPVector2> overrideSize) const {
  ZarnGameData& data = f.GetGameData();
  FPVector2 line = Ground(data.GetLineOfScrimmage(f)->transform.position);
  // A direction of -1 mirrors both axes, so left and right change as well. From a line at (0, 40)
  // the centre (3, -2) becomes (3, 38) for one team and (-3, 42) for the other.
  FPVector2 place = line + center * FP(data.GetTeamGameData(team).Direction());
  // Only the centre is clamped, so the rectangle may still reach past the field. An override wins
  // over both sizes.
  return {f.Globals().playField->ClampPosition(f, place), overrideSize.value_or(useVisualSize ? visualSize : size)};
}

bool FieldArea::IsPositionInside(Frame& f, EntityRefOf<Team> team, FPVector2 position,
                                 std::optional<FPVector2> sizeOverride) const {
  // The visual size never decides who is inside.
  return GetFieldCenterAndSize(f, team, false, sizeOverride).Contains(position);
}

FPVector2 FieldArea::ClampPosition(Frame& f, EntityRefOf<Team> team, FPVector2 position,
                                   std::optional<FPVector2> overrideSize) const {
  return GetFieldCenterAndSize(f, team, false, overrideSize).Clamp(position);
}

ListOfUnits FieldArea::GetUnitsInArea(Frame& f, EntityRefOf<Team> team, const ListOfUnits& units,
                                      std::optional<FPVector2> sizeOverride) const {
  Placed placed = GetFieldCenterAndSize(f, team, false, sizeOverride);
  ListOfUnits inside;
  for (EntityRefOf<ZarnUnit> reference : units) {
    const ZarnUnit* unit = f.Get(reference);
    // References to units that are gone are dropped, and the rest keep their order.
    if (unit && placed.Contains(unit->GetXZPosition())) inside.Add(reference);
  }
  return inside;
}

ZarnUnit* FieldArea::GetClosestUnitToArea(Frame& f, EntityRefOf<Team> team, const ListOfUnits& units) const {
  // Only the centre is handed on, so the extent of the area plays no part in who is closest.
  return ClosestOf(f, units, GetFieldCenterAndSize(f, team).center);
}

FP FieldArea::GetHorizontalDistance(Frame& f, EntityRefOf<Team> team, FP x) const {
  // With centre 10 and width 6, x = 15 lies 2 beside the area and x = 12 gives 0.
  return Max(0, Abs(x - GetFieldCenterAndSize(f, team).center.x) - size.x * FP_0_50);
}

// ---- A group

void PositionAreaGroup::Add(const FieldPositionArea* area) {
  // The role is the index into the array, so it has to be one of its ten places. The order of
  // adding decides between equally near areas and sets the numbers of GetAreaIndex.
  m_areas[static_cast<std::size_t>(area->position)].push_back(area);
}

int PositionAreaGroup::GetAreaIndex(const FieldArea* area) const {
  int index = 0;
  for (const Areas& areas : m_areas) {
    for (const FieldPositionArea* other : areas) {
      if (other == area) return index;
      // Counts on across the roles: after a role with two areas, the second area of the next role
      // has index 3.
      ++index;
    }
  }
  return -1;
}

const FieldPositionArea* PositionAreaGroup::GetClosestAreaToPosition(Frame& f, EntityRefOf<Team> team,
                                                                     ZarnPosition role, FP x) const {
  const FieldPositionArea* closest = nullptr;
  FP closestDistance = FPMax;
  for (const FieldPositionArea* area : AreasOf(role)) {
    FP distance = area->GetHorizontalDistance(f, team, x);
    // Where areas overlap, each one that spans x has distance 0, and the first added wins.
    if (distance < closestDistance) closest = area, closestDistance = distance;
  }
  return closest;
}

const FieldPositionArea* PositionAreaGroup::GetClosestAreaToUnit(Frame& f, const ZarnUnit& unit) const {
  return GetClosestAreaToPosition(f, unit.team, unit.GetAttributes()->Role(), unit.GetXZPosition().x);
}

// ---- The game data's areas

namespace {

FPVector2 ReadPoint(const base::Value& row, std::string_view x, std::string_view y) {
  return {JsonUtils::GetFloatValue(row, x, 10), JsonUtils::GetFloatValue(row, y, 10)};
}

}  // namespace

FieldAreasData::FieldAreasData(const base::Value& titleData, const ConstantsData& constants,
                               std::vector<std::shared_ptr<Asset>>& assets) {
  base::Value areas, entries;
  base::TryGetList(titleData, "fieldAreas", areas, base::EOnNotFound::LogError);
  base::TryGetList(titleData, "areaGroups", entries, base::EOnNotFound::LogError);

  // The pairs hold references, so Add below reaches the members themselves.
  const std::pair<const std::string&, PositionAreaGroup&> groups[] = {
      {constants.preSnapOffenseId, m_preSnapOffense},
      {constants.preSnapDefenseId, m_preSnapDefense},
      {constants.coverageZonesId, m_coverageZones},
  };
  for (const base::Value& entry : entries.Items()) {
    std::string id = entry["areaId"].As<std::string>().value_or("");
    int role = entry["position"].As<int>().value_or(-1);
    auto row = std::find_if(areas.Items().begin(), areas.Items().end(), [&](const base::Value& area) {
      return area["id"].As<std::string_view>() == std::string_view(id);
    });
    // Has to come before Add, which uses the role as an index without checking it; an entry
    // without a position arrives here as -1.
    if (row == areas.Items().end() || base::NameOf(static_cast<ZarnPosition>(role)).empty()) {
      SimulationLog().Error(fmt::format("Field area [{}] has no place or no role", id));
      continue;
    }

    auto area = std::make_shared<FieldPositionArea>();
    area->guid = "area_" + id;
    area->position = static_cast<ZarnPosition>(role);
    area->center = ReadPoint(*row, "x", "y");
    area->size = ReadPoint(*row, "width", "height");
    area->visualSize = ReadPoint(*row, "visualWidth", "visualHeight");
    for (const base::Value& point : (*row)["points"].Items()) area->points.push_back(ReadPoint(point, "x", "y"));

    // Keeps the area alive, as the groups take only its address. An area that fits no group is
    // still an asset.
    assets.push_back(area);
    for (auto& [groupId, group] : groups) {
      if (entry["groupId"].As<std::string_view>() == std::string_view(groupId)) group.Add(area.get());
    }
  }

  // Possible only now that the loop has filled the groups. Without such an area, or without points
  // in it, the position stays at zero.
  const PositionAreaGroup::Areas& middle = m_preSnapDefense.AreasOf(ZarnPosition::DMiddleLinebacker);
  if (!middle.empty() && !middle[0]->points.empty()) m_centralLBDefaultPos = middle[0]->points[0];
}

}  // namespace Kalvon::ZarnVorda
