/*
 * Runs the struggle between a blocker and the unit he blocks as a chain of rounds. Setting up a
 * target links the two units and begins a round, whose outcome, length and speed are drawn at once
 * and copied into both managers. Resolving on the blocker's side then carries out the stored
 * outcome: either a further round begins, or both units are released and the loser of the struggle
 * is stunned. The draws come from the frame's generator, so changing their order changes the
 * results.
 */
#include "sim/behaviours/unit_block_manager.h"

#include <fmt/format.h>

#include "platform/base/enum_names.h"
#include "sim/behaviours/archetypes_data.h"
#include "sim/behaviours/behaviour.h"
#include "sim/behaviours/struggle_data.h"
#include "sim/rules/constants_data.h"
#include "sim/rules/match_log.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr FP ShortStun = 0.75_fp;  // of the usual one

bool IsInStruggleLock(const ZarnUnit& unit) { return unit.lockBehaviourState.type == BlockStrugglingState::Type; }

// Outside a snap the type is fixed. On a snap, the passing type needs the PickAPlay phase and a
// coach who called a pass; a missing coach therefore counts as a run.
StruggleType ChooseStruggleType(Frame& f, const ZarnUnit& blocker) {
  const ZarnGameData& game = f.GetGameData();
  if (!game.OnSnap()) return StruggleType::StandGround;
  const Coach* coach = blocker.GetCoach(f);
  const bool protectsPasser =
      game.currentState.gamePhase == GamePhase::PickAPlay && coach && coach->playType == PlayType::Pass;
  const ConstantsData& constants = *f.Globals().constants;
  return static_cast<StruggleType>(protectsPasser ? constants.passStruggleType : constants.runStruggleType);
}

// ---- A round: outcome, length and speed are drawn when it begins

struct Round {
  StruggleType type{};
  BlockResolutionType resolution{};
  FP duration{};
  FP speed{};
};

// The archetype's multiplier for this type applies with or without the log line, which shows the
// strength before multiplication.
FP StrengthIn(Frame& f, StruggleType type, const ZarnUnit& unit, std::string_view side) {
  const StruggleModifier& advantage = f.Globals().blockStruggleData->GetStruggleData(unit).advantage;
  const FP strength = unit.GetMutableAttributeValue(UnitAttributeEnum::StrengthSkill);
  if (advantage.type == type && IsLoggingEnabled(f)) {
    Helpers::Log(f, fmt::format("[UBM] {} Archetype Advantage! {}", side, ToString(strength)));
  }
  return strength * advantage.In(type);
}

// The rolled row of the odds is turned into an enumerator by adding one, so row 0 is the
// enumerator with value 1, and the rows must keep the order of the enum. A negative row, for no
// hit, lets the target evade.
BlockResolutionType DetermineResolution(Frame& f, StruggleType type, const ZarnUnit& blocker, const ZarnUnit& target) {
  const FP blockerStrength = StrengthIn(f, type, blocker, "Blocker");
  const FP targetStrength = StrengthIn(f, type, target, "Target");
  const RatingsList odds =
      f.Globals().archetypesData->InteractionsData().GetInteractionOdds(f, Interaction::BlockStruggle, &target);
  const int row = RandomnessData::RollInteractionSuccess(f, odds, blockerStrength, targetStrength);
  return row < 0 ? BlockResolutionType::TargetEvades : static_cast<BlockResolutionType>(row + 1);
}

// The share spreads a weight of 2 over both strengths: 1 counts each once, while 0 drops the
// blocker's and doubles the target's. The result scales the type's own duration and the target's
// archetype; the blocker's archetype matters only for the instant win.
FP DetermineDuration(Frame& f, const Round& round, const ZarnUnit& blocker, const ZarnUnit& target) {
  const BlockStruggleData& archetypes = *f.Globals().blockStruggleData;
  const int share = f.RNG().NextInt(0, 2);
  const FP factor = RandomnessData::GetChangeFactor(
      blocker.GetMutableAttributeValue(UnitAttributeEnum::StrengthSkill) * share,
      target.GetMutableAttributeValue(UnitAttributeEnum::StrengthSkill) * (2 - share), 2);

  // Either archetype can cut the round short when the drawn resolution is its instant one, so the
  // resolution has to be in the round by now. The share has been drawn already, so an instant win
  // uses up that random number too.
  const ArchetypeStruggleData& targetData = archetypes.GetStruggleData(target);
  if (archetypes.GetStruggleData(blocker).instantWinResolution == round.resolution ||
      targetData.instantWinResolution == round.resolution) {
    return f.Globals().constants->struggleInstantWinDuration;
  }
  return f.Globals().struggleTypeData->GetDefinition(round.type).durationMod * factor *
         targetData.duration.In(round.type);
}

// The speed spreads a random distance over the whole round: a distance of 3 in 2 seconds gives
// 1.5. A round of instant length does not move the pair and draws no distance.
FP DetermineTranslationSpeed(Frame& f, const Round& round, const ZarnUnit& target) {
  if (round.duration == f.Globals().constants->struggleInstantWinDuration) return 0;
  const StruggleTypeDefinition& definition = f.Globals().struggleTypeData->GetDefinition(round.type);
  const FP distance = f.RNG().NextFP(definition.minDistance, definition.maxDistance) *
                      f.Globals().blockStruggleData->GetStruggleData(target).distance.In(round.type);
  return round.duration > 0 ? distance / round.duration : FP(0);
}

