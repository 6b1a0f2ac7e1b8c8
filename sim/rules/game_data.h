/*
 * Declares the record that the rules share during a match, with the questions and changes that go
 * with it. Units and roles are held as references and looked up through the frame at each use,
 * since a unit can vanish between ticks. The current phase moves on during a play while the main
 * phase says what kind of play it is, so many questions look at the main phase. Changes should go
 * through the setters where there is one, because several of them also signal, cancel drags or
 * hand over the ball.
 */
#pragma once
// The match's one game-data entity: the play that is going on, the two sides, the ball, and the questions about them
// that units, positions and coaches ask. Positions on the field are (X, Z).

#include <optional>

#include "sim/rules/game_state.h"
#include "sim/rules/team.h"
#include "sim/rules/timers.h"

namespace Kalvon::ZarnVorda {

struct OpenReceiverResult;
struct FreeUnitDropPosition;
class ListOfUnits;

// Fields names each data member in the order of declaration. A new member has to be entered there
// as well, as the list does not grow by itself.
struct ZarnGameData : EntityOf<ZarnGameData, 46, 1> {
  static constexpr std::string_view KICKOFF_KICKER = "c900001";
  static constexpr std::string_view KICKER = "c900003";
  static constexpr std::string_view HOLDER = "c900004";
  static constexpr std::string_view LONG_SNAPPER = "c900005";
  static constexpr std::string_view DEFENSIVE_LINEMAN = "c900006";
  static constexpr std::string_view OFFENSIVE_LINEMAN = "c900007";
  static constexpr std::string_view DEFAULT_QB = "c900008";
  static constexpr std::string_view DEFAULT_SAFETY = "c900010";
  static constexpr int TeamsDataSize = 2;

  ZarnTimerComponent phaseTimer;  // time left of the phase; runs no action
  // While this is false, UpdatePlay returns at once: units, modifiers and targets stand still, but
  // the clock and the timers run on.
  bool canUpdateSystems;
  bool sackedQB;
  bool overridePlayCardsZone;
  FPVector2 overridePlayCardsOrigin;
  FPVector2 overridePlayCardsSize;
  EntityRefOf<ZarnUnit> sacker;
  // Throws, kicks and handovers use the ball without checking for null, so it must be set before
  // the first of them.
  EntityRefOf<Ball> ball;
  EntityRefOf<ScrimmageLine> lineOfScrimmage;
  AssetRef<ZarnMatchData> matchData;
  AssetRef<ZarnAnimationData> animationData;
  GameState currentState;
  // A slot belongs to a side, not to a team. After SwitchTeams a kept index or reference means the
  // other team.
  FixedArray<TeamGameData, 2> teamsData;  // 0 always is the offence
  using G = ZarnGameData;
  using Fields = FieldList<&G::phaseTimer, &G::canUpdateSystems, &G::sackedQB, &G::overridePlayCardsZone,
                           &G::overridePlayCardsOrigin, &G::overridePlayCardsSize, &G::sacker, &G::ball,
                           &G::lineOfScrimmage, &G::matchData, &G::animationData, &G::currentState, &G::teamsData>;

  // ---- The play's phase

  bool OnSnap() const { return currentState.mainPhase == GamePhase::Snap; }
  bool OnKickoff() const { return currentState.mainPhase == GamePhase::Kickoff; }
  bool OnPunt() const { return currentState.mainPhase == GamePhase::Punt; }
  bool OnFieldGoal() const { return currentState.mainPhase == GamePhase::SnapFieldGoal; }
  bool OnSnapTypeMainPhase() const { return OnSnap() || OnFieldGoal(); }
  // In both of these the team in slot 1 kicks, and the ball's speed comes from the constants.
  bool OnKickoffTypeMainPhase() const { return OnKickoff() || OnPunt(); }
  // True only while the play is in the very phase that gives it its kind, not before or after.
  bool OnMainPhase() const { return currentState.gamePhase == currentState.mainPhase; }
  bool IsLive() const;            // from the snap or kick to the whistle
  bool IsSecondLastDown() const;  // the next snap is the last before possession changes
  // This holds for both teams together; the limit on a team's units is applied separately, in its
  // cardsInteractable.
  bool CanPlayCards() const { return currentState.canPlayCards; }
  // Use this instead of writing the field, or cards being dragged would not be cancelled.
  void SetCanPlayCards(Frame& f, bool canPlay);

  // ---- Roles of the play; none when the unit is gone

  Ball* GetBall(Frame& f) const;
  ScrimmageLine* GetLineOfScrimmage(Frame& f) const;
  ZarnUnit* GetBallCarrier(Frame& f) const;
  ZarnUnit* GetBallRunner(Frame& f) const;
  ZarnUnit* GetBallRunnerCandidate(Frame& f) const;
  ZarnUnit* GetBallSnapper(Frame& f) const;
  ZarnUnit* GetPunter(Frame& f) const;
  // The test for none matters: without it, no unit would equal no carrier and count as one.
  bool IsBallCarrier(EntityRefOf<ZarnUnit> unit) const { return !unit.IsNone() && unit == currentState.ballCarrier; }

  // Also records the unit as the last carrier. Null clears the role but leaves that record.
  void SetBallCarrier(Frame& f, ZarnUnit* unit);
  void SetBallRunner(Frame& f, ZarnUnit* unit);
  void SetBallRunnerCandidate(Frame& f, ZarnUnit* unit);
  // Also puts the ball into the snapper's hands, unless the unit is null.
  void SetBallSnapper(Frame& f, ZarnUnit* unit);

  // ---- Teams

