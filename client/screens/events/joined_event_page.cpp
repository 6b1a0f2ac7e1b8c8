/*
 * Fills the page of an event from its definition and the player's stored progress, starts or
 * unlocks his next match, and plays back what the last one changed. Progress is looked up again by
 * the event's id wherever it is needed, so nothing here keeps a copy that could grow old. The
 * marks of the tries are rebuilt with each filling, and the animations after a match work on the
 * steps and marks that this filling has left behind.
 */
#include "client/screens/events/joined_event_page.h"

#include "client/app/core/app_core.h"
#include "client/app/menu/info_holder.h"
#include "client/screens/common/currency_text.h"
#include "client/screens/events/event_info_popup.h"
#include "client/screens/events/event_reward_view.h"
#include "client/screens/events/events_tab.h"
#include "client/screens/events/events_utils.h"
#include "client/ui/common/screen_fit.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/please_wait_popup.h"
#include "client/ui/text/zarn_loc.h"
#include "sdk/core/core.h"
#include "sdk/match/match_tracker.h"
#include "sdk/user/signed_in.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnEventsFailItem, Component, m_image);

// The image stays switched on from here; SetFailed and Hide show or conceal it through its alpha
// alone.
void ZarnEventsFailItem::OnWake() { SetShown(m_image, true); }

// Fade and swell start together after the delay. With 0.8 and 0.5 the mark waits half a second,
// grows to 1.2 in 0.4 s and shrinks back in 0.4 s, while its alpha rises over the whole 0.8 s.
void ZarnEventsFailItem::SetFailed(float animDuration, float delay) {
  if (!m_image) return;
  engine::FadeTo(*m_image, 1, animDuration).Delay(delay);
  engine::Sequence swell(*this);
  swell.Append(engine::ScaleTo(m_image->GetObject(), Vec3(1.2f), animDuration / 2));
  swell.Append(engine::ScaleTo(m_image->GetObject(), Vec3(1), animDuration / 2));
  swell.Delay(delay);
}

void ZarnEventsFailItem::Hide() {
  // A fade that is still running would raise the alpha again after it has been set to 0.
  engine::KillTweens(*m_image);
  m_image->colour.a = 0;
}

DEFINE_FIELDS(ZarnEventsUIEventInfo, EventPage, m_winCounter, m_winContainerText, m_instruction, m_losses,
              m_completedMessage, m_battleEventButton, m_infoButton, m_tooltip, m_stepOffset, m_tooltipOffset,
              m_rewards, m_completedObjects, m_playText, m_continueText, m_failHolder, m_failItemPrefab);

// ---- Filling

void ZarnEventsUIEventInfo::OnInitialize() {
  OnTap(m_battleEventButton, *this, [this] { BattleEvent(); });
  OnTap(m_closeButton, *this, [this] { BackToList(); });
  OnTap(m_infoButton, *this, [this] {
    if (!ZarnEventsPopup::HasInstance()) return;
    ZarnEventsPopup::Instance()->ShowInstructions(*m_eventDefinition);
    ZarnEventsPopup::Instance()->Show();
  });
}

void ZarnEventsUIEventInfo::OnFrame() {
  EventPage::OnFrame();
  if (!IsBeingShowed()) return;
  // Until the event ends; after a match that he has left not before it is known what that has cost, and where the page
  // has come by itself not before it has shown why.
  const ZarnEventsUI* tab = ZarnEventsUI::Instance();
  // Set anew in each frame, since these conditions can change while the page is open. Without a
  // tab nothing counts as being presented.
  m_battleEventButton->interactable =
      CanJoinToEvent() && !SDK::RunningCore().MatchTracker()->IsGivingUp() && !(tab && tab->IsPresenting());
}

void ZarnEventsUIEventInfo::OnFillContent(const SDK::EventDefinition& event) {
  const SDK::EventProgress* progress = ZarnEventsUtils::GetEventProgress(event.id);
  ShowHead(event);
  m_instruction->text = ZarnLoc::GetEventDescription(event.id);
  m_winCounter->text = std::to_string(GetCompletedSteps());
  m_winContainerText->text = ZarnLoc::GetEventWinContainerText();
  ShowBattleLabel(progress && progress->locked);

  // Null once the last step is done. With two steps completed this is step 3. Where statistics
  // accumulate no single step is being played, so none is marked.
  ZarnEventsUIPreviewStepItem* next = GetStepContainer(GetCompletedSteps() + 1);
  if (next && progress && !progress->completed && !event.accumulateStats) next->SetAsActiveStep();
  SetGroupSpacing();
  SetProgressBarPosition();
  if (event.linearCumulative || event.accumulateStats) ShowStepProgress();
  SetCompleted(progress && progress->completed);
  SetText(m_losses, ZarnLoc::GetTranslationOrDefault("Events/losses"));
  SetTries();
}

