/*
 * Shows a reward in the panel that suits its kind, optionally inside a box to tap, and decides and
 * celebrates whether a card is new. The celebration runs on tweens owned by its component, so
 * hiding it also cancels one that has not begun yet.
 */
#include "client/screens/chests/reward_items.h"

#include "client/screens/cards/card_utils.h"
#include "client/screens/store/item_panels.h"
#include "client/screens/store/store_items.h"
#include "client/ui/common/views.h"
#include "sdk/gamedata/items.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnRewardItem, UIBaseRewardItem, m_itemName, m_itemContentByType, m_currencyType, m_cardType);

StoreItemType ZarnRewardItem::GetItemType(const SDK::Item& item) const {
  if (item.type == m_cardType) return StoreItemType::Card;
  const StoreItemType currency = StoreUtilities::TypeOfCurrency(item.id);
  // Both must fit: an item of the currency type whose id is no known currency still ends up as
  // Bundle.
  return item.type == m_currencyType && currency != StoreItemType::None ? currency : StoreItemType::Bundle;
}

void ZarnRewardItem::Initialize(const SDK::Item& item) {
  for (const auto& [kind, panel] : m_itemContentByType) panel->SetActive(false);
  // A kind without a panel in the map throws here, and a panel of none of the three classes throws
  // at the last cast.
  ShopContent& panel = *m_itemContentByType.at(GetItemType(item));
  if (auto* card = dynamic_cast<ZarnItemShopContentCardUI*>(&panel)) {
    card->SetContent(item, item.amount);
  } else if (auto* currency = dynamic_cast<ZarnItemShopContentCurrencyUI*>(&panel)) {
    currency->SetContent(item);
  } else {
    dynamic_cast<ZarnItemShopContentSpecialOfferUI&>(panel).SetContent(item);
  }
  // Shown last, so that the panel does not appear with the content of an earlier reward.
  panel.SetActive(true);
}

void ZarnRewardItem::HideName() { SetText(m_itemName, ""); }

DEFINE_FIELDS(LootBoxUI, UIBaseRewardItem, m_lootboxRoot, m_rewardRoot, m_mainBtn, m_reward);

void LootBoxUI::OnWake() {
  m_lootboxRoot->SetActive(true);
  m_rewardRoot->SetActive(false);
  OnTap(m_mainBtn, *this, [this] { Open(); });
}

void LootBoxUI::Open() {
  // The box opens once; nothing here makes the button usable again.
  m_mainBtn->interactable = false;
  m_lootboxRoot->SetActive(false);
  m_rewardRoot->SetActive(true);
}

// The number of copies alone cannot tell for sure: the backend keeps the first of them as the card itself.
bool IsNewCardReward(const SDK::Item& reward, const std::optional<std::map<std::string, std::pair<int, int>>>& before) {
  const SDK::CardTemplate* card = reward.type == "card" ? CardsUtils::GetCardTemplate(reward.id) : nullptr;
  // With the earlier cards known, absence from them decides and the amount plays no part. Anything
  // that is no card, or has no template, is not new.
  return card && (before ? !before->contains(reward.id) : CardsUtils::IsNewCardFromReward(card, reward.amount, true));
}

DEFINE_FIELDS(ZarnChestRewardSelectedCardVFXs, Component, m_targetOwner, m_newCardIcon, m_newCardVfx,
              m_newCardVfxOverlay, m_isNewCardAnimationDelay, m_isNewCardAnimationIconDelay,
              m_isNewCardAnimationDuration, m_isNewCardAnimationFromScale, m_isNewCardAnimationToScale);

void ZarnChestRewardSelectedCardVFXs::HideIsNewCardAnimation() {
  engine::KillTweens(*this);
  // An interrupted celebration may have left the card enlarged, so it goes back to its final
  // scale.
  m_targetOwner->SetLocalScale(Vec3(m_isNewCardAnimationToScale));
  m_newCardIcon->alpha = 0;
  m_newCardVfx->SetActive(false);
  m_newCardVfxOverlay->SetActive(false);
}

engine::Tween ZarnChestRewardSelectedCardVFXs::PlayIsNewCardAnimation() {
  HideIsNewCardAnimation();
  // What is returned covers just the delay. Whoever awaits it goes on when Celebrate starts, not
  // when it ends.
  return engine::After(*this, m_isNewCardAnimationDelay, [this] { Celebrate(); }).RealTime();
}

void ZarnChestRewardSelectedCardVFXs::Celebrate() {
  m_targetOwner->SetLocalScale(Vec3(m_isNewCardAnimationFromScale));
  m_newCardVfx->SetActive(true);
  m_newCardVfxOverlay->SetActive(true);
  // Hiding only deactivates the overlay and leaves its alpha, so the fade needs a fresh start.
  m_newCardVfxOverlay->alpha = 0;
  engine::Sequence show(*this);
  show.Append(engine::FadeTo(*m_newCardVfxOverlay, 1, m_isNewCardAnimationDuration));
  show.Join(engine::ScaleTo(*m_targetOwner, Vec3(m_isNewCardAnimationToScale), m_isNewCardAnimationDuration));
  // With the default values the card shrinks from 1.2 to 1 in 0.4 s, rests for 0.5 s, and the icon
  // then fades in over 0.2 s: 1.1 s in all.
  show.AppendInterval(m_isNewCardAnimationIconDelay);
  show.Append(engine::FadeTo(*m_newCardIcon, 1, m_isNewCardAnimationDuration / 2));
}

}  // namespace Kalvon::ZarnVorda
