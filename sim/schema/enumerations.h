/*
 * Gives names to the numbers that entities, events and input of the match share. Each enumeration
 * is stored as std::int32_t, so its size is the same on every platform. Apart from PhysicsLayer,
 * the names count up from 0 without written numbers, so one inserted in the middle shifts all that
 * follow it. The language does not check a number that is cast to one of these types;
 * SelectedPlayType in input.h does so for the play type that a peer sends.
 */
#pragma once
// The match's enumerations. Their numbers lie in frames, replays and game data: never renumber one.

#include <cstdint>

namespace Kalvon::ZarnVorda {

// ---- The course of a match

enum class MatchState : std::int32_t { Normal, SetOvertime, Overtime, Finish };

// There is no empty phase: a zeroed field reads as Setup.
enum class GamePhase : std::int32_t {
  Setup,
  PreSnap,
  Snap,
  Kickoff,
  Punt,
  SnapFieldGoal,
  PickAPlay,
  FieldGoalAttempt,
  BallFlying,
  BallFlyingKick,
  Fumble,
  PlayResolution,
  DeadBall,
};

// SelectedPlayType accepts the numbers from None to Kick, so a play type added after Kick reads as
// None until that bound moves too. EventShowPlayDecisionUI uses the same numbers as bit positions.
enum class PlayType : std::int32_t { None, Pass, Run, Punt, Kick };

enum class StopPlayType : std::int32_t {
  None,
  Tackle,
  Touchdown,
  PassIncomplete,
  Safety,
  Touchback,
  FieldGoal,
  MissedFieldGoal,
  OutOfBounds,
  KnockDown,
};

// This one and the next three have no empty value, so zero already means something: EndZone0,
// Offense, Relocate and Lone.
enum class EndZone : std::int32_t { EndZone0, EndZone1 };
enum class PossessionStart : std::int32_t { Offense, Defense, Random };
enum class CardUnitPlay : std::int32_t { Relocate, Deploy, DeployImmediately };
enum class WRFieldState : std::int32_t { Lone, Outside, Center, Inside };

// ---- Cards and units

enum class ZarnCardCategory : std::int32_t { Defense, Offense, Both, None };

// The names with D hold 0 to 4 and those with O hold 5 to 9. No number stands for "no position".
enum class ZarnPosition : std::int32_t {
  DCornerback,
  DLine,
  DMiddleLinebacker,
  DSafety,
  DSideLinebacker,
  OQuarterback,
  OTightEnd,
  ORunningBack,
  OWideReceiver,
  OLine,
};

// Also the index of a unit's working attribute slots.
enum class UnitAttributeEnum : std::int32_t {
  // Slots run from 0 here to 18 for LobPassMaxYards, so an array indexed by this type needs 19
  // places.
  Speed,
  Stamina,
  Power,
  PassSkill,
  CatchSkill,
  InterceptSkill,
  DeceptionSkill,
  InsightSkill,
  AgilitySkill,
  StrengthSkill,
  DodgeSpeed,
  DashSpeed,
  DashTime,
  StaminaDrainPercentage,
  BallSpeedBullet,
  BallSpeedLob,
  BulletPassMaxYards,
  // Slot 17, far from Stamina in slot 1; moving the two together would renumber the slots between
  // them.
  CurrentStamina,
  LobPassMaxYards,
};

enum class FallenType : std::int32_t { None, Tackler, Tackled, Stun };
enum class FacingState : std::int32_t { None, Ball, Movement, Position, Target };
enum class StrengthTier : std::int32_t { None, Weak, Normal, Strong };
// The buff events carry this in a single byte, so the numbers must stay below 256.
enum class BuffSourceTypes : std::int32_t { None, Unit, SpecialAbility };
// Zero is a real comparison, Greater, so an operator that was not set cannot be told from one that
// was.
enum class ConditionOperator : std::int32_t { Greater, GreaterOrEqual, Lower, LowerOrEqual };

// Single bits; Default is the empty set.
enum class PhysicsLayer : std::int32_t { Default = 0, Blockers = 1, Catchers = 2 };

// ---- Ball

enum class TransferType : std::int32_t {
  None,
  HandOff,
  Snap,
  Kick,
  Run,
  // The four passes lie side by side, 5 to 8.
  PassOutOfBounds,
  PassBullet,
  PassLob,
  PassHailMary,
  Fumble,
};

enum class PassResolutionType : std::int32_t { None, Complete, Incomplete, Interception, Knockdown };
enum class ReceptionType : std::int32_t { Stand, Jump, Move, MoveJump, Rozi, Handoff, Fumble, QB, Tipped };
enum class KickType : std::int32_t { Kickoff, Punt, FieldGoal };

// ---- Quarterback and coverage

enum class QBEventType : std::int32_t { Rollout, TuckAndRun, ThrowAway, Pass, Handoff };
enum class QuarterbackPassingPlayState : std::int32_t { InPocket, RollOut, ReachedEdge };
// Danger grows with the number, from Safe at 0 to Panic at 2.
enum class SafeLevel : std::int32_t { Safe, Threatened, Panic };
enum class Looseness : std::int32_t { None, Low, Medium, High };

// ---- Contact

enum class TackleInteractionType : std::int32_t { None, Low, High, Sack };
// From here to JukeDirection zero is a real outcome and not "nothing yet": Sack, Evaded, Juke,
// Default and Front.
enum class TackleEvadedType : std::int32_t { Sack, Juke, Dodge, CleanDodge, StrengthBreak, StruggleBreak };
enum class TackleResolutionType : std::int32_t { Evaded, CleanEvaded, Struggle, TakenDown, Fumble };
enum class TackleFailType : std::int32_t { Juke, Break };
enum class JukeType : std::int32_t { Default, Clean };
enum class JukeDirection : std::int32_t { Front, Side };
enum class StruggleType : std::int32_t { None, Push, MaxEngage, StandGround };

enum class BlockResolutionType : std::int32_t {
  None,
  BlockerOverpowers,
  BlockerReengages,
  TargetDisengages,
  TargetOverpowers,
  TargetEvades,
};

// ---- What the presentation is told

enum class UnitAnimationStance : std::int32_t { Offball, OnBall, QB };

// Touchdown4 is 7 while the other three are 1 to 3. Counting on from Touchdown1 therefore fails:
// Touchdown1 + 3 is 4, which is Static.
enum class CelebrationType : std::int32_t {
  None,
  Touchdown1,
  Touchdown2,
  Touchdown3,
  Static,
  GoToTarget,
  DynamicFarFromTarget,
  Touchdown4,
};

// Numbered names of one family are not always neighbours: Victory1 is 19 and Victory2 is 36,
// Touchdown1 is 29 and Touchdown4 is 52. Name each trigger instead of computing it.
enum class UnitAnimationTrigger : std::int32_t {
  None,
  Idle,
  Kick,
  Juke,
  Pass,
  PassHandoff,
  PassMove,
  ReceptionStand,
  ReceptionJump,
  ReceptionMove,
  ReceptionMoveJump,
  ReceptionFumble,
  ReceptionQB,
  Stun,
  IdlePreKickOff,
  Tackle,
  Tackled,
  Block,
  Snap,
  Victory1,
  Defeat,
  Tired1,
  Tired2,
  Tired3,
  Tired4,
  TiredIdle,
  Mark,
  DeployFall,
  DeployLanding,
  Touchdown1,
  Touchdown2,
  Touchdown3Start,
  Touchdown3End,
  VictoryStatic1,
  VictoryStatic2,
  VictoryStatic3,
  Victory2,
  VictoryQB1,
  VictoryCB1,
  BlockOffense,
  BlockDefense,
  Hold,
  TackleFailedStart,
  TackleFailedEnd,
  SackOffense,
  SackDefense,
  OffenseDelay,
  DefenseDelay,
  EndStruggling,
  SnapIdle,
  SnapIdleOffense,
  RunArmWave,
  Touchdown4,
  SnapIdleTired,
  KickerIdle,
  BallHolder,
  SackCelebration,
  PocketProtection,
  BreakBlocking,
  TipPasses,
  PancakeBlock,
  PancakeStun,
};
// Stops the build when a trigger is inserted or removed before the last one. It does not notice
// two that change places, nor one added behind PancakeStun, for which this line has to be moved
// on.
static_assert(static_cast<int>(UnitAnimationTrigger::PancakeStun) == 61);

enum class PlayCardType : std::int32_t { Queue, Play, Invalid, Canceled };

// The downs hold 1 to 4, so the number of a down is also the number of its message.
enum class PlayPhaseMessage : std::int32_t {
  Kickoff,
  Down1,
  Down2,
  Down3,
  Down4,
  Punt,
  Kick,
  TurnOver,
  Touchback,
  Intercepted,
  HalfTime,
};

enum class MatchNotificationType : std::int32_t {
  Interception,
  PassIncomplete,
  ThrownAway,
  OutStrengthDefender,
  OutStrengthOffender,
  QBRollOut,
  QBTuckAndRun,
  QBPressuredPass,
  Fumble,
  TurnOver,
  KnockDown,
};

// Neither this nor the enumerations below it have a None; zero is a sound or event like the
// others.
enum class Sfxs : std::int32_t {
  PlayBallHitGround,
  PlayCatch,
  PlayKick,
  PlayMatchStartWhistle,
  PlayMissedTackle,
  PlayPlayerSpawn,
  PlayPunt,
  PlayStartScrum,
  PlayBlock,
  PlayTackle,
  PlayThrow,
  PlayTDFireworksAndVO,
  PlayOvertimeWhistle,
  PlayPlayerDiveTD,
};

enum class Stingers : std::int32_t {
  Fieldgoal,
  GameOverLose,
  GameOverWinBig,
  GameOverWin,
  Halftime,
  Touchdown,
  CardLevelUp,
  ChestAppear,
  FeatureUnlock,
  PlayerLevelUp,
  PurchaseItem,
  StadiumUpgrade,
};

// Size falls as the number grows, from Large at 0 to Small at 2; Training, at 3, stands outside
// that order.
enum class CheerSystem : std::int32_t { Large, Medium, Small, Training };

enum class CrowdEvents : std::int32_t {
  YardGain,
  Catch,
  MediumYardGain,
  BigYardGain,
  Touchdown,
  Evasion,
  TackleBreak,
  FumbleRecovery,
  Interception,
  Fumble,
  Tackle,
  Safety,
  DroppedPass,
  TippedPass,
  Sack,
};

// The lines for one position are not all together, for example cornerbacks at 2, 3 and 15, so a
// range of numbers does not select a position.
enum class VOContainers : std::int32_t {
  VO10sWarning,
  VO4thDown,
  VOCornerbackBallHawk,
  VOCornerbackVersatile,
  VOFieldGoalAttempt,
  VOFieldGoalGood,
  VOFieldGoalNoGood,
  VOFumble,
  VOHalftime,
  VOInterception,
  VOLinebackerPassRusher,
  VOLinebackerRunstopper,
  VOLinebackerZoneDefender,
  VODefensiveLinePassStopper,
  VODefensiveLineRunStopper,
  VOCornerbackNextToMenExpert,
  VOQuarterbackEscapeArtist,
  VOQuarterbackPocketPasser,
  VOQuarterbackRunner,
  VORunningBackAllPurpose,
  VORunningBackPowerRunner,
  VORunningBackSatelliteBack,
  VOSafetyFreeSafety,
  VOSStrongSafety,
  VOTurnover,
  VOWideReceiverAllPurpose,
  VOWideReceiverDeepReceiver,
  VOWideReceiverPossessionReceiver,
};

}  // namespace Kalvon::ZarnVorda
