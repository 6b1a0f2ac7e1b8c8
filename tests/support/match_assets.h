#pragma once
// The assets of a match of the shipped game data: those that the match's host makes.

#include <memory>
#include <string>
#include <vector>

#include "platform/base/json_folder.h"
#include "sim/behaviours/animation_data.h"
#include "sim/behaviours/archetypes_data.h"
#include "sim/behaviours/behaviours.h"
#include "sim/behaviours/grid_search.h"
#include "sim/behaviours/odds.h"
#include "sim/behaviours/runner_data.h"
#include "sim/behaviours/struggle_data.h"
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
#include "sim/units/card_asset.h"
#include "sim/units/entity_physics.h"
#include "sim/units/play_field.h"
#include "sim/units/special_ability.h"
#include "sim/units/user.h"

namespace Kalvon::ZarnVorda {

// A test of the rules moves the units itself: they have no positions and behaviours then, and stand still.
enum class Units { Think, StandStill };

class MatchAssets {
 public:
  // The match type's row may be changed before the assets are made of it.
  using Change = std::function<void(base::Value& matchType)>;

  explicit MatchAssets(Units units = Units::Think, std::string_view matchTypeId = "localTraining",
                       const Change& change = {}) {
    const base::Value& data = GameData();
    base::Value matchType = RowOf(data["matchTypes"], "id", matchTypeId).Clone();
    if (change) change(matchType);
    auto number = [&](std::string_view key) { return matchType[key].As<int>().value(); };

    const base::Value& field = matchType["matchData"];
    Add("Playfield", std::make_shared<PlayField>(*field["gridRows"].As<int>(), *field["gridColumns"].As<int>(),
                                                 *field["gridCellSize"].As<int>()));
    auto& params = Add("GameParams", std::make_shared<GameParams>());
    params.startGameMana = static_cast<std::uint8_t>(number("startMana"));
    params.maxMana = static_cast<std::uint8_t>(number("maxMana"));
    params.handLength = static_cast<std::uint8_t>(number("handLength"));
    params.subDecksInDeck = 2;
    params.manaRegeneration = number("manaRegeneration");
    params.duration = number("duration");
    params.playField.guid = "Playfield";
    params.unitGhostTime = FP_0_50;

    Add("match_types_rules", std::make_shared<MatchTypesRulesData>(data, std::string(matchTypeId)));
    Add("zarn_match_data", std::make_shared<ZarnMatchData>());
    Add("matchType_data", std::make_shared<MatchTypeData>(data, matchType));
    auto& constants = Add("constants_data", std::make_shared<ConstantsData>(data));
    Add("levelFactor_data", std::make_shared<LevelFactorData>(data));
    auto areas = std::make_shared<FieldAreasData>(data, constants, m_assets);
    Add("fieldAreas_data", areas);
    Add("freeUnits_data", std::make_shared<FreeUnitsData>(data));
    Add("archetypes_data", std::make_shared<ArchetypesData>(data));
    Add("struggleType_data", std::make_shared<StruggleTypeData>(data));
    Add("blockStruggle_data", std::make_shared<BlockStruggleData>(data));
    Add("randomness_data", std::make_shared<RandomnessData>());
    Add("runner_data", std::make_shared<RunnerData>(data));
    Add("grid_path", std::make_shared<PathGrid>());
    Add("zarn_anim_data", std::make_shared<ZarnAnimationData>()).Init(data["animationData"]);
    Add("entity_physics_config", std::make_shared<EntityPhysicsConfig>()).pushForce = FP_0_50;

    Add("action_playerdeploycompleted", std::make_shared<UnitDeployCompletedAction>());
    Add("action_unitghostcomplete", std::make_shared<UnitOnCompleteGhost>());
    Add("action_oncompletetransfer", std::make_shared<OnCompleteTransferAction>());
    Add("FullScreenDeploymentData", std::make_shared<FullScreenDeploymentArea>());
    Add("VerticalDeploymentArea", std::make_shared<VerticalDeploymentArea>());
    Add("RectDeploymentArea", std::make_shared<RectDeploymentArea>());
    Add("defaultTimerBehavior", std::make_shared<TimerBehavior>());
    Add("defaultManaBehavior", std::make_shared<ManaBehavior>());
    for (const char* prototype : {"ball", "scrimmage_line", "deploy_clock"}) {
      Add(prototype, std::make_shared<EntityPrototype>());
    }

    auto& behaviours = Add("behaviours", std::make_shared<AssetTypesDictionary>());
    auto& positions = Add("positions", std::make_shared<AssetTypesDictionary>());
    if (units == Units::Think) {
      MakeBehaviours(behaviours, Behaviours{});
      for (const auto& position : CreatePositions()) {
        positions.AddType(position.get());
        m_assets.push_back(position);
      }
    }
    Append(CreateCards(data));
    Append(CreateBuffs(data));
    Append(CreateSpecialAbilities(data));
    AssetDatabase::Init(m_assets);
  }
  ~MatchAssets() { AssetDatabase::Dispose(); }

