/*
 * Draws the steps of an event and places them along a slider. An item's FillContent stores the
 * reward that the later changes of look draw from, so it has to run before them. A tap goes to the
 * given action first and then to the EventStepsView above the item, if there is one. That view
 * finds items by step number and turns their place in the layout into slider values, which fit
 * only after SetGroupSpacing has set the slider's range.
 */
#include "client/screens/events/step_item.h"

#include "client/app/core/app_core.h"
#include "client/screens/events/events_utils.h"
#include "client/ui/common/views.h"
#include "client/ui/effects/top_bar_flights.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/base/json_tools.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnEventsUIPreviewStepItem, EventsUIPreviewStepItemBase, m_clickButton, m_background, m_icon,
              m_chestIconRoot, m_completed, m_unclaimedGlow, m_spawnVFX, m_progressText, m_conditionText,
              m_progressNormal, m_progressCompleted, m_assetPrefix, m_bgID, m_bgCompletedSufix, m_assetDisabledSufix,
              m_coinRewardSuffix, m_maxScale, m_growAnimTime, m_shrinkAnimTime);

void ZarnEventsUIPreviewStepItem::SetOnClickAction(OnStep action) {
  // SetCompleted shrinks the item back to this size, so it must be read while the item is at rest.
  // Read in the middle of a swell, it would keep the enlarged scale.
  m_visualsInitialScale = GetObject().LocalScale();
  OnTap(m_clickButton, *this, [this, action] {
    action(*m_eventDefinition, *m_stepDefinition);
    if (EventStepsView* view = GetObject().GetAbove<EventStepsView>()) view->PointAt(*this);
  });
}

void ZarnEventsUIPreviewStepItem::FillContent(const SDK::EventDefinition&, const SDK::EventStepDefinition& step,
                                              State state) {
  m_reward =
      ZarnEventsUtils::GetRewards(step.assetName, ZarnEventsUtils::GetEventRewardBundle(step.eventReward)).front();
  // An incomplete step gets the plain background and a dimmed reward, a complete one the glow, and
  // a claimed one the mark. The two labels stay hidden until SetProgress fills them.
  m_completed->SetActive(state == State::Claimed);
  m_unclaimedGlow->SetActive(state == State::Complete);
  ShowBackground(state != State::Incomplete);
  ShowReward(state == State::Incomplete);
  SetShown(m_progressText, false);
  SetShown(m_conditionText, false);
}

void ZarnEventsUIPreviewStepItem::ShowBackground(bool completed) {
  // With the default names a completed step asks for "eventReward_stepPreviewBG_completed", any
  // other for "eventReward_stepPreviewBG".
  const std::string id = m_assetPrefix + m_bgID + (completed ? m_bgCompletedSufix : "");
  m_background->sprite = UnityCore::Instance()->SpriteCollection()->GetAsset(id);
}

void ZarnEventsUIPreviewStepItem::ShowReward(bool disabled) {
  // A chest is drawn by m_chestAssets under its own root, so the flat icon is switched off for it.
  m_icon->SetEnabled(m_reward.RewardType() != EventRewardType::Chest);
  if (m_icon->Enabled()) {
    const std::string id = m_reward.AssetIcon() + (disabled ? m_assetDisabledSufix : "");
    m_icon->sprite = UnityCore::Instance()->SpriteCollection()->GetAsset(id);
  } else if (disabled) {
    m_chestAssets.ShowDisabled(m_reward.AssetID(), {m_chestIconRoot});
  } else {
    m_chestAssets.Show(m_reward.AssetID(), {m_chestIconRoot});
  }
}

void ZarnEventsUIPreviewStepItem::SetLocked() {
  ShowBackground(false);
  ShowReward(true);
  m_completed->SetActive(false);
}

void ZarnEventsUIPreviewStepItem::SetAsActiveStep() { ShowReward(false); }

engine::Tween ZarnEventsUIPreviewStepItem::SetCompleted(std::function<void()> onComplete) {
  ShowBackground(true);
  ShowReward(false);
  engine::Sequence swell(*this);
  // m_maxScale is an absolute scale, not a factor on the initial one. With the defaults the item
  // takes 0.2 to reach 1.1 and 0.1 to return, and onComplete follows after 0.3.
  swell.Append(engine::ScaleTo(GetObject(), Vec3(m_maxScale), m_growAnimTime));
  swell.Append(engine::ScaleTo(GetObject(), m_visualsInitialScale, m_shrinkAnimTime));
  if (onComplete) swell.OnEnd(std::move(onComplete));
  return swell;
}

