/*
 * Ties the general flight to the counters of the top bar, which are looked up at each use instead
 * of being stored in the layout. The purchase flight picks prefab, target and holder by item type,
 * and a null from its getters makes the base class finish without icons. The experience flight
 * needs SetData before SetupAndRun. It uses the base class's count only as a clock, while the bar
 * itself advances by one step per arriving icon.
 */
#include "client/ui/effects/top_bar_flights.h"

#include "client/app/menu/experience_value.h"
#include "client/app/menu/resources_bar.h"
#include "client/app/menu/ui_manager.h"
#include "client/screens/progress/level_up_window.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

Ref<ZarnResourcesUI> TopBar() { return UIManager::HasInstance() ? UIManager::Instance()->ResourcesUI() : nullptr; }
// Only for use while the top bar exists, since TopBar() may give null.
Ref<ZarnExperienceValue> TopBarExperience() { return TopBar()->ExpResourceValue(); }

}  // namespace

DEFINE_FIELDS(SpawnAndDirectVFXCurrencyAfterPurchase, SpawnAndDirectVFX, m_itemType, m_prefabsByType);

// The caller passes a prefix for the log, which tells a failed search for the holder from one for
// the counter.
bool SpawnAndDirectVFXCurrencyAfterPurchase::IsCurrency(std::string_view askedFor) const {
  if (m_itemType == StoreItemType::Coin || m_itemType == StoreItemType::Gem) return true;
  Logger::LogError("{}Item type of '{}' not yet implemented.", askedFor, base::NameOf(m_itemType));
  return false;
}

CanvasGroup* SpawnAndDirectVFXCurrencyAfterPurchase::GetPrefab() {
  // The first entry of a type wins; a type without an entry gives no prefab.
  auto entry = std::ranges::find(m_prefabsByType, m_itemType, &PrefabByType::type);
  return entry == m_prefabsByType.end() ? nullptr : entry->prefab.Get();
}

Text* SpawnAndDirectVFXCurrencyAfterPurchase::GetTargetText() {
  // The type is tested first, so a wrong one is logged even when there is no top bar.
  if (!IsCurrency("") || !TopBar()) return nullptr;
  return m_itemType == StoreItemType::Coin ? TopBar()->GoldCounter() : TopBar()->GemsCounter();
}

Object* SpawnAndDirectVFXCurrencyAfterPurchase::GetTarget() {
  Text* counter = GetTargetText();
  return counter ? &counter->GetObject() : nullptr;
}

Object* SpawnAndDirectVFXCurrencyAfterPurchase::GetTargetHolder() {
  if (!IsCurrency("TargetHolder - ") || !TopBar()) return nullptr;
  return m_itemType == StoreItemType::Coin ? TopBar()->GoldCounterHolder() : TopBar()->GemsCounterHolder();
}

DEFINE_FIELDS(SpawnAndDirectVFXExperienceAfterCardUpgrade, SpawnAndDirectVFX);

void SpawnAndDirectVFXExperienceAfterCardUpgrade::SetData(int gainedExperience) {
  m_amountOfObjectsSpawned = gainedExperience;
  m_currentIntervalValue = 0;
  // For a gain of 50 on top of 200 the end is 250. The bar is told to expect min(50, 35) = 35
  // icons at a limit of 35, which is what Setup leaves when m_doClamp is set.
  m_endValueTarget = gainedExperience + SDK::SignedInUser().Experience();
  if (gainedExperience > 0) {
    TopBarExperience()->OnInitiateParticlesIncrease(gainedExperience, std::min(gainedExperience, m_spawnClampMaxTo));
  }
}

// The arguments are ignored, and so a caller's own action is not run. The one action given here is
// disposed of after the finish, so it does not pile up from run to run.
void SpawnAndDirectVFXExperienceAfterCardUpgrade::SetupAndRun(int, std::function<void()>, bool) {
  IsShowingVFX = true;
  SpawnAndDirectVFX::SetupAndRun(
      m_amountOfObjectsSpawned, [] { IsShowingVFX = false; }, true);
}

void SpawnAndDirectVFXExperienceAfterCardUpgrade::DestroySpawnedObjects() {
  SpawnAndDirectVFX::DestroySpawnedObjects();
  // Giving up skips the finish actions, so the flag has to be lowered by hand, or banners would go
  // on waiting.
  IsShowingVFX = false;
}

void SpawnAndDirectVFXExperienceAfterCardUpgrade::OnStartAnimation(std::function<void()> realStartAction) {
  m_targetSliderToIncrease = TopBar()->ExperienceBarImage();
  SpawnAndDirectVFX::OnStartAnimation(std::move(realStartAction));
}

void SpawnAndDirectVFXExperienceAfterCardUpgrade::OnEachSpawnReachTarget(CanvasGroup& item, int itemIndex) {
  SpawnAndDirectVFX::OnEachSpawnReachTarget(item, itemIndex);
  TopBarExperience()->IncreaseValueByParticle();
}

void SpawnAndDirectVFXExperienceAfterCardUpgrade::PlayBumpAnimationOnTargetValue() {
  if (m_doValueIncreaseOnReachBump) Bump(TopBarExperience()->BumpTarget());
}

void SpawnAndDirectVFXExperienceAfterCardUpgrade::OnFinishAnimation() {
  // The base class comes first: its finish actions lower IsShowingVFX before the bar and the
  // level-up window hear of the end.
  SpawnAndDirectVFX::OnFinishAnimation();
  TopBarExperience()->OnEndParticlesIncrease();
  if (auto* window = UIManager::Instance()->LevelUpNotificationWindow()) window->SetDeliverExperience();
}

Object* SpawnAndDirectVFXExperienceAfterCardUpgrade::GetTarget() { return TopBarExperience()->VfxTarget(); }
Text* SpawnAndDirectVFXExperienceAfterCardUpgrade::GetTargetText() { return TopBarExperience()->Value(); }

}  // namespace Kalvon::ZarnVorda
