#pragma once
// Every entity type of the match. A type's number is its place in the list; the pools lie in the frame in this order.

#include "platform/simulation/collections.h"
#include "sim/behaviours/ball.h"
#include "sim/behaviours/behaviour_states.h"
#include "sim/behaviours/unit_tackle.h"
#include "sim/positions/position_states.h"
#include "sim/rules/coach.h"
#include "sim/rules/debug_config.h"
#include "sim/rules/deployment_areas.h"
#include "sim/rules/game_data.h"
#include "sim/rules/match_state.h"
#include "sim/rules/scrimmage_line.h"
#include "sim/rules/team.h"
#include "sim/rules/timers.h"
#include "sim/units/cards_hand.h"
#include "sim/units/play_card_action.h"
#include "sim/units/rect_deployment_area.h"
#include "sim/units/stat_modifiers.h"
#include "sim/units/unit.h"
#include "sim/units/user.h"

namespace Kalvon::ZarnVorda {

using EntityTypes =
    TypeList<Team, BaseDeploymentArea, FullScreenDeploymentData, VerticalDeploymentData, RectDeploymentData, User,
             CardsHand, Timer, PlayCardAction, MoveToUnitState, FollowUnitState, MoveToPositionState, CoverManState,
             CoverZoneState, PreventState, BlockUnitState, QuarterbackInPocketState, QuarterbackRollOutState,
             QuarterbackTransferBallState, TackleUnitState, RunStruggleState, GoGetBallState, AnticipatedTouchdownState,
             ReactionDelayState, CelebrateState, DefeatState, DeadState, SnapperState, KickerState, DeceivedState,
             TackleFailedState, MissCatchState, BlockStrugglingState, JukeState, StunState, HolderState, CatchSnapState,
             ReceiveBallState, CatchSnapEndState, IdleState, BallRunnerState, TackledState, BlockBreakState,
             PancakeBlockState, KnockDownState, ZarnGameData, ZarnMatchState, Ball, ScrimmageLine, ZarnTimer,
             ZarnDeployTimer, DebugConfig, TacklerController, CBBallHawkState, CBManToManExpertState, CBVersatileState,
             DLPassRusherState, DLRunStopperState, DLFreeUnitState, LBPassRusherState, LBRunStopperState,
             LBZoneDefenderState, SFState, SFreeSafetyState, SPreventState, SPassRusherState, SStrongSafetyState,
             SFreeUnitState, OLPassProtectorState, OLRunBlockerState, OLFreeUnitState, QBState, QBEscapeArtistState,
             QBPocketPasserState, QBRunnerState, QBFreeUnitState, RBAllPurposeState, RBPowerRunnerState, RBState,
             RBSatelliteBackState, WRState, WRAllPurposeState, WRDeepReceiverState, WRPossessionReceiverState, Coach,
             ZarnUnit, StatModifierList>;

}  // namespace Kalvon::ZarnVorda
