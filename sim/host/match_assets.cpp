/*
 * Builds the full list of assets that a match's database is filled with. Each helper appends its
 * share to one growing vector: first the logic that is the same for every match, then what the
 * setup decides, then the sheets and cards from the game data. Assets refer to one another by
 * guid, so a reference may be written before its target is added. Only at the end is the list
 * sorted, which makes the order of the helpers irrelevant to the final numbers.
 */
#include "sim/host/match_assets.h"

#include <fmt/format.h>

#include <set>

#include "platform/simulation/log.h"
#include "platform/simulation/simulation_config.h"
#include "sdk/gamedata/match_types.h"
#include "sim/behaviours/animation_data.h"
#include "sim/behaviours/archetypes_data.h"
#include "sim/behaviours/behaviours.h"
#include "sim/behaviours/grid_search.h"
#include "sim/behaviours/odds.h"
#include "sim/behaviours/runner_data.h"
#include "sim/behaviours/struggle_data.h"
#include "sim/host/card_template.h"
#include "sim/positions/position_registry.h"
#include "sim/rules/constants_data.h"
#include "sim/rules/deployment_area.h"
#include "sim/rules/field_areas.h"
#include "sim/rules/free_units_data.h"
#include "sim/rules/game_action.h"
#include "sim/rules/game_params.h"
#include "sim/rules/match_data.h"
#include "sim/rules/match_type.h"
#include "sim/units/buff_asset.h"
#include "sim/units/entity_physics.h"
#include "sim/units/play_field.h"
#include "sim/units/special_ability.h"
#include "sim/units/user.h"

