/*
 * Changes the shared state of the running play and keeps its parts in step: ball holder, roles,
 * the two teams and the flight of the ball. SendBallToPosition takes the ball from its holder and
 * starts the flight; GiveBallToUnit stops the flight and names the new holder. Team questions rest
 * on the offence being in slot 0, which SwitchTeams keeps true by swapping whole entries. Changes
 * of carrier, runner and runner candidate are signalled to the match systems, while a new snapper
 * is stored without that signal.
 */
#include "sim/rules/game_data.h"

#include "sim/behaviours/ball.h"
#include "sim/positions/position.h"
#include "sim/rules/constants_data.h"
#include "sim/rules/match_data.h"
#include "sim/rules/match_log.h"
#include "sim/schema/frame.h"
#include "sim/schema/systems.h"
#include "sim/units/play_field.h"

namespace Kalvon::ZarnVorda {

// ---- The play's phase

bool ZarnGameData::IsLive() const {
  // This rests on the order of the GamePhase values: a phase inserted between Snap and
  // PlayResolution counts as live.
  return currentState.gamePhase >= GamePhase::Snap && currentState.gamePhase <= GamePhase::PlayResolution;
}

// If possession changes after 4 downs, this is true on down 3.
bool ZarnGameData::IsSecondLastDown() const { return currentState.downs + 1 == matchData->downsToChangePossession; }

void ZarnGameData::SetCanPlayCards(Frame& f, bool canPlay) {
  // Drags are cancelled only when permission is withdrawn, so saying no again has no further
  // effect.
  bool stopped = currentState.canPlayCards && !canPlay;
  currentState.canPlayCards = canPlay;
  if (stopped) f.CancelCardDragForAllUsers();
}

// ---- Roles

Ball* ZarnGameData::GetBall(Frame& f) const { return f.Get(ball); }
ScrimmageLine* ZarnGameData::GetLineOfScrimmage(Frame& f) const { return f.Get(lineOfScrimmage); }
ZarnUnit* ZarnGameData::GetBallCarrier(Frame& f) const { return f.Get(currentState.ballCarrier); }
ZarnUnit* ZarnGameData::GetBallRunner(Frame& f) const { return f.Get(currentState.ballRunner); }
ZarnUnit* ZarnGameData::GetBallRunnerCandidate(Frame& f) const { return f.Get(currentState.ballRunnerCandidate); }
ZarnUnit* ZarnGameData::GetBallSnapper(Frame& f) const { return f.Get(currentState.ballSnapper); }

ZarnUnit* ZarnGameData::GetPunter(Frame& f) const {
  if (!OnPunt()) return nullptr;
  for (ZarnUnit& unit : f.All<ZarnUnit>()) {
    if (unit.IsKickOffKicker()) return &unit;
  }
  return nullptr;
}

namespace {

// Naming the same unit again is no change: a flying kick names its receiver in every tick.
bool Change(Frame& f, EntityRefOf<ZarnUnit>& role, const ZarnUnit* unit) {
  if (role == RefTo(unit)) return false;
  // The role is written before the signal, so that whoever listens already reads the new unit.
  role = RefTo(unit);
  f.Signal(&MatchSystem::GameDataCurrentStateChange);
  return true;
}

}  // namespace

void ZarnGameData::SetBallCarrier(Frame& f, ZarnUnit* unit) {
  // Clearing the carrier keeps the last one on record, so this copy is made only for a real unit.
  if (unit) currentState.lastBallCarrier = {unit->cardEntityIndex, unit->team, unit->user, unit->cardData};
  Change(f, currentState.ballCarrier, unit);
}

void ZarnGameData::SetBallRunner(Frame& f, ZarnUnit* unit) { Change(f, currentState.ballRunner, unit); }

void ZarnGameData::SetBallRunnerCandidate(Frame& f, ZarnUnit* unit) {
  Change(f, currentState.ballRunnerCandidate, unit);
}

void ZarnGameData::SetBallSnapper(Frame& f, ZarnUnit* unit) {
  currentState.ballSnapper = RefTo(unit);
  if (unit) GiveBallToUnit(f, unit->Ref(), true);
}

// ---- Teams

TeamGameData& ZarnGameData::GetTeamGameData(EntityRefOf<Team> team) {
  // None, and also a team that is not in slot 0, ends up in slot 1.
  return teamsData[!team.IsNone() && teamsData[0].team == team ? 0 : 1];
}

TeamGameData& ZarnGameData::GetTeamGameData(Frame&, const ZarnUnit& unit) { return GetTeamGameData(unit.team); }

TeamGameData& ZarnGameData::GetOpponentTeamGameData(EntityRefOf<Team> team) {
  // The slots are compared by address, so none, which counts as the defence, has the offence as
  // its opponent.
  return teamsData[&GetTeamGameData(team) == &teamsData[0] ? 1 : 0];
}

EntityRefOf<Team> ZarnGameData::GetOpponentTeam(EntityRefOf<Team> team) const {
  return teamsData[teamsData[0].team == team ? 1 : 0].team;
}

Coach* ZarnGameData::GetCoach(Frame& f, EntityRefOf<Team> team) { return f.Get(GetTeamGameData(team).coach); }
Coach* ZarnGameData::GetOffenseCoach(Frame& f) { return f.Get(teamsData[0].coach); }
Coach* ZarnGameData::GetDefenseCoach(Frame& f) { return f.Get(teamsData[1].coach); }

bool ZarnGameData::IsOffenseTeam(const User* user) const { return user && IsOffenseTeam(user->team); }
bool ZarnGameData::IsOffenseTeam(const ZarnUnit* unit) const { return unit && IsOffenseTeam(unit->team); }

bool ZarnGameData::SameTeamScores(Frame& f) const {
  // Both teams must exist here, as neither lookup is checked.
  return f.Get(teamsData[0].team)->score == f.Get(teamsData[1].team)->score;
}

void ZarnGameData::SwitchTeams(Frame& f) {
  // The swap comes first, because the two coach lookups below read the slots. Units and coach move
  // along with their team.
  std::swap(teamsData[0], teamsData[1]);
  GetOffenseCoach(f)->isPlayingOffense = true;
  GetDefenseCoach(f)->isPlayingOffense = false;
}

std::span<const EntityRefOf<ZarnUnit>> TeamGameData::GetAllUnits() const {
  return {units.begin(), static_cast<std::size_t>(GetUnitsCount())};
}

int TeamGameData::GetUnitsCount() const {
  // Counting stops at the first empty slot: A, B, none, C would give 2. The list therefore may
  // have no gaps. References are not resolved, so a unit that is gone counts until it is removed.
  int count = 0;
  while (count < units.Size() && !units[count].IsNone()) ++count;
  return count;
}

void ZarnGameData::RegisterUnitInTeam(Frame& f, ZarnUnit& unit, EntityRefOf<Team> team) {
  TeamGameData& data = GetTeamGameData(team);
  int count = data.GetUnitsCount();
  if (count == data.units.Size()) {
    Helpers::LogError(f, "A team has no room for another unit");
    return;
  }
  // Only the list changes here; the unit's own team field is not set, though RemoveUnitFromTeam
  // relies on it. Registering a unit twice would take two slots.
  data.units[count] = unit.Ref();
}

void ZarnGameData::RemoveUnitFromTeam(Frame&, ZarnUnit& unit) {
  if (unit.team.IsNone()) return;
  auto& units = GetTeamGameData(unit.team).units;
  // The later units move up and the tail is emptied: A, B, C without B becomes A, C, none. This
  // keeps the list free of the gaps that would end the count early.
  auto end = std::remove(units.begin(), units.end(), unit.Ref());
  std::fill(end, units.end(), EntityRefOf<ZarnUnit>{});
}

// ---- The ball

void ZarnGameData::SetUnitHasBall(Frame& f, ZarnUnit* unit, bool raiseEvent) {
  // The old holder loses his flag before the new one gets it, so naming the same unit again leaves
  // it set.
  if (ZarnUnit* holder = f.Get(currentState.unitHasBall)) holder->hasBall = false;
  currentState.unitHasBall = RefTo(unit);
  if (unit) unit->hasBall = true;
  if (raiseEvent) f.Raise<EventGiveBallToUnit>();
}

void ZarnGameData::GiveBallToUnit(Frame& f, EntityRefOf<ZarnUnit> reference, bool updatePosition) {
  ZarnUnit* unit = f.Get(reference);
  if (!unit || currentState.unitHasBall == reference) return;

  Ball& theBall = *GetBall(f);
  // The flight has to end before the ball is placed, or its movement would carry it on to the old
  // target.
  theBall.movement.Stop(true);
  SetUnitHasBall(f, unit, true);
  if (updatePosition) theBall.transform.position = unit->transform.position;
}

void ZarnGameData::SendBallToPosition(Frame& f, FPVector2 position, EntityRefOf<ZarnUnit> thrower, TransferType type,
                                      bool /*showBallTargetUI: the presentation learns of throws by their events*/,
                                      bool wobblyThrow) {
  // A snap leaves the stored target as it was.
  if (type != TransferType::Snap) currentState.ballTargetPosition = position;
  SetUnitHasBall(f, nullptr, false);

  Ball& theBall = *GetBall(f);
  theBall.thrower = thrower;
  theBall.transferType = type;
  theBall.passResolution = PassResolutionType::None;
  theBall.interceptedUnit = {};
  theBall.wobblyThrow = wobblyThrow;
  // Only the way along the field counts, not sideways. The result is capped because the field has
  // eight bits: 300 yards are stored as 255, where a plain cast would give 44.
  int yards = Round(f.FieldUnitsToYards(Abs(theBall.Position().y - position.y)));
  theBall.passYards = static_cast<std::uint8_t>(std::min(yards, 255));

  FP speed = GetBallSpeed(f, type, f.Get(thrower));
  // A distance of 30 at speed 15 takes a time of 2. Speed 0 gives time 0 instead of a division by
  // zero.
  FP time = speed > 0 ? Distance(theBall.Position(), position) / speed : FP(0);
  theBall.movement.GoToPositionInTime(position, time, theBall.transform);
  theBall.transferTime = theBall.transferTimeMax = time;

  if (type == TransferType::Fumble) {
    theBall.passReceiver = {};
  } else if (type == TransferType::Kick) {
    // The receiver is asked for once target and flight are set. If there is none, carrier and
    // candidate are cleared.
    ZarnUnit* receiver = theBall.GetKickReceiver(f);
    SetBallCarrier(f, receiver);
    SetBallRunnerCandidate(f, receiver);
  }
}

FP ZarnGameData::GetBallSpeed(Frame& f, TransferType type, const ZarnUnit* thrower) {
  // Kick-offs and punts need no thrower, since their speed is a constant. A field goal goes on to
  // the kicker's bullet speed below.
  if (type == TransferType::Kick && OnKickoffTypeMainPhase()) return f.Globals().constants->ballSpeedKickOff;
  if (!thrower) return 0;
  bool lob = type == TransferType::PassLob || type == TransferType::PassHailMary;
  return thrower->GetMutableAttributeValue(lob ? UnitAttributeEnum::BallSpeedLob : UnitAttributeEnum::BallSpeedBullet);
}

bool ZarnGameData::IsInQBPass(Frame&, TransferType type) { return Ball::IsQBPass(type); }

// The kicker's aim. The draws are part of the rules: first the column, then the distance.
void ZarnGameData::SetKickPassPosition(Frame& f) {
  const PlayField& field = *f.Globals().playField;
  const ZarnMatchData& rules = *matchData;
  Ball& theBall = *GetBall(f);
  // At a field goal the offence kicks; at a kick-off or punt it is the team in slot 1.
  const TeamGameData& kicking = OnFieldGoal() ? teamsData[0] : teamsData[1];
  const TeamGameData& receiving = OnFieldGoal() ? teamsData[1] : teamsData[0];
  // One row with the sign of the kicking direction, so that adding rows leads towards the
  // receiving end on either side.
  FP row = FP(field.NodeSize * kicking.Direction());
  FP line = GetLineOfScrimmage(f)->Z();
  FP endLine = receiving.GetEndZoneZPosition(f);

  auto drawColumn = [&] {
    // The upper bound of the draw is excluded. With middle column 10 and a zone of 6 columns, the
    // result lies between 7 and 12.
    int column = field.MidColumn() - rules.kickoffZoneColumns / 2 + f.RNG().NextInt(0, rules.kickoffZoneColumns);
    return field.GetXPosition(column) + field.HalfNodeSize();
  };

  FPVector2 target = field.Center;
  const ZarnUnit* kicker = nullptr;
  if (OnKickoff()) {
    target.x = drawColumn();
    int rows = rules.kickOffRowsDistance + f.RNG().NextInt(0, rules.kickoffZoneRows);
    target.y = theBall.Position().y + row * (rows + FP_0_50);
  } else if (OnPunt()) {
    target.x = drawColumn();
    target.y = line + row * f.RNG().NextInt(rules.puntMinRowsDistance, rules.puntMaxRowsDistance + 1);
    FP deepest = endLine - row * FP_0_50;
    if ((target.y - deepest) * kicking.Direction() > 0) target.y = deepest;
  } else {
    kicker = theBall.GetFieldGoalKicker(f);
    int rows = f.RNG().NextInt(rules.kickMinRowsDistance, rules.kickMaxRowsDistance + 1);
    // Both differences carry the kicking direction's sign, so the quotient is a positive number of
    // rows. If the line is 20 rows away, a draw of 20 is good, while 19 comes down one row short.
    bool good = (endLine - line) / row <= rows;
    // A good kick is aimed at the far edge, so that even a fast ball is seen behind the line before it arrives.
    FP farEdge = kicking.Direction() > 0 ? field.TopRightCorner().y : field.BottomLeftCorner().y;
    target.y = good ? farEdge : line + row * rows;
  }
  currentState.ballTargetPosition = target;

  // This flight time serves only the target circle; the ball itself is not moved here.
  FP speed = GetBallSpeed(f, TransferType::Kick, kicker);
  FP flight = speed > 0 ? Distance(theBall.Position(), target) / speed : FP(0);
  f.Raise<EventShowKickTargetCircle>(target, flight + rules.kickPassUIDelay + rules.ballTargetUIExtraDuration);
}

// ---- Units

void ZarnGameData::OnPreSnapStart(Frame& f) {
  for (ZarnUnit& unit : f.All<ZarnUnit>()) {
    if (const Position* position = unit.positionController.position.Get()) position->OnPreSnapStart(f, unit);
  }
}

// Whoever breaks out of a block is slow for a moment, once the quarterback has had the ball.
void ZarnGameData::SetBlockBreakSpeedDebuff(Frame& f, ZarnUnit& unit) {
  if (!OnSnap() || currentState.gamePhase <= GamePhase::PickAPlay || currentState.gamePhase == GamePhase::DeadBall ||
      GetOffenseCoach(f)->playType != PlayType::Pass) {
    return;
  }
  const ConstantsData& constants = *f.Globals().constants;
  if (StatModifierList* speed = unit.GetSpeedModifiers(f)) {
    speed->RegisterAddModifier(-constants.struggleEndSpeedDebuff, constants.struggleEndDebuffTime);
  }
}

}  // namespace Kalvon::ZarnVorda
