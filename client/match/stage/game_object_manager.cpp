/*
 * Makes the three container objects of the match scene when it wakes, and finds the scene object
 * that shows an entity. The lookup goes through the view updater that sits on UnityCore's object;
 * ViewOf is the way in for callers that can't be sure the manager exists.
 */
#include "client/match/stage/game_object_manager.h"

#include "client/app/core/app_core.h"
#include "client/match/stage/view_updater.h"
#include "client/match/units/followers.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnGameObjectManager, MonoSingleton);

void ZarnGameObjectManager::OnSingletonAwake() {
  m_unitsContainer = engine::CreateObject("Units");
  m_uiContainer = engine::CreateObject("UI");
  m_environmentContainer = engine::CreateObject("Environment");
}

Object* ZarnGameObjectManager::GetGameObject(EntityRef entity) {
  // The updater is looked for on demand and then kept. While UnityCore or the updater is absent
  // the answer is null, and the next call tries again.
  if (!m_prefabViewUpdater && UnityCore::Instance()) {
    m_prefabViewUpdater = UnityCore::Instance()->GetObject().Get<EntityPrefabViewUpdater>();
  }
  const EntityPrefabRoot* view = m_prefabViewUpdater ? m_prefabViewUpdater->GetPrefab(entity) : nullptr;
  return view ? &view->GetObject() : nullptr;
}

Object* ZarnGameObjectManager::ViewOf(EntityRef entity) {
  return Instance() ? Instance()->GetGameObject(entity) : nullptr;
}

void ZarnGameObjectManager::NotifyDeactivateAllChildren() {
  // Looks at direct children alone; those without a ShadowFollower are passed over.
  for (int i = 0; i < m_environmentContainer->ChildCount(); ++i) {
    if (auto* shadow = m_environmentContainer->Child(i)->Get<ShadowFollower>()) shadow->Deactivate();
  }
}

}  // namespace Kalvon::ZarnVorda
