#pragma once
// A chest as the player sees it in a slot of Home: one group of objects for each state, and the steps of its entrance.

#include "client/screens/chests/chest_item.h"
#include "client/screens/chests/chest_picture.h"

namespace Kalvon::ZarnVorda {

class CurrencyText;
class TutorialMenuHighlightElement;
class ZarnPositionAnimationUI;

class ZarnChestUIItem : public ChestUIItem {
  DECLARE_FIELDS();

 public:
  int SlotIndex() const { return m_slotIndex; }
  void SetSlotIndex(int index) { m_slotIndex = index; }

  void UpdateExistingChest(UnlockablePtr unlockable) override;
  void ShowMessagePopup(std::string_view message) override;

  // Each jumps to its beginning at once, whenever the tween is played.
  engine::Tween FadeIn(float time, engine::Ease ease) { return Fade(0, 1, time, ease); }
  engine::Tween FadeOut(float time, engine::Ease ease) { return Fade(1, 0, time, ease); }
  engine::Tween PlayChestMovementAnimation(float time, engine::Ease ease);  // it rises to its place
  engine::Tween PlayMovementAnimation(float time, engine::Ease ease);       // the slot gives way and comes back
  engine::Tween PlayArrowEnterAnimation(float time, engine::Ease ease);
  void ResetArrow();

  // As "chest_element_SLOT" and "chest_element_SLOT_timer", until they are removed or the item ends.
  void AddTutorialComponents();
  void RemoveTutorialComponents();

 private:
  void OnDestroy() override { RemoveTutorialComponents(); }
  void UpdateRemainingTime() override;
  void UpdateResult() override;
  void UpdateSpeedUpCost() override;
  engine::Tween Fade(float from, float to, float time, engine::Ease ease);

  std::vector<Ref<Object>> m_enableWhenLocked, m_enableWhenUnlocking, m_enableWhenUnlocked, m_enableWhenOpenning;
  std::vector<Ref<Object>> m_chestIcons;
  Ref<Object> m_chestSpriteRoot;
  Ref<Text> m_openingTime, m_stadiumChest;
  Ref<CurrencyText> m_currencyText;
  Ref<CanvasGroup> m_canvasGroup, m_arrowCg;
  Ref<Rect> m_visual, m_arrowRect;
  Ref<ZarnPositionAnimationUI> m_arrowPositionAnimation;
  float kChestHeightFraction = 8.5f, kVisualHeightFraction = 11;

  int m_slotIndex = 0;
  bool m_spriteLoaded = false;
  ChestPicture m_picture;
  std::vector<Ref<TutorialMenuHighlightElement>> m_highlights;
};

}  // namespace Kalvon::ZarnVorda
