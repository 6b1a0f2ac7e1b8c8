/*
 * Takes a card from the hand to units on the field. QueuePlayAction just records the play as a
 * PlayCardAction with a delay, and the predicted mana counts such records as already paid. Play
 * creates one unit per entity that has attributes: it is filled in, registered with its team,
 * offered a place by the coach and set falling with timers. The steps in CreateZarnUnit build on
 * each other, since the unit's team and position are set before the coaches and the target
 * assignments work with it.
 */
#include "sim/units/card_asset.h"

#include <fmt/format.h>

#include "sim/rules/game_action.h"
#include "sim/rules/game_params.h"
#include "sim/rules/match_data.h"
#include "sim/rules/match_log.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {

// ---- Queueing

FP CardData::PlayDelay(Frame& f) { return f.Globals().gameParams->unitGhostTime; }

// With 7 in the bar and the user's queued cards costing 3 and 2, the result is 2; it can fall
// below 0. CanQueue adds half a point, so 3.5 is enough for a card of 4.
FP CardData::GetPredictedMana(Frame& f, const User& user) {
  FP mana = user.manaBar.value;
  for (const PlayCardAction& queued : f.All<PlayCardAction>()) {
    if (queued.user == user.Ref()) mana -= queued.card->manaCost;
  }
  return mana;
}

// A little energy may be missing: it comes while the card waits.
bool CardData::CanQueue(Frame& f, const User& user) const { return GetPredictedMana(f, user) + FP_0_50 >= manaCost; }

void CardData::QueuePlayAction(Frame& f, EntityRefOf<Team> team, User& user, FPVector2 position, std::uint8_t handIndex,
                               bool consumeMana) const {
  QLOG::Log(f, fmt::format("Card queued {} user {}", team.index, user.teamMemberIdx));
  auto tell = [&](PlayCardType type) {
    f.Raise<EventPlayCard>(handIndex, TeamNumber(team), user.teamMemberIdx, type, RefToAsset(this));
  };
  PlayCardAction* action = f.Create<PlayCardAction>();
  // Without an action nothing has been queued: the event says Invalid, and the card keeps its
  // selection in the hand.
  if (!action) return tell(PlayCardType::Invalid);

  action->delay = PlayDelay(f);
  action->position = position;
  action->handIndex = handIndex;
  action->consumeMana = consumeMana;
  action->team = team;
  action->user = user.Ref();
  action->card = this;
  tell(PlayCardType::Queue);
  CardsHand* hand = f.Get(user.cardsHand);
  // Only the queued card loses its selection; if another one is selected, it stays so.
  if (hand && hand->selectedCardIndex == handIndex) hand->selectedCardIndex = CardsHand::NoSelection;
}

// ---- The card's units

const ZarnEntity* ZarnCardAsset::GetEntity(int index) const {
  // The cast turns a negative index into a huge one, so one comparison covers both ends: -1 gives
  // null like an index past the last.
  return static_cast<std::size_t>(index) < entities.size() ? &entities[static_cast<std::size_t>(index)] : nullptr;
}

const UnitAttributes* ZarnCardAsset::GetUnitAttributes(int index) const {
  const ZarnEntity* entity = GetEntity(index);
  return entity && entity->attributes ? &*entity->attributes : nullptr;
}

bool ZarnCardAsset::IsFreeLineUnit() const {
  return name == ZarnGameData::DEFENSIVE_LINEMAN || name == ZarnGameData::OFFENSIVE_LINEMAN;
}

bool ZarnCardAsset::CanPlay(Frame& f, const User& user) const {
  ZarnGameData& data = f.GetGameData();
  if (!data.CanPlayCards()) return false;
  if (data.GetTeamGameData(user.team).GetUnitsCount() >= f.GetDebugConfig()->fields.maxUnitsPerTeam) return false;
  if (category == ZarnCardCategory::Both || data.currentState.switchTeamsDuringPlay) return true;
  // Two yes-or-no answers are compared: the offense may play offense cards, the other team those
  // that are not.
  return data.IsOffenseTeam(&user) == (category == ZarnCardCategory::Offense);
}

void ZarnCardAsset::Play(Frame& f, EntityRefOf<Team> team, User& user, FPVector2 position) const {
  for (int i = 0; const ZarnEntity* entity = GetEntity(i); ++i) {
    // A spell entity is skipped but keeps its number, so i stays the position in entities that the
    // unit stores as cardEntityIndex.
    if (entity->attributes) CreateZarnUnit(f, team, user, position + entity->deploymentPositionOffset, i);
  }
  // Raised after the loop, so all units of one card share an orderPlayed and the next card gets a
  // higher one.
  ++f.GetGameData().currentState.playerIncrementalIndex;
}

