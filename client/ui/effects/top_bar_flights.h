#pragma once
// The flights of coins, gems and experience into the menu's top bar.

#include "client/ui/effects/spawn_and_direct_vfx.h"

namespace Kalvon::ZarnVorda {

class ZarnExperienceValue;

enum class StoreItemType { Card, Avatar, Coin, Gem, Bundle, None, Currency, Rarity };

// Of any other type than coins and gems nothing flies: that is logged, and the run finishes at once.
class SpawnAndDirectVFXCurrencyAfterPurchase : public SpawnAndDirectVFX {
 public:
  struct PrefabByType {
    StoreItemType type = StoreItemType::None;
    Ref<CanvasGroup> prefab;
    RECORD(type, prefab)
  };

  DECLARE_FIELDS();

 public:
  void SetupItemType(StoreItemType itemType) { m_itemType = itemType; }

 private:
  CanvasGroup* GetPrefab() override;
  Object* GetTarget() override;
  Object* GetTargetHolder() override;
  Text* GetTargetText() override;
  bool IsCurrency(std::string_view askedFor) const;

  StoreItemType m_itemType = StoreItemType::Coin;
  std::vector<PrefabByType> m_prefabsByType;
};

class SpawnAndDirectVFXExperienceAfterCardUpgrade : public SpawnAndDirectVFX {
  DECLARE_FIELDS();

 public:
  static inline bool IsShowingVFX = false;  // banners wait for its end

  void SetData(int gainedExperience);
  void SetupAndRun(int = 0, std::function<void()> = {}, bool = true) override;  // with what SetData has set
  void DestroySpawnedObjects() override;

 private:
  void OnStart() override { IsShowingVFX = false; }
  void OnStartAnimation(std::function<void()> realStartAction) override;
  void OnEachSpawnReachTarget(CanvasGroup& item, int itemIndex) override;
  void PlayBumpAnimationOnTargetValue() override;
  void ShowCountedValue(float) override {}  // the bar counts for itself
  void OnFinishAnimation() override;
  Object* GetTarget() override;
  Object* GetTargetHolder() override { return GetTarget(); }
  Text* GetTargetText() override;
};

}  // namespace Kalvon::ZarnVorda
