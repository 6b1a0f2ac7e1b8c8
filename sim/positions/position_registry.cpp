/*
 * Creates the position assets and recognises their names, both from one list of types, so the two
 * answers cannot drift apart. A position class that is left out of the list is neither created nor
 * accepted by name.
 */
#include "sim/positions/position_registry.h"

#include "sim/positions/cornerbacks/cornerbacks.h"
#include "sim/positions/lines/defensive_line.h"
#include "sim/positions/lines/linebackers.h"
#include "sim/positions/lines/offensive_line.h"
#include "sim/positions/quarterback/quarterback_archetypes.h"
#include "sim/positions/receivers/wide_receivers.h"
#include "sim/positions/running_backs/running_backs.h"
#include "sim/positions/safeties/safeties.h"

namespace Kalvon::ZarnVorda {

namespace {

using Positions = TypeList<                                                                    //
    QuarterbackEscapeArtist, QuarterbackPocketPasser, QuarterbackRunner, QuarterbackFreeUnit,  //
    OffensiveLinePassProtector, OffensiveLineRunBlocker, OffensiveLineFreeUnit,                //
    RunningBackAllPurpose, RunningBackPowerRunner, RunningBackSatelliteBack,                   //
    WideReceiverAllPurpose, WideReceiverDeepReceiver, WideReceiverPossessionReceiver,          //
    CornerbackBallHawk, CornerbackNextToMenExpert, CornerbackVersatile,                        //
    DefensiveLinePassRusher, DefensiveLineRunStopper, DefensiveLineFreeUnit,                   //
    LinebackerPassRusher, LinebackerRunStopper, LinebackerZoneDefender,                        //
    SafetyFreeSafety, SafetyPassRusher, SafetyStrongSafety, SafetyFreeUnit, SafetyPrevent>;    //

// Expands the list into one make_shared per type, so the assets come out in the order of the list.
template <class... T>
std::vector<std::shared_ptr<Asset>> CreateAll(TypeList<T...>) {
  std::vector<std::shared_ptr<Asset>> positions{std::make_shared<T>()...};
  // The class name serves as the asset's identifier, so no two classes in the list may share a
  // name.
  for (auto& position : positions) position->guid = position->GetClass().name;
  return positions;
}

template <class... T>
bool IsNameOfAny(std::string_view name, TypeList<T...>) {
  // Compares whole names and stops at the first match; an empty list would give false.
  return ((T::Class.name == name) || ...);
}

}  // namespace

// Each call builds a new set of objects.
std::vector<std::shared_ptr<Asset>> CreatePositions() { return CreateAll(Positions{}); }
bool IsPositionName(std::string_view name) { return IsNameOfAny(name, Positions{}); }

}  // namespace Kalvon::ZarnVorda
