#pragma once
// The show after an upgrade. A tap brings all that is still to come at once.
//
//   card and bar move in -> the bar drains into the card -> light -> the card at its new level -> its gains -> Close

#include "client/engine.h"

namespace Kalvon::SDK {
class CardTemplate;
}

namespace Kalvon::ZarnVorda {

class CardStatList;
class ZarnCardsBarUI;
class ZarnSelectableItem;

class CardUpgradeView : public Component {
  DECLARE_FIELDS();

 public:
  void Play(const SDK::CardTemplate& before);  // it must be active
  void SkipUpgradeAnimation();

 private:
  void OnWake() override;
  void OnDisable() override;
  Routine MoveIn(const SDK::CardTemplate* before);
  void SetStatsUpgrade(const SDK::CardTemplate& before);
  void ShowGains(const SDK::CardTemplate& before);
  void AllowClosing(bool allow);

  Ref<ZarnSelectableItem> m_cardPopup;
  Ref<Text> m_upgradeRole;
  Ref<CanvasGroup> m_cardNameUpgrade, m_cardbarUpgrade;
  Ref<Rect> m_cardcontentUpgrade;  // this and the bar move from where the layout has them to the height 0
  Ref<ZarnCardsBarUI> m_upgradeCardBarUI;
  Ref<CardStatList> m_upgradeStatsContainer;
  std::vector<Ref<Object>> m_chargeAnimations, m_endAnimations;  // while the bar drains, and after
  Ref<Button> m_upgradeAnimationSkipButton, m_closeUpgradeButton;
  float m_moveEnterTime = 0.25f;
  engine::Ease m_moveAnimEase = engine::Ease::OutQuad;
  // From the end of the move.
  float m_animTimeProgressBar = 2.5f, m_timeToShowVFXCardUpgrade = 2, m_timeToUpdateCardContent = 2.5f;
  float m_timeToShowStats = 2.7f, m_statHiglightDelay = 1;

  Vec3 m_cardStart{0}, m_barStart{0};
  std::vector<engine::Tween> m_initialDelays;
  bool m_skipUpgradeAnimation = false;
};

}  // namespace Kalvon::ZarnVorda
