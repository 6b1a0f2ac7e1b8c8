/*
 * Moves the pieces around the chest: the reward, its details and the final list of everything won.
 * The first two are used in turns: Leave lets the old content drift off and fade, then the arrival
 * refills the view and sets it back to a fixed start. Their Leave and arrival, like the building
 * of the list, return the tween so that a caller can wait for it. These sequences belong to their
 * component, so killing its tweens stops a movement halfway.
 */
#include "client/screens/chests/reward_stage_pieces.h"

#include "client/screens/cards/card_utils.h"
#include "client/ui/common/views.h"
#include "client/ui/sound/sound_manager.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/base/text.h"
#include "sdk/gamedata/items.h"
#include "sim/host/card_template.h"

namespace Kalvon::ZarnVorda {
namespace {

// Moves, scales and fades at the same time. The movement is relative to where the view stands now,
// so whoever shows the view again must set its position and scale anew.
engine::Tween DriftAway(const Component& owner, CanvasGroup& group, Vec3 by, Vec3 toScale, float seconds,
                        engine::Ease ease) {
  Object& view = group.GetObject();
  engine::Sequence away(owner);
  away.Append(engine::MoveLocalTo(view, view.LocalPosition() + by, seconds).SetEase(ease));
  away.Join(engine::ScaleTo(view, toScale, seconds).SetEase(ease));
  away.Join(engine::FadeTo(group, 0, seconds).SetEase(ease));
  return away;
}

// With no time to fade, the group is hidden at once and no tween is made; the same holds for a
// group that is already invisible.
void FadeGroupOut(CanvasGroup& group, float seconds) {
  engine::KillTweens(group);
  if (seconds <= 0) group.alpha = 0;
  if (group.alpha > 0) engine::FadeTo(group, 0, seconds);
}

}  // namespace

// ---- The reward

DEFINE_FIELDS(ChestRewardHolder, Component, m_group, m_item, m_newCardEffect, m_cardRiseOutPositionOffset,
              m_cardRiseOutScale, m_cardRiseOutEase, m_cardRiseTargetDestiny, m_cardRiseFromScale, m_cardRiseToScale,
              m_cardMovementEase);

engine::Tween ChestRewardHolder::Leave(float seconds) {
  // Ends a celebration still pending or running, which would otherwise pull at the scale of the
  // card while it leaves.
  m_newCardEffect->HideIsNewCardAnimation();
  return DriftAway(*this, *m_group, m_cardRiseOutPositionOffset, m_cardRiseOutScale, seconds, m_cardRiseOutEase);
}

// Call it when Leave has ended: both animate the same view, and the new content would show on the
// departing reward.
engine::Tween ChestRewardHolder::ShowFromChestCenter(const SDK::Item& reward, Vec3 chestCenter, float seconds) {
  m_item->Initialize(reward);
  Object& view = m_group->GetObject();
  view.SetPosition(chestCenter);
  view.SetLocalScale(m_cardRiseFromScale);
  engine::Sequence rise(*this);
  rise.Append(engine::MoveTo(view, m_cardRiseTargetDestiny->Position(), seconds).SetEase(m_cardMovementEase));
  rise.Join(engine::ScaleTo(view, m_cardRiseToScale, seconds).SetEase(m_cardMovementEase));
  // Fully visible halfway up, so that the reward does not look faint on arrival.
  rise.Join(engine::FadeTo(*m_group, 1, seconds / 2));
  return rise;
}

void ChestRewardHolder::FadeOut(float seconds) {
  // Leave and the rise belong to this component, not to the group, so they have to be stopped here
  // as well.
  engine::KillTweens(*this);
  FadeGroupOut(*m_group, seconds);
}

// ---- Its details

DEFINE_FIELDS(ChestRewardDetails, Component, m_cardInfoHolder, m_currencyInfoHolder, m_archetypeBg, m_archetypeIcon,
              m_positionIcon, m_archetypeText, m_actualCurrencyLabel, m_upgradeBadge, m_rewardDetailsOutPositionOffset,
              m_rewardDetailsOutScaleOffset, m_rewardDetailsOutEase, m_rewardDetailsFromPosition,
              m_rewardDetailsToPosition, m_rewardDetailsEase, m_upgradeableTextFromPosition,
              m_upgradeableTextToPosition, m_upgradeableTextMovementDuration);

engine::Tween ChestRewardDetails::Leave(float seconds) {
  // The panel that came last is the one to leave. Before the first arrival that is the card's.
  CanvasGroup& panel = m_lastRewardDetailsAnimationTarget ? *m_lastRewardDetailsAnimationTarget : *m_cardInfoHolder;
  // The offset is added to full size: -0.2 ends at a scale of 0.8.
  return DriftAway(*this, panel, m_rewardDetailsOutPositionOffset, Vec3(1) + m_rewardDetailsOutScaleOffset, seconds,
                   m_rewardDetailsOutEase);
}

engine::Tween ChestRewardDetails::Arrive(bool ofCard, float moveSeconds, float fadeSeconds) {
  m_lastRewardDetailsAnimationTarget = ofCard ? m_cardInfoHolder : m_currencyInfoHolder;
  m_cardInfoHolder->SetActive(ofCard);
  m_currencyInfoHolder->SetActive(!ofCard);
  // The badge of the former card goes at once; it returns with RaiseUpgradeBadge if this card has
  // a further upgrade.
  FadeGroupOut(*m_upgradeBadge, 0);
  Object& panel = m_lastRewardDetailsAnimationTarget->GetObject();
  panel.SetLocalPosition(m_rewardDetailsFromPosition);
  // Leave has changed the scale of this panel, and the sequence below does not bring it back.
  panel.SetLocalScale(Vec3(1));
  engine::Sequence arrival(*this);
  arrival.Append(engine::MoveLocalTo(panel, m_rewardDetailsToPosition, moveSeconds).SetEase(m_rewardDetailsEase));
  arrival.Join(engine::FadeTo(*m_lastRewardDetailsAnimationTarget, 1, fadeSeconds));
  return arrival;
}

void ChestRewardDetails::FadeOut(float seconds) {
  engine::KillTweens(*this);
  FadeGroupOut(*m_cardInfoHolder, seconds);
  FadeGroupOut(*m_currencyInfoHolder, seconds);
}

void ChestRewardDetails::ShowArchetype(const ZarnCardTemplate& card) {
  CardsUtils::ShowSprite(m_archetypeBg, CardsUtils::GetArchetypeBackground(&card));
  for (const Ref<Image>& icon : {m_archetypeIcon, m_positionIcon}) {
    CardsUtils::ShowSprite(icon, CardsUtils::GetArchetypeIcon(&card));
  }
  // A card without unit attributes gets an empty text.
  SetText(m_archetypeText,
          card.GetUnitAttributes() ? ZarnLoc::GetArchetype(card.GetUnitAttributes()->Archetype()) : "");
}

void ChestRewardDetails::ShowBalanceOf(const std::string& currencyName) {
  // The name goes into the middle of a sentence, hence in lower case. An empty name clears the
  // label.
  SetText(m_actualCurrencyLabel,
          currencyName.empty() ? "" : ZarnLoc::Format("Lootbox/actualCurrency", {base::ToLower(currencyName)}));
}

void ChestRewardDetails::RaiseUpgradeBadge() {
  constexpr auto kEase = engine::Ease::OutExpo;
  Object& badge = m_upgradeBadge->GetObject();
  badge.SetLocalPosition(m_upgradeableTextFromPosition);
  engine::MoveLocalTo(badge, m_upgradeableTextToPosition, m_upgradeableTextMovementDuration).SetEase(kEase);
  engine::FadeTo(*m_upgradeBadge, 1, m_upgradeableTextMovementDuration / 2).SetEase(kEase);
}

// ---- All together

DEFINE_FIELDS(ChestRewardSummary, Component, m_group, m_finalRewards, m_itemTemplate, m_finalRewardItemFadeInFromScale,
              m_finalRewardItemFadeInEase);

void ChestRewardSummary::FadeIn(float seconds) { engine::FadeTo(*m_group, 1, seconds); }

// Adds one view for each reward and lets them appear one after another. It does not remove earlier
// views, so Clear has to come before a second list.
engine::Tween ChestRewardSummary::BuildAndShowRewardList(const std::vector<SDK::Item>& rewards,
                                                         const std::function<bool(const SDK::Item&)>& isNew,
                                                         float interval, float seconds) {
  WWiseManager::Play("PlayChestRecapStart");
  FitGrid(std::ssize(rewards));
  engine::Sequence entrance(*this);
  float at = 0;
  for (const SDK::Item& reward : rewards) {
    ZarnRewardItem& item = engine::Copy(*m_itemTemplate, m_finalRewards->GetObject());
    item.Initialize(reward);
    Object& view = item.GetObject();
    if (isNew(reward)) view.Get<ZarnChestRewardSelectedCardVFXs>()->ShowIsNewIcon();
    view.SetLocalScale(Vec3(m_finalRewardItemFadeInFromScale));
    CanvasGroup& group = view.Add<CanvasGroup>();
    // Invisible until its turn, because every view is made before the first one appears.
    group.alpha = 0;
    entrance.Insert(at, engine::ScaleTo(view, Vec3(1), seconds).SetEase(m_finalRewardItemFadeInEase));
    entrance.Insert(at, engine::FadeTo(group, 1, seconds));
    // Each sound falls on the end of its item's entrance. With an interval of 0.1 and 0.3 s each,
    // the third item starts at 0.2 and sounds at 0.5.
    entrance.InsertCall(at + seconds, [] { WWiseManager::Play("PlayRecapCardPlace"); });
    at += interval;
  }
  return entrance;
}

// Three in a row, or as many more as it takes to show them all.
void ChestRewardSummary::FitGrid(int count) {
  constexpr float kHeightByWidth = 4.0f / 3;
  engine::GridLayout& grid = *m_finalRewards;
  // One spacing is added because n cells have n - 1 gaps; each cell can then be counted with a gap
  // of its own. A width of 320 with gaps of 10 gives 330 / 3 - 10 = 100 for each of three cells.
  const Vec2 room = grid.GetRect()->Size() + grid.spacing;
  for (int columns = 3;; ++columns) {
    const float width = room.x / columns - grid.spacing.x;
    // Rounded up: 7 rewards in 3 columns need 3 rows.
    const int rows = (count + columns - 1) / columns;
    grid.cellSize = {width, width * kHeightByWidth};
    grid.columns = std::min(columns, count);
    // In that 320 wide grid, 400 high, 10 rewards in 3 columns take 4 rows of about 143, which is
    // more than 410. Four columns take 3 rows of about 107 and fit. A single row is accepted
    // whatever its height, which ends the loop, also for an empty list.
    if (rows * (grid.cellSize.y + grid.spacing.y) <= room.y || columns >= count) return;
  }
}

void ChestRewardSummary::Clear() {
  // The entrance still animates the views, so it is stopped before they are destroyed.
  engine::KillTweens(*this);
  engine::DestroyChildren(m_finalRewards->GetObject());
  FadeGroupOut(*m_group, 0);
}

}  // namespace Kalvon::ZarnVorda
