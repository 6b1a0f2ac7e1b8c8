#pragma once
// The two teams: their scores and members, and their sides of the match.

#include "platform/simulation/collections.h"
#include "platform/simulation/entity.h"
#include "sim/schema/enumerations.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

struct Team : EntityOf<Team, 1, 4> {
  std::int32_t score;
  std::uint8_t membersCount;
  FixedArray<EntityRefOf<User>, 6> members;
  using Fields = FieldList<&Team::score, &Team::membersCount, &Team::members>;
};

// The number by which events name a team.
constexpr std::uint8_t TeamNumber(EntityRefOf<Team> team) { return static_cast<std::uint8_t>(team.index); }

// A team's side of the match: its end zone, its coach and its units on the field.
struct TeamGameData {
  EndZone endZone;
  std::uint8_t touchDownPoints;
  bool cardsInteractable;
  FixedArray<FP, 2> membersSpentMana;  // spent since the last play began
  EntityRefOf<Team> team;
  EntityRefOf<Coach> coach;
  FixedArray<EntityRefOf<ZarnUnit>, 20> units;  // in the order in which they came, without gaps
  using T = TeamGameData;
  using Fields = FieldList<&T::endZone, &T::touchDownPoints, &T::cardsInteractable, &T::membersSpentMana, &T::team,
                           &T::coach, &T::units>;

  std::span<const EntityRefOf<ZarnUnit>> GetAllUnits() const;
  int GetUnitsCount() const;

  // Direction in which the team attacks: +1 towards growing Z, -1 towards falling Z.
  int Direction() const { return endZone == EndZone::EndZone0 ? 1 : -1; }
  FP GetEndZoneClosestZ(Frame& f) const;   // own goal line
  FP GetEndZoneZPosition(Frame& f) const;  // own end line
  FP GetEndZoneZMidPosition(Frame& f) const;
  FPVector2 GetDirectionToEndZone(Frame& f, FPVector2 position) const;
};

}  // namespace Kalvon::ZarnVorda
