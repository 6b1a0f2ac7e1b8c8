#pragma once
// The three things that move above an opened chest: the reward, its details, and at last all rewards together.

#include "client/screens/chests/reward_items.h"

namespace Kalvon::ZarnVorda {

class ZarnCardTemplate;

// Beside its canvas group.
class ChestRewardHolder : public Component {
  DECLARE_FIELDS();

 public:
  engine::Tween Leave(float seconds);
  engine::Tween ShowFromChestCenter(const SDK::Item& reward, Vec3 chestCenter, float seconds);
  void FadeOut(float seconds);  // whatever moves, stops
  ZarnChestRewardSelectedCardVFXs& NewCardEffect() const { return *m_newCardEffect; }

 private:
  Ref<CanvasGroup> m_group;
  Ref<ZarnRewardItem> m_item;
  Ref<ZarnChestRewardSelectedCardVFXs> m_newCardEffect;
  Ref<Object> m_cardRiseTargetDestiny;
  Vec3 m_cardRiseOutPositionOffset{0, 120, 0}, m_cardRiseOutScale{0.8f}, m_cardRiseFromScale{0.2f},
      m_cardRiseToScale{1};
  engine::Ease m_cardRiseOutEase = engine::Ease::InQuad, m_cardMovementEase = engine::Ease::OutBack;
};

// One panel for cards and one for currencies, which take turns in one place.
class ChestRewardDetails : public Component {
  DECLARE_FIELDS();

 public:
  engine::Tween Leave(float seconds);
  engine::Tween Arrive(bool ofCard, float moveSeconds, float fadeSeconds);
  void FadeOut(float seconds);  // whatever moves, stops

  void ShowArchetype(const ZarnCardTemplate& card);
  void ShowBalanceOf(const std::string& currencyName);  // empty: the reward has none
  void RaiseUpgradeBadge();                             // it is unseen until then

 private:
  Ref<CanvasGroup> m_cardInfoHolder, m_currencyInfoHolder, m_upgradeBadge;
  Ref<Image> m_archetypeBg, m_archetypeIcon, m_positionIcon;
  Ref<Text> m_archetypeText, m_actualCurrencyLabel;
  Vec3 m_rewardDetailsOutPositionOffset{0, 60, 0}, m_rewardDetailsOutScaleOffset{0.05f};
  Vec3 m_rewardDetailsFromPosition{500, 0, 0}, m_rewardDetailsToPosition{0};
  engine::Ease m_rewardDetailsOutEase = engine::Ease::InQuad, m_rewardDetailsEase = engine::Ease::OutExpo;
  Vec3 m_upgradeableTextFromPosition{0}, m_upgradeableTextToPosition{0};
  float m_upgradeableTextMovementDuration = 0.6f;

  Ref<CanvasGroup> m_lastRewardDetailsAnimationTarget;
};

class ChestRewardSummary : public Component {
  DECLARE_FIELDS();

 public:
  void FadeIn(float seconds);
  // One after the other, each with a sound.
  engine::Tween BuildAndShowRewardList(const std::vector<SDK::Item>& rewards,
                                       const std::function<bool(const SDK::Item&)>& isNew, float interval,
                                       float seconds);
  void Clear();

 private:
  void FitGrid(int count);

  Ref<CanvasGroup> m_group;
  Ref<engine::GridLayout> m_finalRewards;
  Ref<ZarnRewardItem> m_itemTemplate;
  float m_finalRewardItemFadeInFromScale = 0.5f;
  engine::Ease m_finalRewardItemFadeInEase = engine::Ease::OutBack;
};

}  // namespace Kalvon::ZarnVorda
