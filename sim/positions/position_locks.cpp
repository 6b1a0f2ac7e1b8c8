// What takes the decision away from a unit: the end of the match, death, a fall and the locks.

#include <fmt/format.h>

#include "sim/positions/base_position.h"
#include "sim/rules/match_log.h"

namespace Kalvon::ZarnVorda {

namespace {

// Ties the type of a lock state to the behaviour that plays it out. Both phase bounds are
// inclusive and compared by the order of the GamePhase values.
struct Lock {
  std::int32_t stateType;
  const AssetClass* behaviour;
  GamePhase first = GamePhase::Setup, last = GamePhase::DeadBall;  // outside these phases the lock waits
};

// Searched from the top by state type, so one row per type is enough. A new kind of lock needs a
// row here, or UpdateLockBehaviour destroys its state and logs an error.
constexpr Lock Locks[] = {
    {QuarterbackTransferBallState::Type, &QuarterbackTransferBallBehaviour::Class},
    {RunStruggleState::Type, &RunStrugglingBehaviour::Class},
    {AnticipatedTouchdownState::Type, &AnticipatedTouchdownBehaviour::Class, GamePhase::PlayResolution,
     GamePhase::PlayResolution},
    {ReactionDelayState::Type, &ReactionDelayBehaviour::Class},
    {KickerState::Type, &KickerBehaviour::Class},
    {DeceivedState::Type, &DeceivedBehaviour::Class},
    {TackleFailedState::Type, &TackleFailedBehaviour::Class},
    {MissCatchState::Type, &MissCatchBehaviour::Class},
    {BlockStrugglingState::Type, &BlockStrugglingBehaviour::Class, GamePhase::Snap, GamePhase::PlayResolution},
    {JukeState::Type, &JukeBehaviour::Class},
    {StunState::Type, &StunBehaviour::Class},
    {CatchSnapState::Type, &CatchSnapBehaviour::Class},
    {ReceiveBallState::Type, &ReceiveBallBehaviour::Class},
    {CatchSnapEndState::Type, &CatchSnapEndBehaviour::Class},
    {BlockBreakState::Type, &BlockBreakBehaviour::Class},
    {PancakeBlockState::Type, &PancakeBlockBehaviour::Class},
    {KnockDownState::Type, &KnockDownBehaviour::Class},
};

}  // namespace

void ZarnBasePosition::OnMatchFinished(Frame& f, ZarnUnit& unit) const {
  const Team* team = f.Get(unit.team);
  const Team* opponents = f.Get(f.GetGameData().GetOpponentTeam(unit.team));
  if (!team || !opponents) return;
  // A draw is neither joy nor sorrow: at 14 to 14 both teams idle, at 21 to 14 one celebrates and
  // the other shows defeat.
  if (team->score == opponents->score) return unit.ChangeBehaviour(f, IdleBehaviour::Class);
  unit.ChangeBehaviour(f, team->score > opponents->score ? CelebrateBehaviour::Class : DefeatBehaviour::Class);
}

void ZarnBasePosition::OnDead(Frame& f, ZarnUnit& unit) const { unit.ChangeBehaviour(f, DeadBehaviour::Class); }

bool ZarnBasePosition::OnHasFallen(Frame& f, ZarnUnit& unit) const {
  // A stun does not count as a fall here; StunState has its own row among the locks.
  if (unit.fallenType == FallenType::None || unit.fallenType == FallenType::Stun) return false;
  unit.ChangeBehaviour(f, TackledBehaviour::Class);
  return true;
}

// The behaviour runs on the lock's own state, which holds its target and times.
bool ZarnBasePosition::UpdateLockBehaviour(Frame& f, ZarnUnit& unit) const {
  const EntityRef state = unit.lockBehaviourState;
  if (state.IsNone()) return false;

  const GamePhase phase = f.GetGameData().currentState.gamePhase;
  for (const Lock& lock : Locks) {
    if (lock.stateType != state.type) continue;
    // The lock is kept, not dropped, so it can still take hold in a later phase. An
    // AnticipatedTouchdownState, for instance, does nothing until PlayResolution.
    if (phase < lock.first || phase > lock.last) return false;
    unit.ChangeBehaviour(f, *lock.behaviour, state);
    return true;
  }

  // The reference is cleared as well, or the unit would come back to the same unmanaged state at
  // its next decision. The local copy still supplies the type for the message.
  unit.lockBehaviourState = {};
  f.Destroy(state);
  Helpers::LogError(f, fmt::format("The state {} is not managed as a lock behaviour", EntityTypeName(state.type)));
  return false;
}

}  // namespace Kalvon::ZarnVorda
