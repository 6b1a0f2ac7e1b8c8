#pragma once
// The prize with which a cycle of the login bonus is advertised, and the celebration of a card that it gives. The
// panels decide what they show once, at their start.

#include "client/screens/chests/chest_picture.h"
#include "client/screens/progress/login_bonus_steps.h"
#include "client/screens/progress/simple_card_view.h"

namespace Kalvon::ZarnVorda {

class FadeBackgroundUI;
class SpecialAbilityTargetIcons;
class ZarnCardStatUIItem;
class ZarnCardTargetUIItem;

std::string ChestIdOf(const TimedLoginReward& reward);  // its asset is the picture of that chest

// For a currency, a bundle or a chest.
class ZarnChasePrizeDynamicInitializer : public Component {
  DECLARE_FIELDS();

  void OnStart() override;
  void InitializeChest(const TimedLoginReward& prize);

  Ref<Text> m_prizeName, m_ribbonText;
  Ref<Object> m_chestParent, m_ribbon;
  std::string m_locKey = "TimedLogin/", m_locKeySuffix = "Ribbon";
  ChestPicture m_chest;
};

// For a card.
class ZarnChasePrizeInitializer : public ZarnSimpleCardView {
  DECLARE_FIELDS();

 protected:
  virtual void Initialize(const SDK::CardTemplate* card) { UpdateCardView(card); }

 private:
  void OnStart() override;
};

// The panel of a cycle that ends in a card: how many days it takes, and the card's special ability.
class ZarnCyclePopup : public ZarnChasePrizeInitializer {
  DECLARE_FIELDS();

  void Initialize(const SDK::CardTemplate* card) override;
  void ShowSpecialAbility(const SDK::CardTemplate& card);

  Ref<ZarnCardStatUIItem> m_zarnCardStatUIItem;
  Ref<ZarnCardTargetUIItem> m_zarnCardTargetUIItem;
  Ref<CanvasGroup> m_specialAbilityContent, m_cardGroup;
  Ref<Object> m_targets;
  Ref<Text> m_title;
  engine::Asset<SpecialAbilityTargetIcons> m_specialAbilityTargets;
  float m_durationAnimation = 0.5f;
  std::string m_cardNameLocSuffix = "_fullName";
};

// Shown once, and then disposed of by whoever made it.
class ZarnChaseSingleCardReward : public ZarnSimpleCardView {
  DECLARE_FIELDS();

 public:
  void Show(const SDK::CardTemplate* cardTemplate, int amount);
  void Hide();
  bool IsBeingShown() const { return m_root->ActiveSelf(); }
  void Dispose() { Destroy(GetObject()); }

 private:
  void OnStart() override;

  Ref<Object> m_root, m_celebrationPopupContainer;
  Ref<FadeBackgroundUI> m_fade;
  Ref<Button> m_continueButton;
  Ref<Text> m_dayLabel, m_amount;
  AddressableAsset<engine::Template> m_chaseSingleCardLoadHandler;
};

}  // namespace Kalvon::ZarnVorda
