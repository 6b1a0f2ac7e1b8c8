#pragma once
// What the page for joining an event and that of a joined one share.

#include "client/screens/events/step_item.h"

namespace Kalvon::ZarnVorda {

class ZarnCurrencyText;

class EventPage : public EventStepsView {
  DECLARE_FIELDS();

 protected:
  // Says what the step asks for, and answers with what it gives. A tap on that presents the reward that is offered.
  std::vector<EventReward> DescribeStep(const SDK::EventStepDefinition& step);
  void OfferReward(const EventReward& reward, const SDK::EventStepDefinition& step,
                   std::function<void()> onSuccess = {});

  void ShowHead(const SDK::EventDefinition& event);  // its picture and name
  void BackToList();
  static void OfferMissingCurrency(Code code, const SDK::EventDefinition::Price& price);

  Ref<Button> m_closeButton;
  Ref<ZarnCurrencyText> m_currencyText;

 private:
  Ref<Image> m_picture;
  Ref<Text> m_title, m_stepInfoTitle, m_stepInfoDescription;
  Ref<Button> m_claimStepButton;
  base::Subscription m_rewardTap;
};

}  // namespace Kalvon::ZarnVorda
