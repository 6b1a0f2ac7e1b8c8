#pragma once
// The flights of cards and trophies. Those into the menu's top bar are in top_bar_flights.h.

#include "client/ui/effects/spawn_and_direct_vfx.h"

namespace Kalvon::ZarnVorda {

class SelectableItemBase;

class SpawnAndDirectVFXCardAfterPurchase : public SpawnAndDirectVFX {
  DECLARE_FIELDS();

 public:
  void SetDesiredTargetAsPrefab(const SelectableItemBase& item);  // copies of this cell will fly

 private:
  CanvasGroup* GetPrefab() override { return m_card.Get(); }

  Ref<CanvasGroup> m_card;
};

class SpawnAndDirectVFXMatchUITrophies : public SpawnAndDirectVFX {
  DECLARE_FIELDS();

 public:
  void SetLastSkillRating(int lastSkillRating, int lastObtainedTrophies);  // one icon for each trophy

 private:
  void OnFrame() override;
  void OnStartAnimation(std::function<void()> realStartAction) override;
};

}  // namespace Kalvon::ZarnVorda