// A unit still locked in a struggle keeps its state object and only gets fresh timers, which is
// how a further round continues without a new lock. If no lock is obtained, the drawn values are
// stored but the start time and the timers stay as they were.
void EnterRound(Frame& f, ZarnUnit& unit, const Round& round) {
  UnitBlockManager& block = unit.unitBlockManager;
  block.currentStruggleType = round.type;
  block.translationSpeed = round.speed;
  block.resolution = round.resolution;

  unit.ReleaseRunStrugglingLock(f);
  // Who lies on the ground or is stunned is held all the same.
  auto* state = IsInStruggleLock(unit) ? f.Get<BlockStrugglingState>(unit.lockBehaviourState)
                                       : LockInto<BlockStrugglingState>(f, unit, "struggle interaction");
  if (!state) return;
  block.initialStruggleTime = f.Globals().simulationTime;
  state->time = round.duration;
  state->nextAttackTime = 0;
  state->vfxCooldown = 0;
}

// True when the round is over as soon as it has begun.
bool StartRound(Frame& f, ZarnUnit& blocker, ZarnUnit& target) {
  Round round{.type = blocker.unitBlockManager.currentStruggleType};
  // Each draw builds on the one before: the duration looks at the resolution, and the speed
  // divides by the duration.
  round.resolution = DetermineResolution(f, round.type, blocker, target);
  round.duration = DetermineDuration(f, round, blocker, target);
  round.speed = DetermineTranslationSpeed(f, round, target);
  EnterRound(f, blocker, round);
  EnterRound(f, target, round);
  return round.duration <= f.Globals().constants->struggleInstantWinDuration;
}

// ---- After the last round

void StunLoser(Frame& f, ZarnUnit& loser, const ZarnUnit& winner, FP share, UnitAnimationTrigger animation) {
  // The share scales time, push time and push distance alike, so 0.75 turns a stun of 2 seconds
  // into 1.5.
  const ConstantsData& constants = *f.Globals().constants;
  loser.Stun(f, constants.tackleStunDuration * share, constants.tackleStunPushDuration * share,
             constants.tackleStunPushDistance * share, winner, false, animation);
}

}  // namespace

ZarnUnit* UnitBlockManager::GetBlockTarget(Frame& f) const { return f.Get(blockTarget); }
ZarnUnit* UnitBlockManager::GetBlocker(Frame& f) const { return f.Get(blocker); }
// A unit that blocks and is blocked at the same time gets the one it blocks.
ZarnUnit* UnitBlockManager::GetOpponent(Frame& f) const { return IsBlocking() ? GetBlockTarget(f) : GetBlocker(f); }

void UnitBlockManager::SetupNewTarget(Frame& f, ZarnUnit& unit, ZarnUnit& target) {
  if (IsBlocking()) return Helpers::LogError(f, "[BLOCK] ERROR");
  target.unitBlockManager.blocker = unit.Ref();
  blockTarget = target.Ref();
  currentStruggleType = ChooseStruggleType(f, unit);
  // The links and the type must be in place before this, since the round reads the type and
  // resolving follows the link. After an instant win both units are already released when the call
  // returns.
  if (StartRound(f, unit, target)) ResolveStruggle(f, unit);
}

void UnitBlockManager::ResolveStruggle(Frame& f, ZarnUnit& unit) {
  ZarnUnit* target = GetBlockTarget(f);
  if (!target) {
    // The blocker decides, unless something has torn him away: nobody waits for him then.
    const ZarnUnit* opponent = GetBlocker(f);
    if (!opponent || !IsInStruggleLock(*opponent)) ReleaseBlock(f, unit);
    return;
  }

  if (IsLoggingEnabled(f)) Helpers::Log(f, fmt::format("[UBM] Resolving with {}", base::NameOf(resolution)));
  if (resolution == BlockResolutionType::BlockerReengages) {
    StartRound(f, unit, *target);  // lasts a tick at least: rounds that end at once could go on for ever
    return;
  }

  // The start time is renewed with each round, so the reported time covers the last round and not
  // the whole struggle.
  f.Raise<EventOnBlockStruggleResolution>(target->Ref(), unit.Ref(), resolution,
                                          f.Globals().simulationTime - initialStruggleTime);
  // Releasing comes first because it takes away the struggle lock, which would otherwise still be
  // held when the next locks are requested. It clears the link to the target but leaves the
  // resolution, which is read below.
  ReleaseBlock(f, unit);
  if (resolution == BlockResolutionType::BlockerOverpowers) {
    LockInto<PancakeBlockState>(f, unit, "blockBrakeState");
    StunLoser(f, *target, unit, 1, UnitAnimationTrigger::PancakeStun);
  } else if (resolution != BlockResolutionType::TargetDisengages) {
    // For the remaining outcomes the target breaks free and the blocker is stunned, for a shorter
    // time if he was merely evaded. When the target disengages, the release is all that happens.
    if (auto* state = LockInto<BlockBreakState>(f, *target, "blockBrakeState")) state->target = unit.Ref();
    StunLoser(f, unit, *target, resolution == BlockResolutionType::TargetEvades ? ShortStun : FP(1),
              UnitAnimationTrigger::None);
  }
}

void UnitBlockManager::ReleaseBlock(Frame& f, ZarnUnit& unit) {
  // Both neighbours are looked up before the loop starts, as cleaning wipes the links.
  for (ZarnUnit* other : {GetBlockTarget(f), GetBlocker(f)}) {
    if (other) other->unitBlockManager.CleanBlockState(f, *other);
  }
  CleanBlockState(f, unit);
}

void UnitBlockManager::CleanBlockState(Frame& f, ZarnUnit& unit) {
  currentStruggleType = StruggleType::None;
  blocker = blockTarget = {};
  // A stun or another lock that has replaced the struggle stays in force.
  if (IsInStruggleLock(unit)) unit.RemoveLockBehaviourState(f);
}

}  // namespace Kalvon::ZarnVorda