// A player with a completed step or a locked event reads the "continue" text, a new one the "play"
// text. The price comes on a second line, and only while the event is locked and going on costs
// something.
void ZarnEventsUIEventInfo::ShowBattleLabel(bool isLocked) {
  const SDK::EventDefinition::Price& price = m_eventDefinition->continueCurrency;
  const std::string words =
      UnityCore::GetTranslationOrDefault(isLocked || GetCompletedSteps() > 0 ? m_continueText : m_playText);
  if (!isLocked || price.IsFree()) return m_currencyText->SetLabelText(words);
  m_currencyText->SetLabelText(fmt::format("{}\n{}", words, price.amount));
  m_currencyText->SetCurrencyIcon(price.code);
}

void ZarnEventsUIEventInfo::ShowStepProgress() {
  // With every step done there is no next one, and completed + 1 would lie past the end.
  if (GetCompletedSteps() >= GetNumberOfSteps()) return;
  // Of 5 steps with 2 completed, a linear cumulative event shows progress on steps 1 to 3, an
  // accumulating one on all 5.
  const int last = m_eventDefinition->linearCumulative ? GetCompletedSteps() + 1 : GetNumberOfSteps();
  for (int step = 1; step <= last; ++step) GetStepContainer(step)->SetProgress();
}

// Between the last step that is reached and the next, by the next one's share of its goal; where statistics add up over
// the steps, at the last.
void ZarnEventsUIEventInfo::SetProgressBarPosition() {
  const int completed = GetCompletedSteps();
  const ZarnEventsUIPreviewStepItem* next = GetStepContainer(completed + 1);
  if (!next) return m_slider->SetValue(m_slider->maximum);
  if (completed == 0) return m_slider->SetValue(0);

  // The bar runs from the right edge of one step to the left edge of the next. If GetBarProgress
  // gave 200 and 300, with steps 40 wide and an offset of 12, it would run from 208 to 268; 1 of 4
  // towards the goal puts it at 223.
  const float halfStep = next->GetRect()->Width() / 2;
  const float from = GetBarProgress(completed) + halfStep - m_stepOffset;
  if (m_eventDefinition->accumulateStats) return m_slider->SetValue(from);
  const float to = GetBarProgress(completed + 1) - halfStep - m_stepOffset;
  // A goal of 0 counts as reached, which also avoids the division.
  const float share = next->GetObjective() > 0 ? next->GetCurrentProgress() / next->GetObjective() : 1;
  m_slider->SetValue(std::lerp(from, to, std::clamp(share, 0.0f, 1.0f)));
}

void ZarnEventsUIEventInfo::SetCompleted(bool completed) {
  SetShown(m_completedObjects, completed);
  // Set both ways, so that a page filled with another event loses the state of the one before.
  m_battleEventButton->SetActive(!completed);
  m_completedMessage->text = ZarnLoc::GetEventCompletedMessage();
}

void ZarnEventsUIEventInfo::SetTries() {
  // The references go together with the objects they point to; AnimateLastFailedStep relies on one
  // mark for each try, in order.
  m_tries.clear();
  engine::DestroyChildren(*m_failHolder);
  m_failHolder->Parent()->SetActive(m_eventDefinition->maxTries > 0);
  for (int i = 0; i < m_eventDefinition->maxTries; ++i) {
    ZarnEventsFailItem& marker = *m_tries.emplace_back(engine::Copy(*m_failItemPrefab, m_failHolder));
    // Tries lost earlier appear practically at once, without a visible animation.
    if (i < LostTries()) marker.SetFailed(0.001f, 0);
  }
}

int ZarnEventsUIEventInfo::LostTries() const {
  const SDK::EventProgress* progress = ZarnEventsUtils::GetEventProgress(m_eventDefinition->id);
  if (!progress) return 0;
  // A locked event with a count of 0 has lost them all. Out of 3: locked with 0 gives 3, open with
  // 0 gives 0, and a count of 2 gives 2.
  return progress->tries == 0 && progress->locked ? m_eventDefinition->maxTries : progress->tries;
}

// ---- A step's details