namespace Kalvon::ZarnVorda {
namespace {

using base::Value;
using SDK::MatchSetup;
using Assets = std::vector<std::shared_ptr<Asset>>;

// The returned reference stays valid while the list grows, because the vector moves its shared
// pointers and not the assets. The guid is set after construction, so a constructor can't read its
// own.
template <class T, class... A>
T& Add(Assets& assets, std::string guid, A&&... arguments) {
  auto asset = std::make_shared<T>(std::forward<A>(arguments)...);
  asset->guid = std::move(guid);
  assets.push_back(asset);
  return *asset;
}

void Append(Assets& assets, const Assets& more) { assets.insert(assets.end(), more.begin(), more.end()); }

// ---- What every match has

template <class... B>
void AddBehaviours(Assets& assets, TypeList<B...>) {
  // The dictionary is filled while its entries are being added behind it. It gets plain pointers,
  // and the list keeps the assets alive.
  auto& dictionary = Add<AssetTypesDictionary>(assets, "behaviours");
  (dictionary.AddType(&Add<B>(assets, std::string(B::Class.name))), ...);
}

void AddPositions(Assets& assets) {
  auto& dictionary = Add<AssetTypesDictionary>(assets, "positions");
  for (const auto& position : CreatePositions()) {
    dictionary.AddType(position.get());
    assets.push_back(position);
  }
}

// Only units without a layer of their own collide.
void AddPhysics(Assets& assets) {
  constexpr std::size_t LayerCount = 32;
  // The config names its default material and agent by guid only. The two assets are added below
  // under the same strings, and both places have to change together.
  auto& config = Add<simulation::SimulationConfig>(assets, "SimulationConfig");
  config.deltaTimeType = simulation::SimulationUpdateTime::EngineUnscaledDeltaTime;
  config.physics = std::make_unique<simulation::SimulationConfigPhysics>();
  config.physics->defaultPhysicsMaterial.guid = "$DEFAULT_PHYSICS_MATERIAL";
  config.physics->layers.resize(LayerCount);
  config.physics->layers[0] = "Default";
  // Only entry 0 is set; the other 31 keep the default that resize gives them, and with it their
  // layers stay out of collisions.
  config.physics->layerMatrix.resize(LayerCount);
  config.physics->layerMatrix[0] = 1;
  config.navMeshAgent = std::make_unique<simulation::SimulationConfigNavMeshAgent>();
  config.navMeshAgent->defaultNavMeshAgent.guid = "$DEFAULT_NAVMESH_AGENT";

  Add<simulation::PhysicsMaterial>(assets, "$DEFAULT_PHYSICS_MATERIAL");
  Add<simulation::NavMeshAgentConfig>(assets, "$DEFAULT_NAVMESH_AGENT");
  Add<EntityPhysicsConfig>(assets, "entity_physics_config").pushForce = FP_0_50;
}

void AddStatelessLogic(Assets& assets) {
  Add<UnitDeployCompletedAction>(assets, "action_playerdeploycompleted");
  Add<UnitOnCompleteGhost>(assets, "action_unitghostcomplete");
  Add<OnCompleteTransferAction>(assets, "action_oncompletetransfer");
  Add<FullScreenDeploymentArea>(assets, "FullScreenDeploymentData");
  Add<VerticalDeploymentArea>(assets, "VerticalDeploymentArea");
  Add<RectDeploymentArea>(assets, "RectDeploymentArea");
  Add<ManaBehavior>(assets, "defaultManaBehavior");
  Add<TimerBehavior>(assets, "defaultTimerBehavior");
  Add<RandomnessData>(assets, "randomness_data");
  Add<PathGrid>(assets, "grid_path");
}

// ---- What the match's setup says

void AddField(Assets& assets, const MatchSetup& setup) {
  const SDK::PlayFieldSetup& field = setup.playFieldSetup;
  Add<PlayField>(assets, "Playfield", field.rows, field.columns, field.nodeSize);
  auto& map = Add<simulation::Map>(assets, "Map");
  // The map has a single size for both directions, so it takes the longer side: 20 rows and 50
  // columns give 50. The node size is the play field's own, which keeps the two grids in step.
  map.gridSize = std::max(field.rows, field.columns);
  map.gridNodeSize = field.nodeSize;
  map.scene = "Match";
}

void AddGameParams(Assets& assets, const Value& titleData, const MatchSetup& setup) {
  constexpr std::uint8_t DefenceAndOffence = 2;
  std::int32_t ghostTime = 0;
  base::TryGetInt(titleData["generalParameters"], "UnitGhostTime", ghostTime, base::EOnNotFound::Warning, 500);

  auto& params = Add<GameParams>(assets, "GameParams");
  // These setup values are narrowed to one byte, so they have to lie between 0 and 255.
  params.startGameMana = static_cast<std::uint8_t>(setup.startMana);
  params.maxMana = static_cast<std::uint8_t>(setup.maxMana);
  params.handLength = static_cast<std::uint8_t>(setup.handLength);
  params.subDecksInDeck = DefenceAndOffence;
  params.manaRegeneration = setup.manaRegeneration;
  params.duration = setup.duration;
  params.shuffleCards = setup.shuffleCards;
  // Has to match the guid that AddField gives the play field.
  params.playField.guid = "Playfield";
  // The sheet counts in thousandths. Converting to FP before dividing keeps the fraction: 500
  // becomes 0.5, where whole numbers would give 0.
  params.unitGhostTime = FP(ghostTime) / 1000;
}

void AddMatchRules(Assets& assets, const Value& titleData, const MatchSetup& setup) {
  const auto& rules = Add<MatchTypesRulesData>(assets, "match_types_rules", titleData, setup.id);
  auto& match = Add<ZarnMatchData>(assets, "zarn_match_data");
  // Not every match type has this rule. Without it the match data keep their own default number of
  // downs.
  if (const auto* downs = rules.GetRule<DownsToChangePossessionRule>()) {
    match.downsToChangePossession = downs->numberOfDowns;
  }
  match.fixedCardLevel = setup.fixedCardLevel;
  // The tutorials are known by their setup id alone, spelled exactly so. For other ids both flags
  // are false.
  match.isTutorialOffensiveMatch = setup.id == "tutorialOffense";
  match.isTutorialDefensiveMatch = setup.id == "tutorialDefense";
  Add<MatchTypeData>(assets, "matchType_data", titleData, setup.sourceData);
}

// ---- What the game data say

void AddSheets(Assets& assets, const Value& titleData) {
  Value animations;
  base::TryGetList(titleData, "animationData", animations, base::EOnNotFound::LogError);
  Add<ZarnAnimationData>(assets, "zarn_anim_data").Init(animations);
  Add<ArchetypesData>(assets, "archetypes_data", titleData);
  // Has to be built before the field areas, whose constructor reads it.
  const auto& constants = Add<ConstantsData>(assets, "constants_data", titleData);
  Add<LevelFactorData>(assets, "levelFactor_data", titleData);
  // The constructor gets the list as it stands at this point, because the new asset is appended
  // only after it has been built.
  Add<FieldAreasData>(assets, "fieldAreas_data", titleData, constants, assets);
  Add<FreeUnitsData>(assets, "freeUnits_data", titleData);
  Add<StruggleTypeData>(assets, "struggleType_data", titleData);
  Add<BlockStruggleData>(assets, "blockStruggle_data", titleData);
  Add<RunnerData>(assets, "runner_data", titleData);
  Append(assets, CreateBuffs(titleData));
  Append(assets, CreateSpecialAbilities(titleData));
}

void AddCards(Assets& assets, const SDK::CardDefinitions& cards) {
  // These three are there from the start, so they get a prototype even if no card names them. The
  // set merges repeats: two cards with the same assetId share one prototype, which keeps its guid
  // unique.
  std::set<std::string> prototypes = {"ball", "scrimmage_line", "deploy_clock"};
  for (const SDK::CardTemplate* card : cards.All()) {
    // The cast is to a reference, so a card of another type throws std::bad_cast instead of being
    // passed over.
    const std::shared_ptr<ZarnCardAsset> asset = CreateCardAsset(dynamic_cast<const ZarnCardTemplate&>(*card));
    assets.push_back(asset);
    for (const ZarnEntity& entity : asset->entities) {
      // An entity without an assetId is logged and gets no prototype. Its card is on the list
      // already and stays there.
      if (entity.assetId.empty()) {
        SimulationLog().Error(fmt::format("Visual Asset ID for card {} is null!", asset->guid));
      } else {
        prototypes.insert(entity.assetId);
      }
    }
  }
  for (const std::string& prototype : prototypes) Add<EntityPrototype>(assets, prototype);
}

}  // namespace

std::vector<std::shared_ptr<Asset>> CreateMatchAssets(const Value& titleData, const SDK::CardDefinitions& cards,
                                                      const MatchSetup& setup) {
  Assets assets;
  AddBehaviours(assets, Behaviours{});
  AddPositions(assets);
  AddPhysics(assets);
  AddStatelessLogic(assets);
  AddField(assets, setup);
  AddGameParams(assets, titleData, setup);
  AddMatchRules(assets, titleData, setup);
  AddSheets(assets, titleData);
  AddCards(assets, cards);

  // The place in the list becomes the asset's number. Strings compare byte by byte, whatever the
  // device's language, so equal guids on two devices give equal numbers. The sort isn't stable, so
  // two assets must not share a guid.
  std::ranges::sort(assets, {}, [](const auto& asset) -> const std::string& { return asset->guid; });
  // The empty place 0 moves the first asset to number 1. It goes in after the sort, which reads
  // the guid through each pointer and couldn't take a null.
  assets.insert(assets.begin(), nullptr);
  return assets;
}

}  // namespace Kalvon::ZarnVorda
