/*
 * Spawns free units for both sides by the entries that the match type's rules hold. ActivateSystem
 * enables the system if a rule has entries; OnChangeMainPhase only raises a flag, which stays up
 * until an Update that passes CanUpdate uses it. Update compares one clock, internalTime, with the
 * time of each timed entry's last spawn, and SpawnUnits then hands the fitting groups to each
 * coach.
 */
#include "sim/units/unit_spawn_system.h"

#include "sim/rules/free_units_data.h"
#include "sim/rules/phase_system.h"
#include "sim/schema/frame.h"
#include "sim/units/args_parser.h"

namespace Kalvon::ZarnVorda {
namespace {

FP Seconds(std::span<const base::Value> args) { return ArgsParser::GetFPValue(1000, 1, args); }

template <class Rule>
std::span<const SpawnUnit> EntriesOf(Frame& f) {
  const Rule* rule = f.Globals().matchTypesRulesData->GetRule<Rule>();
  // A match type without the rule gives an empty span, so callers can loop without a check. The
  // span points into the rule's own vector.
  return rule ? std::span<const SpawnUnit>(rule->units) : std::span<const SpawnUnit>();
}

// The game phases in which units may come; with the clock stopped only at a kick-off.
bool CanUpdate(Frame& f) {
  const ZarnGameData& data = f.GetGameData();
  const GamePhase phase = data.currentState.gamePhase;
  // The comparison relies on the order of the GamePhase enumerators: what stands between these two
  // counts as in play.
  bool inPlay = phase >= GamePhase::PreSnap && phase <= GamePhase::PlayResolution;
  return !data.OnFieldGoal() && (inPlay || (phase == GamePhase::Setup && data.OnKickoff())) &&
         (!f.GetTimer()->paused || data.OnKickoff()) && data.CanPlayCards();
}

void SpawnUnits(Frame& f, const SpawnUnit& spawn) {
  const std::vector<FreeUnitDropPosition>* drops = f.Globals().freeUnitsData->GetCollection(spawn.category);
  if (!drops) return;
  for (Coach& coach : f.All<Coach>()) {
    const TeamGameData& team = f.GetGameData().GetTeamGameData(coach.team);
    // The limit is tested once per coach, before his groups are added.
    if (team.GetUnitsCount() >= f.GetDebugConfig()->fields.maxUnitsPerTeam) continue;
    for (const FreeUnitGroup& group : GroupFreeUnitsByRole(f, team, *drops)) {
      // Skips groups of the wrong side: defence roles for a coach on offence, and other roles for
      // a coach on defence.
      if (ZarnUnit::IsDefensePosition(group.role) == coach.isPlayingOffense) continue;
      GamePhaseSystem::AddPhaseFreeUnits(f, coach, group.drops.Items());
    }
  }
}

}  // namespace

SpawnUnit SpawnUnitsBySecondsRule::Read(std::span<const base::Value> args) const {
  return {ArgsParser::GetStringValue(0, args), Seconds(args), false};
}

SpawnUnit SpawnUnitsOnTurnOverRule::Read(std::span<const base::Value> args) const {
  return {ArgsParser::GetStringValue(0, args), 0, true};
}

SpawnUnit SpawnUnitBySecondsOrOnTurnOverRule::Read(std::span<const base::Value> args) const {
  return {ArgsParser::GetStringValue(0, args), Seconds(args), ArgsParser::GetBoolValue(2, args)};
}

void UnitSpawnSystem::ActivateSystem(Frame& f) {
  bool spawns = !EntriesOf<SpawnUnitsBySecondsRule>(f).empty() || !EntriesOf<SpawnUnitsOnTurnOverRule>(f).empty() ||
                !EntriesOf<SpawnUnitBySecondsOrOnTurnOverRule>(f).empty();
  if (spawns) f.SystemEnable<UnitSpawnSystem>();
}

void UnitSpawnSystem::OnChangeMainPhase(Frame& f, GamePhase, GamePhase next, bool turnOver) {
  // Kick-offs and punts raise the flag whatever turnOver says; a snap needs a turnover.
  bool isKick = next == GamePhase::Kickoff || next == GamePhase::Punt;
  if (isKick || (next == GamePhase::Snap && turnOver)) f.Globals().unitSpawnSystemState.spawnTurnOverUnits = true;
}

void UnitSpawnSystem::Update(Frame& f) {
  if (!CanUpdate(f)) return;
  UnitSpawnSystemState& state = f.Globals().unitSpawnSystemState;

  // Every timed entry has a place for the time of its last spawn; there is room for ten.
  int index = 0;
  // The index runs on through both calls, so the order of the rules decides who owns which place:
  // two entries by seconds take 0 and 1, and the first mixed one takes 2. An entry of 5 seconds
  // that last came at 12 is due from 17 on.
  auto spawnTimed = [&](std::span<const SpawnUnit> entries) {
    for (const SpawnUnit& entry : entries) {
      if (index < state.spawnTimes.Size() && state.internalTime - state.spawnTimes[index] >= entry.seconds) {
        SpawnUnits(f, entry);
        state.spawnTimes[index] = state.internalTime;
      }
      ++index;
    }
  };
  spawnTimed(EntriesOf<SpawnUnitsBySecondsRule>(f));
  const int firstOfBoth = index;
  spawnTimed(EntriesOf<SpawnUnitBySecondsOrOnTurnOverRule>(f));

  if (state.spawnTurnOverUnits) {
    // Goes back to the places of the mixed entries. Storing the time there makes a turnover spawn
    // restart the entry's wait as well.
    index = firstOfBoth;
    for (const SpawnUnit& entry : EntriesOf<SpawnUnitBySecondsOrOnTurnOverRule>(f)) {
      if (index < state.spawnTimes.Size() && entry.onTurnover) {
        SpawnUnits(f, entry);
        state.spawnTimes[index] = state.internalTime;
      }
      ++index;
    }
    for (const SpawnUnit& entry : EntriesOf<SpawnUnitsOnTurnOverRule>(f)) SpawnUnits(f, entry);
    state.spawnTurnOverUnits = false;
  }
  // Reached only when CanUpdate agrees, so stopped time does not bring the next spawn closer.
  state.internalTime += f.DeltaTime();
}

}  // namespace Kalvon::ZarnVorda
