/*
 * Sets a match up in two steps that must keep their order. PrepareMatch finds the shared assets
 * and creates the clock, the match state and two teams with one user each. StartMatch then deals
 * the cards, settles configuration and clock, creates game data, ball and line of scrimmage,
 * shares out the sides and signals the start. The steps hand their results on through Globals, so
 * each helper relies on what was stored there before it; MayPlayWith likewise needs the match type
 * that PrepareMatch has found.
 */
#include "sim/rules/match_start.h"

#include <fmt/format.h>

#include "platform/simulation/log.h"
#include "sim/rules/deployment_area.h"
#include "sim/rules/game_params.h"
#include "sim/rules/match_type.h"
#include "sim/schema/frame.h"
#include "sim/schema/runtime_player.h"
#include "sim/units/card_asset.h"

namespace Kalvon::ZarnVorda {
namespace {

// A name that is not in the database gives a reference with id 0 and no error here. T is taken on
// the caller's word, as just the id is copied.
template <class T>
AssetRef<T> Named(std::string_view guid) {
  const Asset* asset = AssetDatabase::Find(guid);
  return {asset ? asset->id : 0};
}

void FindAssets(Globals& globals) {
  globals.gameParams = Named<GameParams>("GameParams");
  globals.playField = Named<PlayField>("Playfield");
  globals.matchTypeData = Named<MatchTypeData>("matchType_data");
  globals.matchTypesRulesData = Named<MatchTypesRulesData>("match_types_rules");
  globals.constants = Named<ConstantsData>("constants_data");
  globals.levelFactorData = Named<LevelFactorData>("levelFactor_data");
  globals.archetypesData = Named<ArchetypesData>("archetypes_data");
  globals.randomness = Named<RandomnessData>("randomness_data");
  globals.runnerData = Named<RunnerData>("runner_data");
  globals.fieldAreasData = Named<FieldAreasData>("fieldAreas_data");
  globals.freeUnitsData = Named<FreeUnitsData>("freeUnits_data");
  globals.struggleTypeData = Named<StruggleTypeData>("struggleType_data");
  globals.blockStruggleData = Named<BlockStruggleData>("blockStruggle_data");
  globals.behaviours = Named<AssetTypesDictionary>("behaviours");
  globals.positions = Named<AssetTypesDictionary>("positions");
}

void GiveDeploymentArea(Frame& f, User& user) {
  BaseDeploymentArea& area = *f.Create<BaseDeploymentArea>();
  area.Init(f, AssetDatabase::Find<DeploymentArea>("RectDeploymentArea"), f.Globals().playField, user);
  user.deploymentArea = area.Ref();
}

void DealCards(Frame& f, User& user, const RuntimePlayer& player) {
  const GameParams& rules = *f.Globals().gameParams;
  std::vector<AssetRef<CardData>> deck;
  for (const auto& card : player.deck) {
    deck.push_back(RefToAsset<CardData>(AssetDatabase::Find<ZarnCardAsset>(card.value_or(""))));
    if (!deck.back().Get()) SimulationLog().Error(fmt::format("There is no card {} to deal", card.value_or("")));
  }

  int cards = static_cast<int>(deck.size());
  // At least one hand, and never more than the user has places for.
  int hands = std::clamp<int>(rules.subDecksInDeck, 1, user.subDecks.Size());
  // With a handLength of 4, 16 cards in 2 hands leave 8 each, so both stay. With 8 cards there
  // would be 4 each, none behind the hand, so one hand gets all 8.
  if (cards / hands <= rules.handLength) hands = 1;  // a hand needs cards behind it that refill it
  // Hands take neighbouring ranges of equal size from the deck: 16 cards in 2 hands give 0 to 7
  // and 8 to 15. What the division or the limit of 8 leaves over falls in no range, as the last
  // card of 17.
  int size = std::min(cards / hands, 8);
  for (int i = 0; i < hands; ++i) {
    CardsHand& hand = *f.Create<CardsHand>();
    hand.Init(f, deck, i * size, size, rules.handLength, rules.shuffleCards);
    user.subDecks[i] = hand.Ref();
  }
  user.SetActiveSubDeck(f, 0);
}

// Online nobody brings rules of his own: of what player 0 has sent, only what is shown counts.
DebugConfigFields MatchConfiguration(const RuntimePlayer& firstPlayer, bool online) {
  if (!firstPlayer.debugAttributes) return {};
  const DebugConfigFields& sent = firstPlayer.debugAttributes->fields;
  if (!online) return sent;

  // Starts from the defaults and copies field by field, so a new field has no effect online until
  // it is listed here. enableLogging, for one, keeps its default.
  DebugConfigFields config;
  config.unitSize = sent.unitSize;
  config.hideDecisionUI = sent.hideDecisionUI;
  config.showDiceRolls = sent.showDiceRolls;
  config.showArchetypeLabels = sent.showArchetypeLabels;
  config.hideOnFieldLabels = sent.hideOnFieldLabels;
  config.hideOnFieldGameplayEffects = sent.hideOnFieldGameplayEffects;
  config.displayPlaytypeOnField = sent.displayPlaytypeOnField;
  config.showEnemyTeamUnderlays = sent.showEnemyTeamUnderlays;
  config.showAfus = sent.showAfus;
  config.showUnderlaysAllPresnap = sent.showUnderlaysAllPresnap;
  return config;
}

void SetClock(Frame& f) {
  DebugConfigFields& config = f.GetDebugConfig()->fields;
  const int startTime = f.Globals().matchTypeData->startTime;
  // From here on matchTimeOverride holds the full length of the match, even if nobody has set one;
  // StartMatch reads it again to judge the half.
  if (config.matchTimeOverride <= 0) config.matchTimeOverride = f.Globals().gameParams->duration;
  Timer& clock = *f.GetTimer();
  // A start time of the match type goes before the full length, so a match can begin in the
  // middle.
  clock.value = startTime > 0 ? FP(startTime) : config.matchTimeOverride;
  clock.SetPause(true);
}

int FirstOffense(Frame& f) {
  const MatchTypeData& matchType = *f.Globals().matchTypeData;
  // The match type decides first, then the configuration, and chance when neither names a side.
  // The argument of value_or is evaluated in any case, so the configuration must exist before this
  // is called.
  switch (matchType.team0InitialPossession.value_or(f.GetDebugConfig()->fields.possessionStart)) {
    case PossessionStart::Offense:
      return 0;
    case PossessionStart::Defense:
      return 1;
    default:
      return f.RNG().NextInt(0, 2);
  }
}

void MakeSides(Frame& f, ZarnGameData& data) {
  EntityRefOf<Coach> coaches[] = {f.Create<Coach>()->Ref(), f.Create<Coach>()->Ref()};
  const MatchTypeData& matchType = *f.Globals().matchTypeData;
  int offense = FirstOffense(f);
  // Two orders meet here: teamsData goes by side with the offense first, coaches by team number.
  // If team 1 starts on offense, side 0 gets team 1, its coach and EndZone1, and side 1 gets team
  // 0 and EndZone0. The end zone thus follows the team, the starting score the side.
  for (int side = 0; side < data.TeamsDataSize; ++side) {
    int teamIdx = side == 0 ? offense : 1 - offense;
    Team& team = f.GetTeam(teamIdx);
    Coach& coach = *f.Get(coaches[teamIdx]);
    team.score = side == 0 ? matchType.offenseStartScore : matchType.defenseStartScore;
    coach.team = team.Ref();
    coach.isTeam1 = teamIdx == 0;
    coach.isPlayingOffense = side == 0;

    TeamGameData& sideData = data.teamsData[side];
    sideData.team = team.Ref();
    sideData.coach = coach.Ref();
    sideData.endZone = teamIdx == 0 ? EndZone::EndZone0 : EndZone::EndZone1;
  }
  data.currentState.firstHalfOffense = data.teamsData[0].team;
}

}  // namespace

void PrepareMatch(Frame& f) {
  Globals& globals = f.Globals();
  FindAssets(globals);
  globals.manaRegeneration = globals.gameParams->manaRegeneration;

  Timer& clock = *f.Create<Timer>();
  // Holds until SetClock puts in the time the match really starts with.
  clock.value = globals.gameParams->duration;
  clock.behavior = Named<TimerBehavior>("defaultTimerBehavior");
  globals.timer = clock.Ref();
  globals.matchState = f.Create<ZarnMatchState>()->Ref();

  // The users must exist before any player's data is used, because StartMatch looks them up by
  // number instead of creating them.
  for (int i = 0; i < 2; ++i) {
    Team& team = *f.Create<Team>();
    User& user = *f.Create<User>();
    user.team = team.Ref();
    user.manaBar.behavior = Named<ManaBehavior>("defaultManaBehavior");
    team.members[team.membersCount++] = user.Ref();
  }
}

bool MayPlayWith(Frame& f, const RuntimePlayer& player) {
  const MatchTypeData& matchType = *f.Globals().matchTypeData;
  if (!matchType.online) return true;
  std::vector<std::string_view> names;
  for (const auto& guid : player.deck) {
    const ZarnCardAsset* card = AssetDatabase::Find<ZarnCardAsset>(guid.value_or(""));
    // Cards count as the same by name, not by guid, so two entries with different guids and one
    // name are refused.
    if (!card || card->IsFreeUnit() || std::ranges::count(names, card->name) > 0) return false;
    // A highest level of 0 means no limit.
    if (matchType.highestCardLevel != 0 && card->level > matchType.highestCardLevel) return false;
    names.push_back(card->name);
  }
  return true;
}

void StartMatch(Frame& f, std::span<const RuntimePlayer> players) {
  Globals& globals = f.Globals();
  const MatchTypeData& matchType = *globals.matchTypeData;
  for (std::size_t i = 0; i < players.size(); ++i) {
    // The place in the span is the user's number, so the order of the players matters.
    User& user = f.GetUser(static_cast<std::int32_t>(i));
    user.manaBar.Start(f);
    user.experienceLevel = players[i].experienceLevel;
    DealCards(f, user, players[i]);
    GiveDeploymentArea(f, user);
  }

  DebugConfig& config = *f.Create<DebugConfig>();
  // Player 0 speaks for the whole match, so the span must hold at least one player.
  config.fields = MatchConfiguration(players[0], matchType.online);
  globals.debugConfig = config.Ref();
  globals.unlimitedEnergy = players[0].debug.enableUnlimitedEnergy && !matchType.online;
  // Needs the configuration stored in Globals above, and MakeSides needs it as well.
  SetClock(f);

  ZarnGameData& data = *f.Create<ZarnGameData>();
  globals.gameData = data.Ref();
  data.matchData = Named<ZarnMatchData>("zarn_match_data");
  data.animationData = Named<ZarnAnimationData>("zarn_anim_data");
  Ball& ball = *f.Create<Ball>();
  ball.prefab.current = Named<EntityPrototype>("ball");
  data.ball = ball.Ref();
  ScrimmageLine& line = *f.Create<ScrimmageLine>();
  line.prefab.current = Named<EntityPrototype>("scrimmage_line");
  data.lineOfScrimmage = line.Ref();
  MakeSides(f, data);

  // A match that starts with half its time or less counts the half as reached: of 240, a start at
  // 120 does, at 121 it does not. SetClock has already filled in the length that is halved here.
  data.currentState.halfTimeActivated = f.GetTimer()->value <= config.fields.matchTimeOverride * FP_0_50;
  // Comes last, so that the systems it reaches find sides, ball and clock in place.
  f.Signal(&MatchSystem::OnMatchStarted);
}

}  // namespace Kalvon::ZarnVorda
