/*
 * Shows one event with an item for each of its steps, and carries the player's wish to join or
 * play it to the server side. Show stores the event first, because nearly everything else reads
 * m_eventDefinition. Only pointers to the definitions are kept, so these must outlive their use by
 * the view and its items. Each request listens for its result while its own coroutine runs, and
 * hands it to hooks that derived views override. StartBattle is reached directly for an open
 * event, and for a locked one after a successful unlock.
 */
#include "client/screens/events/event_detail_base.h"

#include "client/screens/events/events_utils.h"
#include "client/ui/common/follow_player.h"
#include "sdk/analytics/analytics.h"
#include "sdk/core/core.h"
#include "sdk/liveops/events/events.h"
#include "sdk/user/signed_in.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(EventsUIPreviewStepItemBase, Component);

// The click action is set before the first filling, so FillContent can already count on it. ReFill
// needs the two pointers stored here and must not come earlier.
void EventsUIPreviewStepItemBase::Initialize(const SDK::EventDefinition& event, const SDK::EventStepDefinition& step,
                                             OnStep action) {
  m_eventDefinition = &event;
  m_stepDefinition = &step;
  SetOnClickAction(std::move(action));
  ReFill();
}

void EventsUIPreviewStepItemBase::ReFill() {
  UpdateState();
  FillContent(*m_eventDefinition, *m_stepDefinition, m_state);
}

void EventsUIPreviewStepItemBase::UpdateState() {
  // Without progress for the event the state stays as it was, which is Incomplete for a new item.
  if (!ZarnEventsUtils::GetEventProgress(m_eventDefinition->id)) return;
  OnStateChange(m_state = State::Incomplete);
  const auto status = ZarnEventsUtils::GetStepProgress(m_eventDefinition->id, m_stepDefinition->index);
  if (status && status->completed) {
    Logger::Log("Step {} Status: Completed", status->stepIndex);
    m_state = State::Complete;
  }
  // Tested after completed so that it wins: a step that is both completed and claimed ends as
  // Claimed.
  if (status && status->claimed) {
    Logger::Log("Step {} Status: Claimed", status->stepIndex);
    m_state = State::Claimed;
  }
}

// ---- Showing

DEFINE_FIELDS(EventsUIInfoBase, Component, m_root, m_stepsContainer, m_stepsContent, m_stepInfoContainer,
              m_defaultPreviewStepPrefab, m_customPreviewStepPrefabs);

// The event must be stored before Initialize, whose follower reads it, and the old items must go
// before AddStepItems appends the new ones.
void EventsUIInfoBase::Show(const SDK::EventDefinition& definition, OnEvent onJoinEventAction) {
  OnJoinEventAction = std::move(onJoinEventAction);
  m_eventDefinition = &definition;
  Initialize();
  Clean();
  m_stepsContainer->SetActive(definition.hasSteps);
  AddStepItems();
  for (const Ref<StepItem>& item : m_previewStepItems) item->ReFill();
  // The number of completed steps serves as the index of the first open one: with 2 of 5 done,
  // Steps()[2], the third, is chosen. With all 5 done, or with no steps, nothing is chosen, which
  // also keeps the index in range.
  if (GetCompletedSteps() < GetNumberOfSteps()) OnClickStepAction(definition, Steps()[GetCompletedSteps()]);

  OnFillContent(definition);
  // The root is activated after the content is filled, and OnShow comes last, when the view is
  // already up.
  m_root->SetActive(true);
  m_stepInfoContainer->SetActive(definition.hasSteps);
  OnShow();
}

// OnHide runs while the root is still active.
void EventsUIInfoBase::Hide(const OnEvent& onHideAction) {
  OnHide(onHideAction);
  m_root->SetActive(false);
}

// An override that does not call this one has to run the action itself. Before the first Show
// there is no event to pass, and the action is skipped.
void EventsUIInfoBase::OnHide(const OnEvent& onHideAction) {
  if (onHideAction && m_eventDefinition) onHideAction(*m_eventDefinition);
}

void EventsUIInfoBase::Initialize() {
  // The flag is set at once, so OnInitialize and FollowPlayer run a single time however often Show
  // is called. The follower reads the members when it runs and thus serves whichever event is
  // shown by then.
  if (std::exchange(m_init, true)) return;
  OnInitialize();
  FollowPlayer(*this, m_root, [this] {
    for (const Ref<StepItem>& item : m_previewStepItems) item->ReFill();
    OnFillContent(*m_eventDefinition);
  });
}

void EventsUIInfoBase::Clean() {
  // The list is emptied before the first item is destroyed, so DestroyStepItem finds no doomed
  // items in it.
  for (const Ref<StepItem>& item : std::exchange(m_previewStepItems, {})) DestroyStepItem(*item);
}

// Items are added in the order of Steps(), each already filled by its Initialize.
void EventsUIInfoBase::AddStepItems() {
  for (const SDK::EventStepDefinition& step : Steps()) {
    StepItem& item = InstantiateStepItem(GetStepItemPrefab(m_eventDefinition->id));
    item.Initialize(*m_eventDefinition, step, [this](auto& event, auto& tapped) { OnClickStepAction(event, tapped); });
    m_previewStepItems.push_back(item);
  }
}

