#pragma once
// A match of the shipped game data, in which a test puts the units on the field
// itself, lets single rules or whole ticks act on them, and looks at the
// outcome. Team 0 attacks towards growing Z and has the ball.

#include <memory>
#include <vector>

#include "platform/base/json_folder.h"
#include "sim/behaviours/animation_data.h"
#include "sim/behaviours/archetypes_data.h"
#include "sim/behaviours/behaviours.h"
#include "sim/behaviours/odds.h"
#include "sim/positions/position_registry.h"
#include "sim/rules/constants_data.h"
#include "sim/rules/deployment_area.h"
#include "sim/rules/field_areas.h"
#include "sim/rules/free_units_data.h"
#include "sim/rules/game_params.h"
#include "sim/rules/match_data.h"
#include "sim/rules/match_start.h"
#include "sim/rules/match_type.h"
#include "sim/schema/frame.h"
#include "sim/schema/runtime_player.h"
#include "sim/units/card_asset.h"
#include "sim/units/play_field.h"

namespace Kalvon::ZarnVorda {

class MatchScene {
 public:
  MatchScene() {
    MakeAssets();
    f.Start(1, 16, 2);
    std::vector<RuntimePlayer> players(2);
    players[0].debugAttributes.emplace();
    players[0].debugAttributes->fields.possessionStart = PossessionStart::Offense;
    StartMatch(f, players);
    f.Globals().matchStarted = true;
    Game().canUpdateSystems = true;
    Game().currentState.mainPhase = GamePhase::Snap;
    SetPhase(GamePhase::PlayResolution);
    f.Reset();
  }
  ~MatchScene() { AssetDatabase::Dispose(); }

  Frame f;

  ZarnGameData& Game() { return f.GetGameData(); }
  void SetPhase(GamePhase phase) { Game().currentState.gamePhase = phase; }

  // A landed unit of the first card with this archetype.
  ZarnUnit& AddUnit(int team, std::string_view archetype, FPVector2 position) {
    ZarnUnit& unit = *f.Create<ZarnUnit>();
    unit.cardData = CardOf(archetype);
    unit.Init(f);
    unit.transform = {{position.x, 0, position.y}, LookRotation({0, 1})};
    const UnitAttributes& attributes = *unit.GetAttributes();
    unit.movement.Init(attributes.GetBaseAttributeValue(UnitAttributeEnum::Speed), attributes.Acceleration());
    unit.entityPhysics.config = AssetDatabase::Find<EntityPhysicsConfig>("entity_physics_config");
    unit.team = f.GetTeam(team).Ref();
    unit.AssignPosition(f);
    Game().RegisterUnitInTeam(f, unit, unit.team);
    unit.PutOnField(f);
    unit.deployed = true;
    return unit;
  }

  // The events of one type since the last tick, the oldest first.
  template <class E>
  std::vector<const E*> Events() {
    std::vector<const E*> events;
    for (const EventBase* event = f.NewestEvent(); event; event = event->tail) {
      if (event->Id() == E::TypeId) events.insert(events.begin(), static_cast<const E*>(event));
    }
    return events;
  }

 private:
  static const base::Value& GameData() {
    static const base::Value data = base::ReadJsonFolder(DATA_FOLDER "/gamedata");
    return data;
  }

  template <class T>
  T& Add(std::string guid, std::shared_ptr<T> asset) {
    asset->guid = std::move(guid);
    m_assets.push_back(asset);
    return *asset;
  }

  void MakeAssets() {
    const base::Value& data = GameData();
    const base::Value& matchType = data["matchTypes"].Items().front();

    Add("Playfield", std::make_shared<PlayField>(26, 14, 1));
    Add("GameParams", std::make_shared<GameParams>()).playField.guid = "Playfield";
    Add("zarn_match_data", std::make_shared<ZarnMatchData>());
    const ConstantsData& constants = Add("constants_data", std::make_shared<ConstantsData>(data));
    Add("fieldAreas_data", std::make_shared<FieldAreasData>(data, constants, m_assets));
    Add("freeUnits_data", std::make_shared<FreeUnitsData>(data));
    Add("matchType_data", std::make_shared<MatchTypeData>(data, matchType));
    Add("match_types_rules", std::make_shared<MatchTypesRulesData>(data, matchType["id"].As<std::string>().value()));
    Add("levelFactor_data", std::make_shared<LevelFactorData>(data));
    Add("archetypes_data", std::make_shared<ArchetypesData>(data));
    Add("randomness_data", std::make_shared<RandomnessData>());
    Add("zarn_anim_data", std::make_shared<ZarnAnimationData>()).Init(data["animationData"]);
    Add("entity_physics_config", std::make_shared<EntityPhysicsConfig>()).pushForce = 1;

    Add("RectDeploymentArea", std::make_shared<RectDeploymentArea>());

    MakeBehaviours(Add("behaviours", std::make_shared<AssetTypesDictionary>()), Behaviours{});
    auto& positions = Add("positions", std::make_shared<AssetTypesDictionary>());
    for (const auto& position : CreatePositions()) {
      positions.AddType(position.get());
      m_assets.push_back(position);
    }

    for (const base::Value& row : data["units"].Items()) {
      auto& card = Add(*row["name"].As<std::string>() + "_1", std::make_shared<ZarnCardAsset>());
      card.name = card.fullName = *row["name"].As<std::string>();
      card.entities.emplace_back().attributes.emplace(row, LevelGrowth::Read(data["generalParameters"]), 1);
      m_cards.push_back(&card);
    }
    AssetDatabase::Init(m_assets);
  }

  template <class... B>
  void MakeBehaviours(AssetTypesDictionary& dictionary, TypeList<B...>) {
    (dictionary.AddType(&Add(std::string(B::Class.name), std::make_shared<B>())), ...);
  }

  const ZarnCardAsset* CardOf(std::string_view archetype) {
    for (const ZarnCardAsset* card : m_cards) {
      if (card->GetUnitAttributes()->Archetype() == archetype) return card;
    }
    throw std::invalid_argument("no card with archetype " + std::string(archetype));
  }

  std::vector<std::shared_ptr<Asset>> m_assets{nullptr};
  std::vector<const ZarnCardAsset*> m_cards;
};

}  // namespace Kalvon::ZarnVorda