void ZarnCardAsset::CreateZarnUnit(Frame& f, EntityRefOf<Team> team, User& user, FPVector2 position, int index) const {
  ZarnUnit* created = f.Create<ZarnUnit>();
  if (!created) return Helpers::LogError(f, fmt::format("No room on the field for a unit of {}", guid));

  ZarnUnit& unit = *created;
  ZarnGameData& data = f.GetGameData();
  const GameState& state = data.currentState;
  // Not null, because Play creates units only for entities with attributes.
  const UnitAttributes& attributes = *GetUnitAttributes(index);
  static const AssetLink<EntityPhysicsConfig> physics{"entity_physics_config"};

  unit.cardData = this;
  unit.cardEntityIndex = static_cast<std::uint8_t>(index);
  unit.Init(f);
  // The field's second coordinate becomes z, with y as the height: (3, 5) turns into (3, 0, 5).
  unit.transform.position = unit.deploymentPosition = {position.x, 0, position.y};
  unit.movement.Init(attributes.GetBaseAttributeValue(UnitAttributeEnum::Speed, true), attributes.Acceleration());
  unit.entityPhysics.config = physics.Instance();
  unit.prefab.current = AssetDatabase::Find<EntityPrototype>(GetEntity(index)->assetId);
  unit.user = user.Ref();
  unit.team = team;
  unit.orderPlayed = state.playerIncrementalIndex;
  unit.createTime = f.Globals().simulationTime;
  unit.firstDown = true;
  unit.playedOnDown = state.downs;

  unit.AssignPosition(f);
  data.RegisterUnitInTeam(f, unit, team);
  unit.PutOnField(f);

  Coach& coach = *unit.GetCoach(f);
  // Comes before StartDeployment, which copies the unit's transform into the clock.
  PlaceInPlay(f, unit, coach);
  StartDeployment(f, unit, coach);

  data.AssignPlayersTargets(f);
  data.GetOffenseCoach(f)->AssignRunningBacksSides(f);
  if (attributes.Role() == ZarnPosition::DCornerback) {
    data.GetDefenseCoach(f)->AssignTargetToCB(f, unit);
  } else if (attributes.Role() == ZarnPosition::OWideReceiver || attributes.Role() == ZarnPosition::ORunningBack) {
    data.OnDeployReceiver(f, unit);
  }
  coach.lastPlayedUnit = unit.Ref();
  coach.SetForcedPlayTypeOnDeploy(f, unit);

  const bool beforePlay = state.gamePhase == GamePhase::DeadBall || state.gamePhase == GamePhase::PreSnap;
  // Testing for index 0 books the price once per card: one that costs 3 and brings two units adds
  // 3, not 6.
  if (beforePlay && index == 0 && !IsFreeUnit()) {
    data.GetTeamGameData(team).membersSpentMana[user.teamMemberIdx] += manaCost;
  }
  if (!attributes.SpecialAbility().empty()) {
    unit.specialAbilityManager.AddSpecialAbility(f, attributes.SpecialAbility());
  }
}

// A unit that comes before the snap takes a place in the formation.
void ZarnCardAsset::PlaceInPlay(Frame& f, ZarnUnit& unit, Coach& coach) const {
  ZarnGameData& data = f.GetGameData();
  const bool fieldGoal = data.OnFieldGoal();
  // For a field goal the first free lineman becomes the snapper; once there is one, later linemen
  // do not replace him.
  if (fieldGoal && IsFreeLineUnit() && !data.GetBallSnapper(f)) {
    data.SetBallSnapper(f, &unit);
  } else if (fieldGoal && unit.IsHolder()) {
    data.SetBallCarrier(f, &unit);
  }

  if (coach.GetCardUnitPlayType(f) != CardUnitPlay::Relocate) return;
  if (fieldGoal || IsFreeUnit() || f.GetDebugConfig()->fields.relocateUnits ||
      coach.CanReplaceBallCarrier(f, unit.GetAttributes()->Role(), true)) {
    coach.SetPlayerInArea(f, unit, !fieldGoal, !fieldGoal, IsFreeUnit());
  }
}

// The unit falls onto the field; during a play that takes longer, and a clock shows how long.
void ZarnCardAsset::StartDeployment(Frame& f, ZarnUnit& unit, const Coach& coach) const {
  static const AssetLink<GameAction> landed{"action_playerdeploycompleted"}, ghostComplete{"action_unitghostcomplete"};
  static const AssetLink<EntityPrototype> clock{"deploy_clock"};
  const ZarnGameData& data = f.GetGameData();
  const FP fallTime = data.matchData->unitDeployFallTime;

  ZarnDeployTimer* deployTimer = nullptr;
  if (coach.GetCardUnitPlayType(f) == CardUnitPlay::Deploy) deployTimer = f.Create<ZarnDeployTimer>();
  // Without a clock, whether the play type needs none or none could be created, a plain timer runs
  // the same landing action.
  if (deployTimer) {
    deployTimer->transform = unit.transform;
    deployTimer->prefab.current = clock.Instance();
    deployTimer->timer.action = landed.Instance();
    deployTimer->timer.Init(ZarnEntity::DeploymentTime, unit.Ref(), false, false);
    f.Raise<EventShowDeploymentClock>(deployTimer->Ref());
  } else {
    StartTimer(f, fallTime, unit.Ref(), RefToAsset(landed.Instance()));
  }
  // Runs after fallTime even when the landing above waits for DeploymentTime.
  if (!data.OnFieldGoal()) StartTimer(f, fallTime, unit.Ref(), RefToAsset(ghostComplete.Instance()));
}

}  // namespace Kalvon::ZarnVorda