// Shares the space left by the items among the gaps between them. At a width of 500, 5 steps of 60
// leave 200 for 4 gaps, a spacing of 50. A single step has no gap, and the test avoids dividing by
// zero. If the items are wider than the bar, the spacing turns negative and they overlap.
void EventsUIInfoBase::SpreadStepItems(float width) {
  const float steps = static_cast<float>(GetNumberOfSteps());
  const float free = width - m_defaultPreviewStepPrefab->GetRect()->Width() * steps;
  m_stepsContent->Get<engine::HorizontalLayout>()->spacing = steps > 1 ? free / (steps - 1) : 0;
  engine::RebuildLayoutNow(*m_stepsContent->GetRect());
}

// An event without a prefab of its own gets the default one.
const EventsUIPreviewStepItemBase& EventsUIInfoBase::GetStepItemPrefab(const std::string& id) const {
  const auto custom = m_customPreviewStepPrefabs.find(id);
  return custom == m_customPreviewStepPrefabs.end() ? *m_defaultPreviewStepPrefab : *custom->second;
}

EventsUIPreviewStepItemBase& EventsUIInfoBase::InstantiateStepItem(const StepItem& prefab) {
  return engine::Copy(prefab, m_stepsContent);
}

void EventsUIInfoBase::DestroyStepItem(StepItem& item) {
  item.SetActive(false);  // it leaves the row at once
  engine::Destroy(item.GetObject());
}

// ---- Where the player stands

std::span<const SDK::EventStepDefinition> EventsUIInfoBase::Steps() const {
  // An empty span makes GetNumberOfSteps 0 and lets the loops over the steps do nothing, so
  // callers need no test of their own. An event must have been stored before.
  if (!m_eventDefinition->hasSteps || !m_eventDefinition->stepsDefinition) return {};
  return m_eventDefinition->stepsDefinition->steps;
}

int EventsUIInfoBase::GetCompletedSteps() const { return ZarnEventsUtils::GetCompletedSteps(m_eventDefinition->id); }

bool EventsUIInfoBase::CanJoinToEvent() const {
  const SDK::EventProgress* progress = ZarnEventsUtils::GetEventProgress(m_eventDefinition->id);
  // An event without progress counts as not completed, so one that he has not begun can be joined
  // if it can be played.
  return !(progress && progress->completed) && EventsUIListViewBase::EventCanBePlayed(*m_eventDefinition);
}

bool EventsUIInfoBase::IsEventLocked() const { return SDK::RunningCore().Events()->IsLocked(m_eventDefinition->id); }

// ---- Joining and playing. The view hears only the results of its own requests.

Task<> EventsUIInfoBase::JoinToEvent() {
  OnJoinToEvent(*m_eventDefinition);
  Logger::Log("Joining event: {}", m_eventDefinition->id);
  SDK::Events& events = *SDK::RunningCore().Events();
  // Subscribed before the request goes out, so that the result cannot be missed. As a local of the
  // coroutine the subscription lasts across the co_await and ends with it.
  const base::Subscription result = events.OnStartEventResult.Add(std::bind_front(&EventsUIInfoBase::JoinResult, this));
  co_await events.StartEvent(m_eventDefinition->id);
}

void EventsUIInfoBase::JoinResult(Code code, bool success, const std::string& message) {
  success ? OnSuccessJoinToEvent(*m_eventDefinition) : OnFailJoinToEvent(*m_eventDefinition, code, message);
}

// OnStartBattle comes before the lock is looked at, so it is told on both roads. The unlock runs
// detached: BattleEvent returns without its result, which arrives in OnUnlockEvent.
void EventsUIInfoBase::BattleEvent() {
  OnStartBattle(*m_eventDefinition);
  IsEventLocked() ? base::Detach(UnlockEvent()) : StartBattle();
}

Task<> EventsUIInfoBase::UnlockEvent() {
  Logger::Log("Unlock event: {}", m_eventDefinition->id);
  SDK::Events& events = *SDK::RunningCore().Events();
  // Held for this request alone, as in JoinToEvent.
  const base::Subscription result =
      events.OnUnlockEventResult.Add(std::bind_front(&EventsUIInfoBase::OnUnlockEvent, this));
  co_await events.UnlockEvent(m_eventDefinition->id);
}

// The second half of the locked road. An override replaces the start of the battle as well as the
// report of a failure, unless it calls this one.
void EventsUIInfoBase::OnUnlockEvent(Code code, bool success, const std::string& message) {
  if (success) return StartBattle();
  OnFailStartBattle(*m_eventDefinition, code, message);
  Logger::LogError("Can't join to the battle event {} {}", m_eventDefinition->id, message);
}

void EventsUIInfoBase::StartBattle() {
  Logger::Log("Starting battle for event: {}", m_eventDefinition->id);
  SDK::RunningCore().RequestNewMatch(m_eventDefinition->id);
  SDK::Analytics::SendMenuNavEvent("event_play_button", "play_scene");
  // Tells that a match was requested, not that one has begun; no result of the request is looked
  // at here.
  OnSuccessStartBattle(*m_eventDefinition);
}

}  // namespace Kalvon::ZarnVorda
