#pragma once
// What the match keeps once, beside its entities.

#include "platform/simulation/assets.h"
#include "platform/simulation/entity.h"
#include "platform/simulation/random.h"
#include "sim/schema/forward.h"
#include "sim/units/special_ability_state.h"
#include "sim/units/unit_spawn_state.h"

namespace Kalvon::ZarnVorda {

struct Globals {
  FP deltaTime;           // length of a tick in seconds
  std::uint32_t systems;  // a bit per enabled system, in their order
  RandomGenerator rng;
  FP simulationTime;    // seconds since the match started
  FP manaRegeneration;  // energy refill in tenths per second
  bool matchStarted;
  bool matchFinished;
  bool unlimitedEnergy;  // never in an online match
  SpecialAbilitySystemState specialAbilitySystemState;
  UnitSpawnSystemState unitSpawnSystemState;

  EntityRefOf<ZarnGameData> gameData;
  EntityRefOf<ZarnMatchState> matchState;
  EntityRefOf<Timer> timer;  // the match clock
  EntityRefOf<DebugConfig> debugConfig;

  AssetRef<GameParams> gameParams;
  AssetRef<PlayField> playField;
  AssetRef<MatchTypeData> matchTypeData;
  AssetRef<MatchTypesRulesData> matchTypesRulesData;
  AssetRef<ConstantsData> constants;
  AssetRef<LevelFactorData> levelFactorData;
  AssetRef<ArchetypesData> archetypesData;
  AssetRef<RandomnessData> randomness;
  AssetRef<RunnerData> runnerData;
  AssetRef<FieldAreasData> fieldAreasData;
  AssetRef<FreeUnitsData> freeUnitsData;
  AssetRef<StruggleTypeData> struggleTypeData;
  AssetRef<BlockStruggleData> blockStruggleData;
  AssetRef<AssetTypesDictionary> behaviours;
  AssetRef<AssetTypesDictionary> positions;

  using G = Globals;
  using Fields =
      FieldList<&G::deltaTime, &G::systems, &G::rng, &G::simulationTime, &G::manaRegeneration, &G::matchStarted,
                &G::matchFinished, &G::unlimitedEnergy, &G::specialAbilitySystemState, &G::unitSpawnSystemState,
                &G::gameData, &G::matchState, &G::timer, &G::debugConfig, &G::gameParams, &G::playField,
                &G::matchTypeData, &G::matchTypesRulesData, &G::constants, &G::levelFactorData, &G::archetypesData,
                &G::randomness, &G::runnerData, &G::fieldAreasData, &G::freeUnitsData, &G::struggleTypeData,
                &G::blockStruggleData, &G::behaviours, &G::positions>;
};

}  // namespace Kalvon::ZarnVorda
