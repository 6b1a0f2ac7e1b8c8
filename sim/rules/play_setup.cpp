// The set-up of a play: who is on offence, where the ball lies, and who stands where.

#include "sim/rules/field_areas.h"
#include "sim/rules/free_units_data.h"
#include "sim/rules/game_params.h"
#include "sim/rules/match_data.h"
#include "sim/rules/match_type.h"
#include "sim/rules/phase_system.h"
#include "sim/schema/frame.h"
#include "sim/units/play_field.h"
#include "sim/units/unit_attributes.h"

namespace Kalvon::ZarnVorda {
namespace {

void Announce(Frame& f, PlayPhaseMessage message) {
  f.Raise<EventShowPlayPhaseUI>(message, f.GetGameData().matchData->playPhaseUITime, FP(0));
}

// Only for the eye: the first three zones that fall to the defenders of a snap.
void AnnounceCoverageZones(Frame& f, EntityRefOf<Team> team) {
  // The event is raised even for a side that covers nothing; its count is then 0 and the zones are
  // empty.
  const ZarnGameData& data = f.GetGameData();
  const bool covers = data.OnSnap() && !data.IsOffenseTeam(team);
  std::array<FieldArea::Placed, 3> zones{};
  std::uint8_t count = 0;
  for (const ZarnUnit& unit : f.All<ZarnUnit>()) {
    if (!covers || unit.team != team || count == zones.size()) continue;
    const FieldArea* area = f.Globals().fieldAreasData->CoverageZones().GetClosestAreaToUnit(f, unit);
    if (!area) continue;
    const FieldArea::Placed zone = area->GetFieldCenterAndSize(f, team, true);
    // Two defenders nearest to the same zone would fill two places with it, so zones with a known
    // centre are left out.
    if (!std::ranges::count(std::span(zones).first(count), zone.center, &FieldArea::Placed::center)) {
      zones[count++] = zone;
    }
  }
  f.Raise<EventSetupCoverageZone>(TeamNumber(team), count, zones[0].center, zones[1].center, zones[2].center,
                                  zones[0].size, zones[1].size, zones[2].size);
}

void PlaceLineOfScrimmage(Frame& f, FP z) {
  ZarnGameData& data = f.GetGameData();
  data.GetLineOfScrimmage(f)->transform.position = {f.Globals().playField->Center.x, data.matchData->scrimmageLineYPos,
                                                    z};
}

// Only the side that may play its cards holds them: a deck's first half defends, its second attacks.
void GiveHands(Frame& f) {
  ZarnGameData& data = f.GetGameData();
  for (User& user : f.All<User>()) {
    int subDeck = data.IsOffenseTeam(&user) ? 1 : 0;
    EntityRefOf<CardsHand> hand = user.subDecks[subDeck];
    // A hand that is already active is left alone, as is a user without that half of the deck.
    if (!hand.IsNone() && hand != user.cardsHand) user.SetActiveSubDeck(f, subDeck);
  }
}

// Dead or vanished units are passed over. Movement stops first, so that a unit does not go on from
// its new place along its old way. The second coordinate of the flat position is the depth on the
// field, and the height is 0.
void RelocateUnits(Frame& f, const ListOfRelocations& relocations) {
  for (const RelocateUnit& relocation : relocations) {
    ZarnUnit* unit = f.Get(relocation.unitRef);
    if (!unit || unit->IsDead()) continue;
    unit->StopMovement(true);
    unit->transform.position = {relocation.newPosition.x, 0, relocation.newPosition.y};
    f.Raise<EventRelocateUnit>(relocation.unitRef, relocation.newPosition);
  }
}

// Adds every unit of the category without counting who is there. That suits kicks, which start on
// a cleaned field. A category that is not found adds nobody.
void AddFreeUnits(Frame& f, Coach& coach, std::string_view category) {
  const std::vector<FreeUnitDropPosition>* drops = f.Globals().freeUnitsData->GetCollection(category);
  if (!drops) return;
  for (const FreeUnitDropPosition& drop : *drops) {
    f.GetGameData().AddFreeUnits(f, coach, drop.cardId, drop.dropPosition);
  }
}

bool SpawnsFreeUnits(const DebugConfigFields& config, ZarnPosition role) {
  switch (role) {
    case ZarnPosition::DSafety:
      return config.spawnFreeS;
    case ZarnPosition::DMiddleLinebacker:
    case ZarnPosition::DSideLinebacker:
      return config.spawnFreeLB;
    default:
      // Defensive roles not named above come in any case; offensive ones all hang on the
      // quarterback's switch.
      return ZarnUnit::IsDefensePosition(role) || config.spawnFreeQB;
  }
}

// Free units fill the roles for which the team has no cards on the field.
void AddPreSnapFreeUnits(Frame& f, Coach& coach) {
  ZarnGameData& data = f.GetGameData();
  const MatchTypeData& matchType = *f.Globals().matchTypeData;
  const TeamGameData& team = data.GetTeamGameData(coach.team);
  // A team fills up from the category of the side it plays on now, so the sides must have been
  // switched before.
  const std::vector<FreeUnitDropPosition>* drops = f.Globals().freeUnitsData->GetCollection(
      coach.isPlayingOffense ? matchType.presnapFreeUnitsOCategory : matchType.presnapFreeUnitsDCategory);
  if (!drops) return;

  for (const FreeUnitGroup& group : GroupFreeUnitsByRole(f, team, *drops)) {
    int present = 0;
    for (EntityRefOf<ZarnUnit> reference : team.GetAllUnits()) {
      const ZarnUnit* unit = f.Get(reference);
      present += unit && !unit->IsDead() && unit->GetAttributes()->Role() == group.role;
    }
    // Without a snapper and somebody to catch the ball there is no play.
    bool needed = coach.isPlayingOffense && team.GetUnitsCount() < 2;
    if (!needed && !SpawnsFreeUnits(f.GetDebugConfig()->fields, group.role)) continue;
    // Three drops and one living unit of the role give the first two drops. With more units than
    // drops the result is 0, as a negative number would become a huge size in the cast.
    int missing = std::max(group.drops.Count() - present, 0);
    GamePhaseSystem::AddPhaseFreeUnits(f, coach, group.drops.Items().first(static_cast<std::size_t>(missing)));
  }
}

}  // namespace

void GamePhaseSystem::AddPhaseFreeUnits(Frame& f, Coach& coach, std::span<const FreeUnitDropPosition* const> drops) {
  for (const FreeUnitDropPosition* drop : drops) {
    f.GetGameData().AddFreeUnits(f, coach, drop->cardId, drop->dropPosition);
  }
}

// Prepares a play from mainPhase, nextOffense and cleanField, and ends in PreSnap. The order
// carries meaning: the old field is cleaned first, then the teams change sides, then traces of the
// last play are cleared, and after that the set-up for the kind of play can ask for the offence
// and defence coaches.
void GamePhaseSystem::SetupMainPhase(Frame& f) {
  ZarnGameData& data = f.GetGameData();
  GameState& state = data.currentState;
  f.SetMatchCanBePaused(true);
  // stopType still tells how the last play ended; it is reset further down.
  if (state.stopType == StopPlayType::Touchdown) f.Raise<EventReturnToDefaultCinematic>();

  if (state.cleanField) CleanGameState(f);
  // After an interception the sides have already changed during the play, so the new offence is in
  // place and no second switch follows.
  if (!data.IsOffenseTeam(state.nextOffense)) data.SwitchTeams(f);

  ReleaseLockBehaviours(f);
  for (ZarnUnit& unit : f.All<ZarnUnit>()) unit.OnSetup();
  data.GetBall(f)->ResetState();
  data.sackedQB = false;
  data.sacker = {};
  data.SetBallRunner(f, nullptr);
  data.SetBallRunnerCandidate(f, nullptr);
  state.touchdownUnit = state.knockDownPassDefender = state.runnerTackler = {};
  state.teamScored = {};
  state.interceptionHappened = state.fumbleHappended = state.ballKicked = false;
  state.qbPlayState = QuarterbackPassingPlayState::InPocket;
  state.lastQBEvent = QBEventType::Rollout;

  switch (state.mainPhase) {
    case GamePhase::Kickoff:
      SetupKickoff(f);
      break;
    case GamePhase::Punt:
      SetupPunt(f);
      break;
    case GamePhase::SnapFieldGoal:
      SetupFieldGoal(f);
      break;
    default:
      SetupSnap(f);
  }
  for (const TeamGameData& side : data.teamsData) AnnounceCoverageZones(f, side.team);
  // Cleared after SetupSnap, which chooses its announcement by these flags.
  state.switchTeamsDuringPlay = state.onTurnOverOnDowns = false;
  state.stopType = StopPlayType::None;
  // Taken once the line has been placed. ChooseNextPlay returns here after an incomplete pass or a
  // missed field goal.
  state.loSInitialZPosition = data.GetLineOfScrimmage(f)->Z();
  // Holds the offence with which the play begins, so that a change of sides during the play can
  // still be recognised at its end.
  state.playOffense = data.teamsData[0].team;

  data.OnPreSnapStart(f);
  GiveHands(f);
  data.UpdateDeploymentAreas(f);
  // Cards are locked when a possession ends; they open again here, after the hands and deployment
  // areas fit the new sides.
  data.SetCanPlayCards(f, true);
  ChangeToPreSnapPhase(f);
}

void GamePhaseSystem::ReleaseLockBehaviours(Frame& f) {
  for (ZarnUnit& unit : f.All<ZarnUnit>()) unit.RemoveLockBehaviourState(f);
}

// A new possession begins with an empty field.
void GamePhaseSystem::CleanGameState(Frame& f) {
  ZarnGameData& data = f.GetGameData();
  for (ZarnUnit& unit : f.All<ZarnUnit>()) {
    // Units of a team are made inactive while they still exist; after that each unit is told of
    // its end and destroyed.
    if (unit.HasATeam()) unit.SetInactive(f);
    unit.OnDestroy(f);
    f.Destroy(&unit);
  }
  f.CancelCardDragForAllUsers();
  for (PlayCardAction& action : f.All<PlayCardAction>()) f.Destroy(&action);
  f.Raise<EventCleanField>();

  // SetupSnap counts up before it uses the number, so 0 makes the next snap the first down.
  data.currentState.downs = 0;
  data.currentState.ballCarrier = data.currentState.ballSnapper = {};
  data.SetUnitHasBall(f, nullptr, true);
  for (TeamGameData& team : data.teamsData) {
    Coach& coach = *f.Get(team.coach);
    // A called kick has been taken up by now; cleared, it cannot call for another one.
    coach.forcedPlay = PlayType::None;
    coach.playTargetUnit = coach.lastPlayedUnit = coach.closestBlockerToCarrier = coach.closestTacklerToCarrier = {};
    coach.unassignedTargets = {};
    coach.linemen = {};

    // What was spent on units that never came to play is given back.
    const Team* owner = f.Get(team.team);
    // An amount belongs to the member with the same index. A team that cannot be found skips the
    // loop, and so does a member without a user.
    for (int i = 0; owner && i < team.membersSpentMana.Size(); ++i) {
      User* user = f.Get(owner->members[i]);
      if (!user) continue;
      // The bar does not go beyond its maximum: 8 in the bar, 4 given back and a maximum of 10
      // make 10.
      user->manaBar.value = Min(user->manaBar.value + team.membersSpentMana[i], f.Globals().gameParams->maxMana);
    }
    // Emptied so that the next cleaning does not pay the same mana back again.
    team.membersSpentMana = {};
  }
}

void GamePhaseSystem::SetupSnap(Frame& f) {
  ZarnGameData& data = f.GetGameData();
  GameState& state = data.currentState;
  // The line comes first, because the ball is placed on it further down.
  PlaceLineOfScrimmage(f, state.nextLoSZPosition);
  if (++state.downs == 1) f.Raise<EventResetCrowdVolume>();

  // A change of sides during the play goes before the other messages, and a turnover on downs
  // before the number of the down.
  if (state.switchTeamsDuringPlay) {
    Announce(f, PlayPhaseMessage::Intercepted);
  } else if (state.onTurnOverOnDowns) {
    Announce(f, PlayPhaseMessage::TurnOver);
  } else if (state.downs <= 4) {
    // The third down gives Down1 + 2. This needs the four messages to follow one another in the
    // enumeration; later downs are not announced.
    Announce(f, static_cast<PlayPhaseMessage>(static_cast<int>(PlayPhaseMessage::Down1) + state.downs - 1));
  }

  Coach& offense = *data.GetOffenseCoach(f);
  Coach& defense = *data.GetDefenseCoach(f);
  // Free units come before the line-ups, so that PlaceUnits can find a place for them too.
  AddPreSnapFreeUnits(f, offense);
  AddPreSnapFreeUnits(f, defense);
  Coach::LineUp attack = offense.PlaceUnits(f);
  // Both line-ups are worked out before anybody is moved, so neither depends on the other's
  // relocations.
  Coach::LineUp defence = defense.PlaceUnits(f);
  RelocateUnits(f, attack.relocations);
  RelocateUnits(f, defence.relocations);

  data.GetBall(f)->PlaceInLineOfScrimmage(f);
  data.SetBallCarrier(f, attack.ballCarrier);
  data.SetBallSnapper(f, attack.ballSnapper);

  defense.AssignTargetToCBs(f, true);
  // The last down's target is dropped before the play type is worked out anew.
  offense.playTargetUnit = {};
  offense.UpdatePlayType(f);
  // A play that has been called keeps the display as it is.
  if (offense.forcedPlay == PlayType::None) {
    f.Raise<EventUpdatePlayTypeUI>(TeamNumber(offense.team), offense.playType);
  }
}

// On kick-offs and punts the offence receives the ball.
void GamePhaseSystem::SetupKickoff(Frame& f) {
  ZarnGameData& data = f.GetGameData();
  Announce(f, PlayPhaseMessage::Kickoff);
  data.GetBall(f)->PlaceInKickoffPosition(f);
  // Here the line follows the ball; in the other set-ups the ball is put on the line.
  PlaceLineOfScrimmage(f, data.GetBall(f)->transform.position.z);
  // The offence returns the kick, so it runs, while the kicking side has no play type of its own.
  data.GetOffenseCoach(f)->playType = PlayType::Run;
  data.GetDefenseCoach(f)->playType = PlayType::None;
  AddFreeUnits(f, *data.GetOffenseCoach(f), "kickoff_offense");
  AddFreeUnits(f, *data.GetDefenseCoach(f), "kickoff_defense");
  data.SetKickPassPosition(f);
}

void GamePhaseSystem::SetupPunt(Frame& f) {
  ZarnGameData& data = f.GetGameData();
  Announce(f, PlayPhaseMessage::Punt);
  PlaceLineOfScrimmage(f, data.currentState.nextLoSZPosition);
  data.GetBall(f)->PlaceInLineOfScrimmage(f);
  data.GetOffenseCoach(f)->playType = PlayType::Run;
  // The team that called the punt is the defence by now: StartCalledKick named its opponent as the
  // next offence.
  data.GetDefenseCoach(f)->playType = PlayType::Punt;
  AddFreeUnits(f, *data.GetOffenseCoach(f), "punt_offense");
  AddFreeUnits(f, *data.GetDefenseCoach(f), "punt_defense");
  data.SetKickPassPosition(f);
}

// The holder and the snapper take their parts as they come onto the field.
void GamePhaseSystem::SetupFieldGoal(Frame& f) {
  ZarnGameData& data = f.GetGameData();
  Announce(f, PlayPhaseMessage::Kick);
  PlaceLineOfScrimmage(f, data.currentState.nextLoSZPosition);
  data.GetBall(f)->PlaceInLineOfScrimmage(f);
  data.GetOffenseCoach(f)->playType = PlayType::Kick;
  AddFreeUnits(f, *data.GetOffenseCoach(f), "fieldGoal_offense");
  AddFreeUnits(f, *data.GetDefenseCoach(f), "fieldGoal_defense");
  // Asked for after the units have been added, since the cleaning has removed the last snapper.
  // Without one the ball stays on the line.
  if (ZarnUnit* snapper = data.GetBallSnapper(f)) data.GiveBallToUnit(f, snapper->Ref(), true);
}

}  // namespace Kalvon::ZarnVorda
