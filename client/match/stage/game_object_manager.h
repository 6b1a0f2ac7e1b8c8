#pragma once
// The view of an entity, and the three places of the match scene under which things are put.

#include "client/app/core/singleton.h"
#include "platform/simulation/entity.h"

namespace Kalvon::ZarnVorda {

class EntityPrefabViewUpdater;

class ZarnGameObjectManager : public MonoSingleton<ZarnGameObjectManager> {
  DECLARE_FIELDS();

 public:
  Object* UnitsContainer() const { return m_unitsContainer.Get(); }
  Object* UIContainer() const { return m_uiContainer.Get(); }
  Object* EnvironmentContainer() const { return m_environmentContainer.Get(); }

  Object* GetGameObject(simulation::EntityRef entity);  // null without a view
  static Object* ViewOf(simulation::EntityRef entity);  // the same, and null without a manager

  void NotifyDeactivateAllChildren();  // takes the shadows off the field

 private:
  void OnSingletonAwake() override;

  Ref<Object> m_unitsContainer, m_uiContainer, m_environmentContainer;
  Ref<EntityPrefabViewUpdater> m_prefabViewUpdater;
};

}  // namespace Kalvon::ZarnVorda
