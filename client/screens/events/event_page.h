#pragma once
// What the page for joining an event and that of a joined one share.

#include "client/screens/events/step_item.h"

namespace Kalvon::ZarnVorda {

class ZarnCurrencyText;

class EventPage : public EventStepsView {
  DECLARE_FIELDS();

 protected:
  void OnFrame() override;

  // Says what the step asks for, and answers with what it gives. A tap on that presents the reward that is offered.
  std::vector<EventReward> DescribeStep(const SDK::EventStepDefinition& step);
  void OfferReward(const EventReward& reward, const SDK::EventStepDefinition& step,
                   std::function<void()> onSuccess = {});

  void ShowHead(const SDK::EventDefinition& event);  // its picture, its name, and how long it lasts
  void BackToList();
  static void OfferMissingCurrency(Code code, const SDK::EventDefinition::Price& price);

  Ref<Button> m_closeButton;
  Ref<ZarnCurrencyText> m_currencyText;

 private:
  void ShowRemainingTime();

  Ref<Image> m_picture;
  Ref<Text> m_title, m_remainingTime, m_stepInfoTitle, m_stepInfoDescription;
  int m_timeShowCount = 2;
  std::string m_daysLocKey = "Events/days1", m_hoursLocKey = "Events/hours1";
  std::string m_minutesLocKey = "Events/minutes1", m_secondsLocKey = "Events/seconds1";
  Ref<Button> m_claimStepButton;
  base::Subscription m_rewardTap;
};

}  // namespace Kalvon::ZarnVorda