  TeamGameData& GetTeamGameData(EntityRefOf<Team> team);  // none gives the defence
  TeamGameData& GetTeamGameData(Frame& f, const ZarnUnit& unit);
  // None gives the offence here, the reverse of GetTeamGameData.
  TeamGameData& GetOpponentTeamGameData(EntityRefOf<Team> team);
  TeamGameData& GetOffenseTeamGameData() { return teamsData[0]; }
  TeamGameData& GetDefenseTeamGameData() { return teamsData[1]; }
  EntityRefOf<Team> GetOpponentTeam(EntityRefOf<Team> team) const;
  Coach* GetCoach(Frame& f, EntityRefOf<Team> team);
  Coach* GetOffenseCoach(Frame& f);
  Coach* GetDefenseCoach(Frame& f);
  // None is ruled out first, so that it does not match a slot that has no team yet.
  bool IsOffenseTeam(EntityRefOf<Team> team) const { return !team.IsNone() && team == teamsData[0].team; }
  bool IsOffenseTeam(const User* user) const;
  bool IsOffenseTeam(const ZarnUnit* unit) const;
  bool SameTeamScores(Frame& f) const;
  // Swaps only the slots and the coaches' offence flags. Ball holder, carrier and other roles stay
  // as they are, and both coaches must exist.
  void SwitchTeams(Frame& f);
  void RegisterUnitInTeam(Frame& f, ZarnUnit& unit, EntityRefOf<Team> team);
  // Call this while the unit still has its team, which tells where to look. A unit without one is
  // left alone.
  void RemoveUnitFromTeam(Frame& f, ZarnUnit& unit);

  // ---- The ball

  void SetUnitHasBall(Frame& f, ZarnUnit* unit, bool raiseEvent);
  // Nothing happens if the unit is gone or already has the ball: no event is raised, and the ball
  // is not moved.
  void GiveBallToUnit(Frame& f, EntityRefOf<ZarnUnit> unit, bool updatePosition);
  void SendBallToPosition(Frame& f, FPVector2 position, EntityRefOf<ZarnUnit> thrower, TransferType type,
                          bool showBallTargetUI, bool wobblyThrow);
  // Can be 0, as for a pass without a thrower, so check before dividing by it.
  FP GetBallSpeed(Frame& f, TransferType type, const ZarnUnit* thrower);
  bool IsInQBPass(Frame& f, TransferType type);
  // Stores the target without sending the ball. Call it with the ball already in its place, from
  // which a kick-off's distance and the flight time are measured; each further call draws anew.
  void SetKickPassPosition(Frame& f);  // where the coming kick will land; draws

  // ---- Field rules

  bool IsPastLineOfScrimmage(Frame& f, FPVector2 position, EntityRefOf<Team> team, FP extraYards = 0);
  bool CrossedLoS(Frame& f, const TeamGameData& opponent, FPVector2 position);
  bool CrossedInitialLoS(Frame& f, const TeamGameData& opponent, FPVector2 position);
  bool IsInBackfield(Frame& f, ZarnPosition role, FPVector2 position, EntityRefOf<Team> team);
  bool IsBehindPosition(FPVector2 position1, FPVector2 position2, EntityRefOf<Team> team2);
  bool IsBehindUnit(Frame& f, const ZarnUnit& unit, const ZarnUnit& otherUnit);
  bool IsOnLeftSideOfField(Frame& f, FPVector2 position) const;
  bool IsOnRightSideOfField(Frame& f, FPVector2 position) const;
  bool IsPositionOutsideHorizontally(Frame& f, FPVector2 position, std::optional<FP> distance = {}) const;
  bool IsPositionInsideBorders(Frame& f, FPVector2 position) const;
  bool IsPositionInsideGoalZone(Frame& f, FPVector2 position) const;
  bool IsFieldGoal(Frame& f, FPVector2 position) const;
  bool IsPlayerOverEndZone(Frame& f, const ZarnUnit& unit);
  bool IsPlayerOverOpponentEndZone(Frame& f, const ZarnUnit& unit);
  bool IsPointOverOpponentEndZone(Frame& f, const ZarnUnit& unit, FPVector2 point);
  bool IsPointPastOpponentEndZone(Frame& f, const ZarnUnit& unit, FPVector2 point);
  FPVector2 GetDirectionToEndZone(Frame& f, const ZarnUnit& unit);
  FPVector2 GetDirectionToOpponentEndZone(Frame& f, const ZarnUnit& unit);
  FP GetDistanceToGoal(Frame& f, EntityRefOf<Team> team, FPVector2 position);
  FP GetDistanceToOpponentGoal(Frame& f, EntityRefOf<Team> team, FPVector2 position);
  FP GetDistanceToOpponentGoal(Frame& f, const ZarnUnit& unit);
  static FPVector2 GetOpponentsAwayDirection(Frame& f, FPVector2 unitPosition, const ListOfUnits& opponents);

  // ---- What happens to the units

  void OnPreSnapStart(Frame& f);
  void AssignPlayersTargets(Frame& f);
  // Called before AssignPlayersTargets in every tick of the play.
  void AssignRunningBackSides(Frame& f);
  void OnDeployReceiver(Frame& f, ZarnUnit& unit);
  // Has an effect only at a snap with the offence on a pass play.
  void SetBlockBreakSpeedDebuff(Frame& f, ZarnUnit& unit);
  void UpdateDeploymentAreas(Frame& f);
  // Plays the card in the name of the team's first member; without a card or that user nothing
  // happens.
  void AddFreeUnits(Frame& f, Coach& coach, std::string_view cardId, FPVector2 dropPosition);
};

}  // namespace Kalvon::ZarnVorda
