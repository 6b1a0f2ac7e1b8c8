/*
 * Gives the event pages their common parts: the head with its remaining time, the description of a
 * step, the button that presents a reward, and the way back to the list. A page calls DescribeStep
 * for a step's rewards and passes one of them to OfferReward, which ties it to the button. While
 * the page is shown, OnFrame keeps the time current for an event that has an end.
 */
#include "client/screens/events/event_page.h"

#include "client/app/core/app_core.h"
#include "client/screens/common/currency_text.h"
#include "client/screens/events/events_tab.h"
#include "client/screens/events/events_utils.h"
#include "client/screens/events/step_reward_popup.h"
#include "client/screens/store/buy_prompts.h"
#include "client/ui/text/zarn_loc.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(EventPage, EventStepsView, m_picture, m_title, m_remainingTime, m_closeButton, m_currencyText,
              m_stepInfoTitle, m_stepInfoDescription, m_claimStepButton, m_timeShowCount, m_daysLocKey, m_hoursLocKey,
              m_minutesLocKey, m_secondsLocKey);

void EventPage::OnFrame() {
  if (IsBeingShowed() && m_eventDefinition->endDate) ShowRemainingTime();
}

std::vector<EventReward> EventPage::DescribeStep(const SDK::EventStepDefinition& step) {
  if (step.condition && !step.condition->statCondition.empty()) {
    m_stepInfoTitle->text = ZarnLoc::GetEventStepWarning(step.condition->conditionId);
    m_stepInfoDescription->text = ZarnLoc::GetEventStepCondition(*step.condition);
  }
  return ZarnEventsUtils::GetRewards(step.assetName, ZarnEventsUtils::GetEventRewardBundle(step.eventReward));
}

void EventPage::OfferReward(const EventReward& reward, const SDK::EventStepDefinition& step,
                            std::function<void()> onSuccess) {
  if (!m_claimStepButton) return;
  m_claimStepButton->interactable = reward.RewardType() != EventRewardType::Currency;  // there is no more to see
  // The reward and the callback are copied, but the step is held by reference and must still exist
  // at the tap. The member is overwritten at each call, so it stands for the latest offer.
  m_rewardTap = m_claimStepButton->clicked.Add([this, reward, &step, onSuccess] {
    // Looked up at the tap, not when the reward was offered.
    const SDK::BundleDefinition* bundle = ZarnEventsUtils::GetEventRewardBundle(step.eventReward);
    ZarnEventsClaimReward::Present(reward, bundle, *m_eventDefinition, step, onSuccess);
  });
}

void EventPage::ShowHead(const SDK::EventDefinition& event) {
  m_title->text = ZarnLoc::GetEventName(event.id);
  // An eventType of "gold" asks for the sprite "matchevent_gold".
  m_picture->sprite = UnityCore::Instance()->SpriteCollection()->GetAsset("matchevent_" + event.eventType);
  ShowRemainingTime();
}

void EventPage::ShowRemainingTime() {
  const std::string left =
      ZarnEventsUtils::GetDateString(m_eventDefinition->endDate.value_or(0), m_timeShowCount, m_daysLocKey,
                                     m_hoursLocKey, m_minutesLocKey, m_secondsLocKey);
  // An empty countdown blanks the label, so the phrase around it doesn't appear alone.
  m_remainingTime->text = left.empty() ? "" : ZarnLoc::GetEventRemainingTime(left);
}

void EventPage::BackToList() {
  Hide();
  // The page closes even when there is no tab to return to.
  if (ZarnEventsUI* tab = ZarnEventsUI::Instance()) tab->EventSectionUI().Show();
}

void EventPage::OfferMissingCurrency(Code code, const SDK::EventDefinition::Price& price) {
  // Other failures open no purchase popup.
  if (code == Code::INSUFFICIENT_FUNDS) ZarnShopBuyCurrencyPopup::ShowFor(price.code);
}

}  // namespace Kalvon::ZarnVorda
