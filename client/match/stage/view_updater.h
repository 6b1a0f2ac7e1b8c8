#pragma once
// Gives every entity that has a look one scene object, its view, and moves it smoothly between the ticks.

#include "client/engine.h"
#include "platform/simulation/entity.h"
#include "platform/simulation/listeners.h"
#include "sim/schema/forward.h"

namespace simulation {
class EntityPrototype;
}

namespace Kalvon::ZarnVorda {

class MatchGame;

enum class EntityPrefabCreateBehaviour { NonVerified, Verified };  // the frame that decides whether the view exists
enum class InterpolationBehaviour { Interpolate, TeleportOnce, TeleportAlways };

// On the root of every view. The entity is set after the view has woken, and before it starts.
class EntityPrefabRoot : public Component {
  DECLARE_FIELDS();

 public:
  std::string assetGuid;
  EntityRef entityRef{};
  float interpolatePositionSpeed = 0.1f, interpolateRotationSpeed = 0.1f;  // seconds of smoothing; 0: none
  EntityPrefabCreateBehaviour createBehaviour = EntityPrefabCreateBehaviour::NonVerified;

  EntityRefOf<ZarnUnit> UnitRef() const;  // of a unit's view
};

// On the app core's object while a match plays. Whoever adds it calls OnGameStart, because the game is older.
class EntityPrefabViewUpdater : public Component, public SimulationListener {
 public:
  void OnGameStart(Game& game) override;
  void OnGameStartFromSnapshot(Game& game, std::int32_t) override { OnGameStart(game); }
  void OnSceneLoadDone(Game& game) override { OnGameStart(game); }
  void OnSceneLoadBegin(Game&) override { m_viewUpdates.End(); }
  void OnGameDestroyed(Game&) override;

  EntityPrefabRoot* GetPrefab(EntityRef entity) const;
  void SetTeleportOnce();

  InterpolationBehaviour interpolation = InterpolationBehaviour::Interpolate;

 private:
  struct View {
    Ref<EntityPrefabRoot> root;
    bool confirmed;
  };

  void OnEnable() override { Enable(); }
  void OnDisable() override { Disable(); }
  void OnDestroy() override { DestroyViews(); }

  void UpdateViews(MatchGame& game);
  void CheckInputs(const Frame& verified);
  void ConfirmViews(Frame& frame, EntityPrefabCreateBehaviour kind);
  void CreatePrefab(Frame& frame, Entity& entity, const EntityPrototype* prototype, EntityPrefabCreateBehaviour kind);
  void Place(EntityPrefabRoot& view, MatchGame& game) const;
  void DestroyViews();

  std::vector<View> m_views;
  base::Subscription m_viewUpdates;
  std::int32_t m_lastVerifiedFrame = -1;
};

}  // namespace Kalvon::ZarnVorda
