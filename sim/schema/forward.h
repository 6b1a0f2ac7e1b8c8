/*
 * Declares the match's types without defining them, so that headers can name them in pointers,
 * EntityRefOf and AssetRef without including each other. Globals and the events are built that
 * way. Code that touches a member or needs the size of a type must include its real header, as
 * frame.cpp does for PlayField.
 */
#pragma once
// Names of the match's entities and data assets, for headers that only refer to them.

namespace simulation {}

namespace Kalvon::ZarnVorda {

using namespace simulation;  // the match is written in the framework's words: FP, EntityRefOf, AssetRef ...

// The keyword, class or struct, should match the definition: some compilers make it part of the
// linked name.
class Frame;
class MatchSystem;

// ---- Entities, in the order of their numbers

struct Team;
struct BaseDeploymentArea;
struct FullScreenDeploymentData;
struct VerticalDeploymentData;
struct RectDeploymentData;
struct User;
struct CardsHand;
struct Timer;
struct PlayCardAction;

// These lines assign no numbers, as a declaration carries none; their order has to be kept in step
// by hand.
struct MoveToUnitState;
struct FollowUnitState;
struct MoveToPositionState;
struct CoverManState;
struct CoverZoneState;
struct PreventState;
struct BlockUnitState;
struct QuarterbackInPocketState;
struct QuarterbackRollOutState;
struct QuarterbackTransferBallState;
struct TackleUnitState;
struct RunStruggleState;
struct GoGetBallState;
struct AnticipatedTouchdownState;
struct ReactionDelayState;
struct CelebrateState;
struct DefeatState;
struct DeadState;
struct SnapperState;
struct KickerState;
struct DeceivedState;
struct TackleFailedState;
struct MissCatchState;
struct BlockStrugglingState;
struct JukeState;
struct StunState;
struct HolderState;
struct CatchSnapState;
struct ReceiveBallState;
struct CatchSnapEndState;
struct IdleState;
struct BallRunnerState;
struct TackledState;
struct BlockBreakState;
struct PancakeBlockState;
struct KnockDownState;

struct ZarnGameData;
// Not a state of a unit in spite of its name: Frame::IsComplete counts it among the things that a
// unit's state must never be.
struct ZarnMatchState;
struct Ball;
struct ScrimmageLine;
// The match clock in Globals is a Timer, and EventShowDeploymentClock refers to a ZarnDeployTimer;
// the three types are not interchangeable.
struct ZarnTimer;
struct ZarnDeployTimer;
// Not optional: once the match has started, Frame::IsComplete fails without it.
struct DebugConfig;
struct TacklerController;

struct CBBallHawkState;
struct CBManToManExpertState;
struct CBVersatileState;
struct DLPassRusherState;
struct DLRunStopperState;
struct DLFreeUnitState;
struct LBPassRusherState;
struct LBRunStopperState;
struct LBZoneDefenderState;
struct SFState;
struct SFreeSafetyState;
struct SPreventState;
struct SPassRusherState;
struct SStrongSafetyState;
struct SFreeUnitState;
struct OLPassProtectorState;
struct OLRunBlockerState;
struct OLFreeUnitState;
struct QBState;
struct QBEscapeArtistState;
struct QBPocketPasserState;
struct QBRunnerState;
struct QBFreeUnitState;
struct RBAllPurposeState;
struct RBPowerRunnerState;
struct RBState;
struct RBSatelliteBackState;
struct WRState;
struct WRAllPurposeState;
struct WRDeepReceiverState;
struct WRPossessionReceiverState;

struct Coach;
struct ZarnUnit;
struct StatModifierList;

// ---- Data assets

// Rules
class GameParams;
class ZarnMatchData;
class MatchTypeData;
class MatchTypesRulesData;
class ConstantsData;
class LevelFactorData;
class FieldAreasData;
class FieldArea;
class FreeUnitsData;
class TutorialRules;
class GameAction;
class TimerBehavior;

// Units and cards
class CardData;
class ZarnCardAsset;
// Reached by two references, one in Globals and one in GameParams; the yard conversions in
// frame.cpp use the latter.
class PlayField;
class DeploymentArea;
class ManaBehavior;
class BuffAsset;
class BuffConditionAsset;
class SpecialAbility;
class EntityPhysicsConfig;

// Behaviours and positions
class Behaviour;
class Position;
class ArchetypesData;
class RunnerData;
class StruggleTypeData;
class BlockStruggleData;
class RandomnessData;
class ZarnAnimationData;

}  // namespace Kalvon::ZarnVorda
