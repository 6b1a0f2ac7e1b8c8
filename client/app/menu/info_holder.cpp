/*
 * Carries the event of a match across scene loads and opens the main menu accordingly.
 * SetLastEvent stores the event that is played; when the main scene has loaded, OnSceneLoaded
 * moves it to m_mainMenuEventInfo, chooses tab and mode by it and starts the routine that hands
 * won trophies to Home. EventInfo fixes its step when it is built but looks up the progress at
 * each question, so its answers follow the player's progress.
 */
#include "client/app/menu/info_holder.h"

#include "client/app/menu/match_panel.h"
#include "client/screens/events/events_utils.h"
#include "sdk/gamedata/events.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr char kBridgeSceneName[] = "Bridge";  // lies between any two scenes, also between a match and the menu

// Null both for an event without progress and for an index outside the recorded steps, so callers
// need a single check.
const SDK::EventStepStatus* StatusOf(std::string_view eventId, int stepIndex) {
  const SDK::EventProgress* progress = ZarnEventsUtils::GetEventProgress(eventId);
  return progress && stepIndex >= 0 && stepIndex < std::ssize(progress->status) ? &progress->status[stepIndex]
                                                                                : nullptr;
}

}  // namespace

EventInfo::EventInfo(const SDK::EventDefinition& lastEvent) : eventDefinition(&lastEvent) {
  const SDK::EventProgress* progress = ZarnEventsUtils::GetEventProgress(lastEvent.id);
  if (!progress) return;
  // The recorded stepIndex is one higher than ours: a first open step recorded as 3 becomes 2.
  // With every step completed the member stays 0.
  auto open = std::ranges::find(progress->status, false, &SDK::EventStepStatus::completed);
  if (open != progress->status.end()) stepIndex = open->stepIndex - 1;
}

bool EventInfo::IsStepComplete(std::string_view eventId, int stepIndex) {
  const SDK::EventStepStatus* status = StatusOf(eventId, stepIndex);
  return status && status->completed;
}

bool EventInfo::IsStepComplete() const { return !Active() || IsStepComplete(eventDefinition->id, stepIndex); }

bool EventInfo::IsStepClaimed() const {
  const SDK::EventStepStatus* status = Active() ? StatusOf(eventDefinition->id, stepIndex) : nullptr;
  return status && status->claimed;
}

bool EventInfo::IsEventComplete() const {
  const SDK::EventProgress* progress = Active() ? ZarnEventsUtils::GetEventProgress(eventDefinition->id) : nullptr;
  return progress && progress->completed;
}

const SDK::EventStepDefinition* EventInfo::GetStepDefinition() const {
  const SDK::EventStepListDefinition* list = Active() ? eventDefinition->stepsDefinition : nullptr;
  return list && stepIndex >= 0 && stepIndex < std::ssize(list->steps) ? &list->steps[stepIndex] : nullptr;
}

DEFINE_FIELDS(ZarnInfoHolder, MonoSingleton, m_mainSceneName);

void ZarnInfoHolder::OnSingletonAwake() {
  engine::Scenes::Loaded().Add(*this, [this](const std::string& scene, engine::SceneMode) { OnSceneLoaded(scene); });
}

void ZarnInfoHolder::SetLastEvent(const EventInfo& played) {
  m_matchEventInfo = played;
  m_mainMenuEventInfo = {};
}

void ZarnInfoHolder::OnSceneLoaded(const std::string& scene) {
  m_tab = MainMenuTab::Main;
  m_mode = MenuMode::Default;
  if (scene != m_mainSceneName) {
    // Clearing the flag at the bridge scene would lose it on the way from the match to the menu.
    if (scene != kBridgeSceneName) WasInMatch = false;
    return;
  }
  // Moved rather than copied: if the menu loads again without a match in between, it finds no
  // event and opens on the main tab.
  m_mainMenuEventInfo = std::exchange(m_matchEventInfo, {});
  if (m_mainMenuEventInfo.Active()) {
    m_tab = MainMenuTab::Events;
    m_mode = MenuMode::Event;
  }
  Run(SpawnTrophies());
}

// Home's singleton may appear some frames after the scene has loaded, so this looks for it once a
// frame.
Routine ZarnInfoHolder::SpawnTrophies() {
  while (!ZarnMatchUI::HasInstance()) co_await engine::NextFrame{};
  if (LastObtainedTrophies <= 0) co_return;
  // Forgotten at once: a flight that the next match cuts short would otherwise be shown again after it.
  ZarnMatchUI::Instance()->ShowWonTrophies(std::exchange(LastSkillRate, 0), std::exchange(LastObtainedTrophies, 0));
}

}  // namespace Kalvon::ZarnVorda
