#pragma once
// A team's coach: places the units before a play, calls the play and gives the units their opponents.

#include <span>

#include "platform/simulation/assets.h"
#include "platform/simulation/collections.h"
#include "platform/simulation/entity.h"
#include "sim/rules/list_of_units.h"
#include "sim/schema/enumerations.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

class IUnit;
class PositionAreaGroup;

// The play that a coach would call, and whom it is meant for: a unit on the field,
// or a card that is about to be played.
struct PlayCall {
  PlayType playType = PlayType::None;
  EntityRefOf<ZarnUnit> unit{};
  const IUnit* card = nullptr;

  static PlayCall For(PlayType playType, const IUnit& target);
};

// A player who might join the formation.
struct PositionRole {
  FPVector2 position;  // where he would be dropped
  ZarnPosition role;
  std::string_view archetype;
};

// The same with the unit that he is, if he is on the field already.
struct PositionRoleUnit {
  PositionRole positionRole;
  EntityRefOf<ZarnUnit> unitRef{};
  std::int32_t index = -1;  // for whoever lists them

  static PositionRoleUnit Of(const ZarnUnit& unit);
};

// A unit on its way into the formation.
struct RelocateUnit {
  EntityRefOf<ZarnUnit> unitRef;
  FPVector2 deployPosition;
  FPVector2 newPosition;
  bool isBallCarrier;
  bool isBallSnapper;
};
using ListOfRelocations = FixedList<RelocateUnit, 24>;

struct Coach : EntityOf<Coach, 85, 2> {
  PlayType playType;
  PlayType forcedPlay;  // chosen by the player or by the card dropped last
  bool isPlayingOffense;
  bool isTeam1;  // attacks towards growing Z
  FixedArray<std::int32_t, 10> unitsInFieldArea;
  EntityRefOf<Team> team;
  EntityRefOf<ZarnUnit> playTargetUnit;
  EntityRefOf<ZarnUnit> lastPlayedUnit;
  EntityRefOf<ZarnUnit> closestBlockerToCarrier;
  EntityRefOf<ZarnUnit> closestTacklerToCarrier;
  FixedArray<EntityRefOf<ZarnUnit>, 40> unassignedTargets;
  FixedArray<EntityRefOf<ZarnUnit>, 10> linemen;
  using C = Coach;
  using Fields = FieldList<&C::playType, &C::forcedPlay, &C::isPlayingOffense, &C::isTeam1, &C::unitsInFieldArea,
                           &C::team, &C::playTargetUnit, &C::lastPlayedUnit, &C::closestBlockerToCarrier,
                           &C::closestTacklerToCarrier, &C::unassignedTargets, &C::linemen>;

  // ---- Placing the units

  const PositionAreaGroup& GetFormation(Frame& f) const;
  FPVector2 LineRelativeToFieldPosition(Frame& f, FPVector2 position) const;  // own side of the line is negative
  CardUnitPlay GetCardUnitPlayType(Frame& f) const;
  FPVector2 GetBallCarrierFormationPosition(Frame& f) const;
  FPVector2 GetBallSnapperFormationPosition(Frame& f) const;
  bool CanReplaceBallCarrier(Frame& f, ZarnPosition role, bool overrideQB) const;

  struct LineUp {
    ZarnUnit* ballCarrier = nullptr;  // both none on defence
    ZarnUnit* ballSnapper = nullptr;
    ListOfRelocations relocations;
  };
  LineUp PlaceUnits(Frame& f);
  // For a unit dropped before the snap. With relocateUnits its team-mates may move, too.
  void SetPlayerInArea(Frame& f, ZarnUnit& unit, bool tryReplaceBallCarrier, bool tryReplaceBallSnapper,
                       bool relocateUnits);
  // Where new players would stand if each were dropped in turn, and who would have to move. Changes nothing.
  void GetAreaPositionsForPlayers(Frame& f, std::span<const PositionRole> newPlayers, std::span<FPVector2> positions,
                                  ListOfRelocations& relocations) const;

  // ---- Calling the play

  PlayCall GetPlayType(Frame& f, std::span<const IUnit* const> tempUnits = {}) const;
  void UpdatePlayType(Frame& f);
  PlayCall GetForcedPlayTypeOnDeploy(Frame& f, const IUnit& unit) const;
  void SetForcedPlayTypeOnDeploy(Frame& f, ZarnUnit& unit);
  void OnUserSelectPlayType(Frame& f, PlayType selected);
  bool CanCalculateNextPlay(Frame& f) const;
  bool IsCloseEnoughToKick(Frame& f) const;

  // ---- Opponents

  ZarnUnit* GetProtectTarget(Frame& f) const;                                   // whom the blockers protect
  std::span<const AssetClass* const> GetOffenseUnitTargetType(Frame& f) const;  // behaviours that make a threat
  ListOfUnits GetBallCarrierThreats(Frame& f, std::span<const AssetClass* const> targetTypes,
                                    const ZarnUnit* protectTarget, const ListOfUnits* filterTargets, bool unblocked,
                                    bool ignoreUnitsBehindProtectTarget) const;
  void AssignBlockersTargets(Frame& f);
  void AssignRunStoppersTargets(Frame& f);
  void AssignTargetToCBs(Frame& f, bool allowReassign);
  void AssignTargetToCB(Frame& f, ZarnUnit& cornerback);
  void AssignRunningBacksSides(Frame& f);

 private:
  void CountUnitInArea(Frame& f, ZarnPosition role, FP x);
};

}  // namespace Kalvon::ZarnVorda