void ZarnEventsUIEventInfo::OnClickStepAction(const SDK::EventDefinition& event, const SDK::EventStepDefinition& step) {
  const std::vector<EventReward> rewards = DescribeStep(step);
  const std::optional<SDK::EventStepStatus> status = ZarnEventsUtils::GetStepProgress(event.id, step.index);
  for (std::size_t i = 0; i < m_rewards.size(); ++i) {
    m_rewards[i]->SetActive(i < rewards.size());
    if (i < rewards.size()) m_rewards[i]->SetReward(rewards[i]);
    m_rewards[i]->PlayPulseEffect(status && status->completed && !status->claimed);
  }
  // The first reward is the one on offer, so DescribeStep must return at least one. The callback
  // may run after the steps have been rebuilt, hence the check of the item.
  OfferReward(rewards.front(), step, [details = m_stepInfoContainer, item = Ref(GetStepContainer(step.index))] {
    SetShown(details, false);
    if (item) item->SetClaimed(true);
  });
}

void ZarnEventsUIEventInfo::MoveToolTip(const Rect& stepIcon) {
  Object& details = *m_stepInfoContainer;
  const Object& icon = stepIcon.GetObject();
  // Less than one unit apart means the details already belong to this step, and a second tap
  // closes them. Details at 300 close for an icon at 300.4, and open or stay open for one at 400.
  const bool isThereAlready = std::abs(details.Position().x - icon.Position().x) < 1;
  details.SetActive(!isThereAlready || !details.ActiveSelf());
  details.SetPosition({icon.Position().x, icon.Parent()->Position().y + m_tooltipOffset, details.Position().z});
  if (details.ActiveSelf()) m_tooltip->CheckTooltipPosition();
}

void ZarnEventsUIEventInfo::ShowDetails(const SDK::EventDefinition& event, const SDK::EventStepDefinition& step) {
  // The events are compared by address, so the caller must pass the very definition that the page
  // was filled with.
  if (!IsBeingShowed() || m_eventDefinition != &event) return;
  OnClickStepAction(event, step);
  MoveToolTip(*GetStepContainer(step.index)->GetRect());
}

// ---- Into a match

void ZarnEventsUIEventInfo::BattleEvent() {
  UnityCore& app = *UnityCore::Instance();
  if (app.IsCloseToBeginMaintenanceMode(true)) return app.MaintenanceModeShow();
  EventsUIInfoBase::BattleEvent();
}

void ZarnEventsUIEventInfo::OnSuccessStartBattle(const SDK::EventDefinition& event) {
  if (ZarnInfoHolder* holder = ZarnInfoHolder::Instance()) holder->SetLastEvent(event);
}

Task<> ZarnEventsUIEventInfo::UnlockEvent() {
  // Lives in the coroutine's frame, so the popup stays until the unlocking has finished, also when
  // that ends in an exception.
  PleaseWaitPopup::Scope waiting;
  co_await EventsUIInfoBase::UnlockEvent();
}

void ZarnEventsUIEventInfo::OnUnlockEvent(Code code, bool success, const std::string& message) {
  if (success && !IsBeingShowed()) return;  // he has gone back meanwhile
  if (success) return StartBattle();
  OfferMissingCurrency(code, m_eventDefinition->continueCurrency);
  // Too little currency is an ordinary outcome and is not logged.
  if (code != Code::INSUFFICIENT_FUNDS) {
    Logger::LogError("Can't join to the battle event {} {}", m_eventDefinition->id, message);
  }
}

void ZarnEventsUIEventInfo::OnFailJoinToEvent(const SDK::EventDefinition& event, Code code, const std::string&) {
  BackToList();
  // Joining costs the entry price, unlike unlocking, which costs the continue price.
  OfferMissingCurrency(code, event.entryCurrency);
}

// ---- After a match

Routine ZarnEventsUIEventInfo::AnimateToNextStep(int step) {
  const Ref<ZarnEventsUIPreviewStepItem> item = GetStepContainer(step);  // gone when another event is shown meanwhile
  if (!item) co_return;
  item->SetLocked();
  // Puts the bar back to where it stood before the match, as the filling has already moved it on.
  // For step 3 it starts at 2, rests 0.25 s and slides to 3 in another 0.25 s; for step 1 it does
  // not slide.
  SetBarProgress(step - 1);
  co_await engine::Seconds{0.25f};
  if (item && step > 1) co_await engine::SlideTo(*m_slider, GetBarProgress(step), 0.25f).SetEase(engine::Ease::Linear);
  if (!item) co_return;
  item->SetClaimed(true);
  co_await item->SetCompleted();
}

void ZarnEventsUIEventInfo::AnimateLastFailedStep() {
  const int lost = LostTries();
  // The marks may be fewer than the count, or not there yet, when the page has not been filled for
  // this event.
  if (lost < 1 || lost > std::ssize(m_tries)) return;
  // The filling has already shown this mark; it is concealed so that its loss can be seen
  // happening.
  m_tries[lost - 1]->Hide();
  m_tries[lost - 1]->SetFailed(0.8f, 0.5f);
}

}  // namespace Kalvon::ZarnVorda