void ZarnEventsUIPreviewStepItem::SetClaimed(bool claimed, bool spawnVfx) {
  m_completed->SetActive(claimed);
  m_unclaimedGlow->SetActive(!claimed);
  if (claimed && spawnVfx) SpawnVFX();
}

void ZarnEventsUIPreviewStepItem::SpawnVFX() {
  const std::optional<int> quantity = base::IntOf(m_reward.Quantity());
  if (m_reward.RewardType() != EventRewardType::Currency || !m_spawnVFX || !quantity) return;
  // The suffix may stand anywhere in the lowered id, so "CoinPack" counts as coins. Every other
  // currency flies as gems.
  const bool isCoins = base::ToLower(m_reward.AssetID()).find(m_coinRewardSuffix) != std::string::npos;
  m_spawnVFX->SetupItemType(isCoins ? StoreItemType::Coin : StoreItemType::Gem);
  m_spawnVFX->SetupAndRun(*quantity);
}

void ZarnEventsUIPreviewStepItem::SetProgress() {
  if (!FirstCondition()) return;
  const bool isReached = m_state != State::Incomplete;
  const auto show = [&](Text& label, std::string text) {
    label.text = std::move(text);
    label.colour = isReached ? m_progressCompleted : m_progressNormal;
    label.SetActive(true);
  };
  const int goal = static_cast<int>(GetObjective());
  // A reached step shows its goal twice: with a goal of 6 and 9 counted it reads "6/6", not "9/6".
  if (m_progressText) show(*m_progressText, fmt::format("{}/{}", isReached ? goal : GetCurrentProgress(), goal));
  if (m_conditionText) {
    show(*m_conditionText, ZarnLoc::GetTranslationOrDefault("EventsStats/" + FirstCondition()->field));
  }
}

const SDK::StatCondition* ZarnEventsUIPreviewStepItem::FirstCondition() const {
  const SDK::EventStepConditionDefinition* condition = m_stepDefinition->condition;
  // Only the first condition is looked at. The result points into the step's definition and is
  // null when there is no condition or its list is empty.
  return condition && !condition->statCondition.empty() ? &condition->statCondition.front() : nullptr;
}

float ZarnEventsUIPreviewStepItem::GetCurrentProgress() const {
  return FirstCondition() ? ZarnEventsUtils::GetStatistic(m_eventDefinition->id, FirstCondition()->field) : 0;
}

float ZarnEventsUIPreviewStepItem::GetObjective() const { return FirstCondition() ? FirstCondition()->value : 0; }

float ZarnEventsUIPreviewStepItem::BarPosition() const {
  // An item at x = 150 or -150 with a width of 60 begins at 120.
  return std::abs(GetRect()->AnchoredPosition().x) - GetRect()->Width() / 2;
}

DEFINE_FIELDS(EventStepsView, EventsUIInfoBase, m_slider);

ZarnEventsUIPreviewStepItem* EventStepsView::GetStepContainer(int step) const {
  // Steps count from 1 and the list from 0, so step 3 is entry 2. An item of another class also
  // gives null, through the cast.
  if (step < 1 || step > std::ssize(m_previewStepItems)) return nullptr;
  return dynamic_cast<ZarnEventsUIPreviewStepItem*>(m_previewStepItems[step - 1].Get());
}

float EventStepsView::GetBarProgress(int step) const {
  const ZarnEventsUIPreviewStepItem* item = GetStepContainer(std::max(step, 1));
  return item ? item->BarPosition() : 0;
}

void EventStepsView::SetBarProgress(int step) { m_slider->SetValue(GetBarProgress(step)); }

void EventStepsView::SetGroupSpacing() {
  // With the maximum equal to the width in layout units, BarPosition can be used as a slider value
  // unscaled. Spreading moves the items, so read their positions only afterwards.
  m_slider->maximum = m_slider->GetRect()->Width();
  SpreadStepItems(m_slider->maximum);
}

}  // namespace Kalvon::ZarnVorda
