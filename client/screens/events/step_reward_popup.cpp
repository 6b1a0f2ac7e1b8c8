/*
 * Shows the reward of an event's step, in the chests' popup or in this one, and hands the button's
 * tap back to the screen given by Setup. Setup has to come before Show, which reads m_eventsUI to
 * decide between the claim button and the close button. Show keeps pointers to the event and the
 * step, so both must outlive the popup's use of them.
 */
#include "client/screens/events/step_reward_popup.h"

#include "client/screens/chests/chest_buy_popup.h"
#include "client/screens/events/event_reward_view.h"
#include "client/screens/events/events_tab.h"
#include "client/screens/events/events_utils.h"
#include "client/ui/common/views.h"
#include "client/ui/text/zarn_loc.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnEventsClaimReward, MonoSingleton, m_rewardPrefab, m_root, m_close, m_claimButton,
              m_claimedMessageHolder, m_claimedMessage, m_title);

void ZarnEventsClaimReward::Present(const EventReward& reward, const SDK::BundleDefinition* bundle,
                                    const SDK::EventDefinition& event, const SDK::EventStepDefinition& step,
                                    std::function<void()> onSuccess) {
  // A chest without its bundle, or without a chest popup to show it, falls through to this popup,
  // where onSuccess is dropped.
  if (reward.RewardType() == EventRewardType::Chest && bundle && ZarnChestBuyPopup::HasInstance()) {
    ZarnChestBuyPopup::Instance()->Show(bundle->bundleContent, reward, event, step, std::move(onSuccess));
  } else if (HasInstance()) {
    Instance()->Show(reward, event, step);
  }
}

void ZarnEventsClaimReward::OnSingletonAwake() {
  Hide();
  OnTap(m_close, *this, [this] { Hide(); });
  OnTap(m_claimButton, *this, [this] { OnClaimButton(); });
}

void ZarnEventsClaimReward::Setup(ZarnEventsUI& eventsUI) { m_eventsUI = eventsUI; }

void ZarnEventsClaimReward::Show(const EventReward& reward, const SDK::EventDefinition& event,
                                 const SDK::EventStepDefinition& step) {
  m_eventDefinition = &event;
  m_eventStepDefinition = &step;
  m_rewardPrefab->SetReward(reward);
  SetText(m_title, reward.Name());
  if (reward.RewardType() == EventRewardType::Currency) return;

  const std::optional<SDK::EventStepStatus> status = ZarnEventsUtils::GetStepProgress(event.id, step.index);
  const bool isClaimed = status && status->claimed;
  // Exactly one of the two buttons is shown. A claimed step still gets the claim button while a
  // screen waits for the tap, together with the claimed message.
  const bool hasButton = (status && status->completed && !isClaimed) || m_eventsUI;
  m_claimButton->SetActive(hasButton);
  m_close->SetActive(!hasButton);
  m_claimedMessageHolder->SetActive(isClaimed);
  m_claimedMessage->text = ZarnLoc::GetTranslationOrDefault(kAlreadyClaimedEventReward);
  m_root->SetActive(true);
}

void ZarnEventsClaimReward::OnClaimButton() {
  Hide();
  // The screen is taken out before it is called, so one Setup serves one tap, and a new Setup made
  // during the calls below isn't wiped.
  const Ref<ZarnEventsUI> eventsUI = std::exchange(m_eventsUI, nullptr);
  if (eventsUI && !eventsUI->FinishStepReward()) {
    eventsUI->ShowStepReward(nullptr, *m_eventDefinition, *m_eventStepDefinition);
  }
}

}  // namespace Kalvon::ZarnVorda
