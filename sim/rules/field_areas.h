#pragma once
// Areas of the field relative to the line of scrimmage: formations before the snap, and zones to cover. They are
// written for a team that attacks towards growing Z, with its own side negative, and turned round for the other team.

#include <array>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "platform/simulation/assets.h"
#include "platform/simulation/vectors.h"
#include "sim/rules/list_of_units.h"
#include "sim/schema/enumerations.h"
#include "sim/schema/forward.h"

namespace base {
class Value;
}

namespace Kalvon::ZarnVorda {

class FieldArea : public AssetOf<FieldArea> {
 public:
  struct Placed {
    FPVector2 center, size;
    bool Contains(FPVector2 position) const;
    FPVector2 Clamp(FPVector2 position) const;
  };

  // Where the area lies now. The centre stays on the field.
  Placed GetFieldCenterAndSize(Frame& f, EntityRefOf<Team> team, bool useVisualSize = false,
                               std::optional<FPVector2> overrideSize = {}) const;
  bool IsPositionInside(Frame& f, EntityRefOf<Team> team, FPVector2 position, std::optional<FPVector2> size = {}) const;
  FPVector2 ClampPosition(Frame& f, EntityRefOf<Team> team, FPVector2 position,
                          std::optional<FPVector2> overrideSize = {}) const;
  ListOfUnits GetUnitsInArea(Frame& f, EntityRefOf<Team> team, const ListOfUnits& units,
                             std::optional<FPVector2> sizeOverride = {}) const;
  ZarnUnit* GetClosestUnitToArea(Frame& f, EntityRefOf<Team> team, const ListOfUnits& units) const;

  // How far x lies beside the area; 0 above or below it.
  FP GetHorizontalDistance(Frame& f, EntityRefOf<Team> team, FP x) const;

  FPVector2 center, size, visualSize;
  std::vector<FPVector2> points;  // places for single units
};

class FieldPositionArea : public AssetOf<FieldPositionArea, FieldArea> {
 public:
  ZarnPosition position = ZarnPosition::DCornerback;  // the role that the area serves
};

// The areas of one formation, or of the zones to cover, by role.
class PositionAreaGroup {
 public:
  using Areas = std::vector<const FieldPositionArea*>;

  void Add(const FieldPositionArea* area);
  const Areas& AreasOf(ZarnPosition role) const { return m_areas[static_cast<std::size_t>(role)]; }
  int GetAreaIndex(const FieldArea* area) const;  // its place among all areas by role, -1 for none of them

  // By the distance along x, the first of equally near ones; none for a role without areas.
  const FieldPositionArea* GetClosestAreaToPosition(Frame& f, EntityRefOf<Team> team, ZarnPosition role, FP x) const;
  const FieldPositionArea* GetClosestAreaToUnit(Frame& f, const ZarnUnit& unit) const;

 private:
  std::array<Areas, 10> m_areas;
};

// Zones are areas of the field; this kind of asset has nothing of its own.
class CoverageZone : public AssetOf<CoverageZone> {};
using CoverageZoneLink = AssetLink<CoverageZone>;
inline CoverageZoneLink LinkTo(const CoverageZone* zone) { return {zone ? zone->guid : std::string()}; }

class FieldAreasData : public AssetOf<FieldAreasData> {
 public:
  // Adds the areas to the match's assets.
  FieldAreasData(const base::Value& titleData, const ConstantsData& constants,
                 std::vector<std::shared_ptr<Asset>>& assets);

  const PositionAreaGroup& PreSnapOffense() const { return m_preSnapOffense; }
  const PositionAreaGroup& PreSnapDefense() const { return m_preSnapDefense; }
  const PositionAreaGroup& CoverageZones() const { return m_coverageZones; }
  FPVector2 CentralLBDefaultPos() const { return m_centralLBDefaultPos; }  // relative to the line of scrimmage

 private:
  PositionAreaGroup m_preSnapOffense, m_preSnapDefense, m_coverageZones;
  FPVector2 m_centralLBDefaultPos{};
};

}  // namespace Kalvon::ZarnVorda
