#pragma once
// All behaviours, for positions and units that switch between them.

#include "sim/behaviours/basic_behaviours.h"
#include "sim/behaviours/blocking_behaviours.h"
#include "sim/behaviours/catching_behaviours.h"
#include "sim/behaviours/coverage_behaviours.h"
#include "sim/behaviours/end_of_play_behaviours.h"
#include "sim/behaviours/interruption_behaviours.h"
#include "sim/behaviours/quarterback_behaviours.h"
#include "sim/behaviours/runner_behaviours.h"
#include "sim/behaviours/snap_and_kick_behaviours.h"
#include "sim/behaviours/tackle_behaviours.h"

namespace Kalvon::ZarnVorda {

// One of each is made for a match.
using Behaviours =
    TypeList<AnticipatedTouchdownBehaviour, BallRunnerBehaviour, BlockBreakBehaviour, BlockStrugglingBehaviour,
             BlockUnitBehaviour, CatchSnapBehaviour, CatchSnapEndBehaviour, CelebrateBehaviour, CoverManBehaviour,
             CoverZoneBehaviour, DeadBehaviour, DeceivedBehaviour, DefeatBehaviour, GoGetBallBehaviour, HolderBehaviour,
             IdleBehaviour, JukeBehaviour, KickerBehaviour, KnockDownBehaviour, MissCatchBehaviour,
             MoveToPositionBehaviour, PancakeBlockBehaviour, PreventBehaviour, QuarterbackInPocketBehaviour,
             QuarterbackRollOutBehaviour, QuarterbackTransferBallBehaviour, ReactionDelayBehaviour,
             ReceiveBallBehaviour, RunStrugglingBehaviour, SnapperBehaviour, StunBehaviour, TackleFailedBehaviour,
             TackleUnitBehaviour, TackledBehaviour>;

}  // namespace Kalvon::ZarnVorda
