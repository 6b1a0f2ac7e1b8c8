#pragma once
// The bar of a card's copies: its value is what the player has, its maximum what the next level takes.

#include "client/ui/controls/bar.h"
#include "client/ui/effects/small_animations.h"

namespace Kalvon::ZarnVorda {

class CardsBarUI : public BarUI {
  DECLARE_FIELDS();

 public:
  virtual void SetAsMaxLevel();
  virtual void SetAsNormalLevel() {}

 protected:
  void Init() override;
  virtual void ShowCopies();  // after every change of value or maximum
};

// It lights up, and its arrow bobs, while the copies are enough.
class ZarnCardsBarUI : public CardsBarUI {
  DECLARE_FIELDS();

 public:
  void SetAsMaxLevel() override;
  void SetAsNormalLevel() override;
  bool UpgradeAvailable() const { return !m_atMaxLevel && m_maxValue > 0 && m_value >= m_maxValue; }
  void SetSlideValue(float value);

  // For the upgrade, which drains the bar from 100.
  void SetAsMaxLevelUpgrade();
  void ResetLocalPosition();

 private:
  void ShowCopies() override;
  void LightUp(bool full);

  Ref<ZarnPositionAnimationUI> m_anim;
  Ref<Object> m_shineBar;
  Ref<engine::Slider> m_slider;
  Ref<Image> m_fill, m_arrow;
  engine::Asset<Sprite> m_normalBar, m_normalArrow, m_highlightBar, m_highlighBar;  // the last is the full arrow
  Ref<Text> m_upgradeLabel;
  bool m_useSlider = false;

  bool m_atMaxLevel = false;
  std::optional<Vec2> m_beginLocalPosition;
};

}  // namespace Kalvon::ZarnVorda