  // Rows that only one test needs.
  void Add(const std::vector<std::shared_ptr<Asset>>& more) {
    Append(more);
    AssetDatabase::Init(m_assets);
  }

  // The first card of a role that players can hold, and the first one of an archetype.
  static const ZarnCardAsset& CardOf(ZarnPosition role) {
    return FirstCard(
        [&](const ZarnCardAsset& card) { return !card.IsFreeUnit() && card.GetUnitAttributes()->Role() == role; });
  }
  static const ZarnCardAsset& CardOf(std::string_view archetype) {
    return FirstCard([&](const ZarnCardAsset& card) { return card.GetUnitAttributes()->Archetype() == archetype; });
  }

  // Eight cards for the defence, then eight for the offence: two of each common role.
  static std::vector<std::optional<std::string>> Deck() {
    using enum ZarnPosition;
    std::vector<std::optional<std::string>> deck;
    for (ZarnPosition role :
         {DCornerback, DLine, DMiddleLinebacker, DSafety, OQuarterback, ORunningBack, OWideReceiver, OLine}) {
      const std::string& first = CardOf(role).guid;
      deck.push_back(first);
      deck.push_back(FirstCard([&](const ZarnCardAsset& card) {
                       return !card.IsFreeUnit() && card.guid != first && card.GetUnitAttributes()->Role() == role;
                     }).guid);
    }
    return deck;
  }

  static const base::Value& GameData() {
    static const base::Value data = base::ReadJsonFolder(DATA_FOLDER "/gamedata");
    return data;
  }

  static const base::Value& RowOf(const base::Value& rows, std::string_view key, std::string_view value) {
    for (const base::Value& row : rows.Items()) {
      if (row[key].As<std::string_view>() == value) return row;
    }
    throw std::invalid_argument("no row " + std::string(value));
  }

 private:
  template <class Fits>
  static const ZarnCardAsset& FirstCard(Fits fits) {
    for (std::int32_t id = 1; const Asset* asset = AssetDatabase::Find(id); ++id) {
      if (!asset->Is(ZarnCardAsset::Class)) continue;
      const auto& card = static_cast<const ZarnCardAsset&>(*asset);
      if (fits(card)) return card;
    }
    throw std::invalid_argument("no such card");
  }

  template <class T>
  T& Add(std::string guid, std::shared_ptr<T> asset) {
    asset->guid = std::move(guid);
    m_assets.push_back(asset);
    return *asset;
  }

  template <class... B>
  void MakeBehaviours(AssetTypesDictionary& dictionary, TypeList<B...>) {
    (dictionary.AddType(&Add(std::string(B::Class.name), std::make_shared<B>())), ...);
  }

  void Append(const std::vector<std::shared_ptr<Asset>>& assets) {
    m_assets.insert(m_assets.end(), assets.begin(), assets.end());
  }

  std::vector<std::shared_ptr<Asset>> m_assets{nullptr};
};

}  // namespace Kalvon::ZarnVorda
