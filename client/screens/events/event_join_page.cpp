// An event that the player has not joined: what it costs, and what each step asks for and gives.

#include "client/screens/common/currency_text.h"
#include "client/screens/events/event_page.h"
#include "client/screens/events/event_reward_view.h"
#include "client/screens/events/events_utils.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/please_wait_popup.h"
#include "client/ui/text/zarn_loc.h"

namespace Kalvon::ZarnVorda {

class ZarnEventsUIInfo : public EventPage {
  FIELDS(ZarnEventsUIInfo, EventPage, m_description, m_joinEventButton, m_containerArrow, m_arrowAnimTime,
         m_rewardPrefab, m_rewardsContainer);

  void OnInitialize() override {
    m_joinEventButton->Runs(*this, [this] { return Join(); });
    OnTap(m_closeButton, *this, [this] { BackToList(); });
  }

  // Also when he has joined on another device.
  void OnFillContent(const SDK::EventDefinition& event) override {
    // Progress means that he has already joined: the handler takes the event over and nothing here
    // is filled. Without a handler the page fills itself as for a newcomer.
    if (ZarnEventsUtils::GetEventProgress(event.id) && OnJoinEventAction) return OnJoinEventAction(event);
    ShowHead(event);
    m_description->text = ZarnLoc::GetEventDescription(event.id);
    m_joinEventButton->SetActive(CanJoinToEvent());
    // A free entry is passed as 0, whatever amount its price holds.
    m_currencyText->SetValue(event.entryCurrency.code, event.entryCurrency.IsFree() ? 0 : event.entryCurrency.amount);
    SetGroupSpacing();
  }

  // Zero seconds, so the arrow starts at the first position instead of gliding there from where
  // the last event left it.
  void OnShow() override { MoveArrow(GetStepContainer(1), 0); }

  void OnClickStepAction(const SDK::EventDefinition&, const SDK::EventStepDefinition& step) override {
    const std::vector<EventReward> rewards = DescribeStep(step);
    engine::FillList(*m_rewardsContainer, *m_rewardPrefab, rewards,
                     [](ZarnEventsUIEventReward& view, const EventReward& reward) { view.SetReward(reward); });
    // The button offers the last reward of the row: of two, the second. back() needs DescribeStep
    // to have returned at least one.
    OfferReward(rewards.back(), step);
  }

  void PointAt(ZarnEventsUIPreviewStepItem& item) override { MoveArrow(&item, m_arrowAnimTime); }

  // The arrow's place counts from the left end of the row, like the item's.
  void MoveArrow(const ZarnEventsUIPreviewStepItem* item, float seconds) {
    // Without an item the arrow stays where it is.
    if (!item) return;
    // A move still under way would go on pulling the arrow towards the earlier item.
    engine::KillTweens(*m_containerArrow);
    engine::AnchorXTo(*m_containerArrow, item->GetRect()->AnchoredPosition().x, seconds);
  }

  Task<> Join() {
    // Lives in the coroutine's frame, so it lasts across the wait and ends when the join has
    // finished, whether well or not.
    PleaseWaitPopup::Scope waiting;
    co_await JoinToEvent();
  }

  void OnFailJoinToEvent(const SDK::EventDefinition& event, Code code, const std::string&) override {
    // The page gives way to the list before a purchase is offered. That offer depends on the code,
    // while the log line is written for every failure.
    BackToList();
    OfferMissingCurrency(code, event.entryCurrency);
    Logger::LogError("Can't join to event {}", event.id);
  }

  Ref<Text> m_description;
  Ref<Button> m_joinEventButton;
  Ref<Rect> m_containerArrow;
  float m_arrowAnimTime = 0.25f;
  Ref<ZarnEventsUIEventReward> m_rewardPrefab;
  Ref<Object> m_rewardsContainer;
};

}  // namespace Kalvon::ZarnVorda
