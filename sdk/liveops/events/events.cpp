/*
 * Keeps the known availability of the events current, answers questions about the player's
 * progress, and carries out entering and claiming. Update leads to UpdateEvents, which compares
 * the game data and the profile with what was last told and announces the differences.
 * GetAvailableEvents reads only that stored result, so it is empty until the first check, while
 * CanEventBePlayed and ValidEvent work the answer out at the time of the call. StartEvent and
 * UnlockEvent share one path, Enter, which checks locally before it asks the backend and reports
 * through an event either way.
 */
#include "sdk/liveops/events/events.h"

#include "platform/base/profiler.h"
#include "platform/base/text.h"
#include "sdk/analytics/analytics.h"
#include "sdk/backend/backend_client.h"
#include "sdk/commands/event_commands.h"
#include "sdk/core/core.h"
#include "sdk/core/game_state_manager.h"
#include "sdk/core/menu_state.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/user/persistent_data.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

constexpr std::int64_t EventsCheckIntervalMs = 1000;

}  // namespace

void Events::Update() {
  const std::int64_t now = base::Profiler::TimeMs();
  if (now < m_nextEventsCheck) return;
  // Set before the check, so that one that throws is also tried again only after a second and not
  // on every tick.
  m_nextEventsCheck = now + EventsCheckIntervalMs;
  try {
    UpdateEvents();
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Error while updating Events!");
  }
}

void Events::UpdateEvents() {
  const UnixMs now = m_core.User()->PlayerClock().Now();
  for (const EventDefinition& event : m_core.GameData()->events.definitions) {
    const EventProgress* progress = GetEventProgress(event.id);
    // Completion closes only an event that has steps; one without steps stays open as long as
    // CanEventBePlayedInDate allows it.
    const bool isFinished = event.hasSteps && progress && progress->completed;
    Availability state{&event, !isFinished && event.CanEventBePlayedInDate(now)};

    Availability* told = m_eventAvailability.Find(event.id);
    // An event not yet in the list is news even when it is closed, so the first check announces
    // all of them.
    const bool isNews = !told || told->available != state.available;
    (told ? *told : m_eventAvailability.Add(event.id, {})) = state;
    // The new state is stored by now, so a listener that calls GetAvailableEvents already sees it.
    // The definition is stored on every check, news or not.
    if (isNews) m_core.InvokeEventAvailabilityChanged(event, state.available);
  }
}

std::vector<const EventDefinition*> Events::GetAvailableEvents() const {
  std::vector<const EventDefinition*> events;
  for (const Availability& state : m_eventAvailability) {
    if (state.available) events.push_back(state.definition);
  }
  return events;
}

const EventDefinition* Events::GetEventDefinition(std::string_view eventId) const {
  return m_core.GameData()->events.definitions.Find(eventId);
}

const EventDefinition* Events::FindOrComplain(std::string_view eventId) const {
  const EventDefinition* event = GetEventDefinition(eventId);
  if (!event) Logger::LogError("Event not found: {}", eventId);
  return event;
}

const EventProgress* Events::GetEventProgress(std::string_view eventId) const {
  const PersistentData* profile = m_core.User()->CurrentPersistentData();
  return profile ? profile->events.progressList.Find(eventId) : nullptr;
}

std::vector<const EventProgress*> Events::GetAllEventsProgress() const {
  std::vector<const EventProgress*> all;
  if (const PersistentData* profile = m_core.User()->CurrentPersistentData()) {
    for (const EventProgress& progress : profile->events.progressList) all.push_back(&progress);
  }
  return all;
}

bool Events::IsEventCompletedAndClaimed(const EventProgress* progress) {
  // all_of holds for an empty list, so a completed event without step records counts as claimed.
  return progress && progress->completed && std::ranges::all_of(progress->status, &EventStepStatus::claimed);
}

std::int32_t Events::GetEventStatisticProgress(std::string_view eventId, std::string_view statistic) const {
  const EventProgress* progress = GetEventProgress(eventId);
  if (!progress) {
    Logger::LogError("User has no progress!");
    return 0;
  }
  const Value* stats = &progress->stats;
  // Goes down one map per key. With stats of {wins: {total: 5}}, "wins.total" enters wins and
  // returns 5 at total. The first key that is not a map ends the walk, so keys after it are not
  // looked at. A path that ends on a map, such as "wins", runs out of the loop and gives 0.
  for (std::string_view key : base::Split(statistic, '.')) {
    if ((*stats)[key].IsMap()) {
      stats = &(*stats)[key];
      continue;
    }
    std::int32_t number = 0;
    if (!stats->IsMap() || !Read(*stats, key, number, EOnNotFound::Nothing)) {
      Logger::LogWarning("Path '{}' couldn't be found in event accumulated statistics! Therefore statistic is 0!", key);
    }
    return number;
  }
  Logger::LogWarning("Path couldn't be found in event accumulated statistics! Therefore statistic is 0!");
  return 0;
}

bool Events::IsLocked(std::string_view eventId) const {
  const EventProgress* progress = GetEventProgress(eventId);
  return !progress || progress->locked;
}

bool Events::IsRematchAvailable(std::string_view eventId) const {
  const EventDefinition* event = FindOrComplain(eventId);
  return event && event->rematchCap > 0;
}

bool Events::CanEventBePlayed(std::string_view eventId) const {
  const EventDefinition* event = FindOrComplain(eventId);
  const EventProgress* progress = GetEventProgress(eventId);
  return event && event->CanEventBePlayedInDate(m_core.User()->PlayerClock().Now()) &&
         !(progress && progress->completed);
}

bool Events::ValidEvent(std::string_view eventId, std::string& message, bool unlock) const {
  auto refuse = [&](const char* reason) {
    message = reason;
    Logger::LogWarning("{}: {}", reason, eventId);
    return false;
  };
  const EventDefinition* event = FindOrComplain(eventId);
  if (!event) {
    message = "Event not found";
    return false;
  }
  if (!event->CanEventBePlayedInDate(m_core.User()->PlayerClock().Now())) {
    return refuse("Event not available right now");
  }
  const EventProgress* progress = GetEventProgress(eventId);
  if (!progress) return true;
  if (progress->completed) return refuse("Event already completed");
  Logger::LogWarning("This event was already started: {}", eventId);
  // An event that is started but not completed can be entered again only to unlock it; for a plain
  // start this is a refusal.
  return unlock;
}

Task<bool> Events::StartEvent(std::string eventId) { return Enter(std::move(eventId), false); }

Task<bool> Events::UnlockEvent(std::string eventId) { return Enter(std::move(eventId), true); }

Task<bool> Events::Enter(std::string eventId, bool unlock) {
  const ResultEvent& onResult = unlock ? OnUnlockEventResult : OnStartEventResult;
  // A refusal here raises the same event as an answer of the backend, but no request is sent.
  if (std::string message; !ValidEvent(eventId, message, unlock)) {
    onResult.Raise(ResponseCode::NOT_ACCEPTABLE, false, message);
    co_return false;
  }
  BackendClient& backend = *m_core.BackendClient();
  const Task<CloudScriptResult> request = unlock ? backend.UnlockEvent(eventId, Transaction("UnlockEvent", true))
                                                 : backend.StartEvent(eventId, Transaction("StartEvent", true));
  const CloudScriptResult result = co_await request;
  onResult.Raise(result.code, result.Succeeded(), result.message);
  if (!result.Succeeded()) co_return false;
  // Only an entry that the backend has confirmed is counted in the analytics.
  unlock ? Analytics::SendEventContinuePlaying(eventId) : Analytics::SendOptInEvent(eventId);
  co_return true;
}

Task<EventRewardsResult> Events::ClaimStep(std::string eventId, std::int32_t stepIndex) {
  const MenuState* menu = m_core.GameStateManager()->GetState<MenuState>();
  // Without the menu the claim ends in an exception, and OnClaimStepResult is not raised.
  if (!menu) throw std::logic_error("The reward of an event can only be claimed in the main menu");
  const EventRewardsResult result = co_await menu->Command<CommandClaimStep>().Execute(eventId, stepIndex);
  Analytics::SendGameReward(eventId, stepIndex, result.rewards.Items());
  OnClaimStepResult.Raise(result.code, result.message, result.rewards);
  co_return result;
}

}  // namespace Kalvon::SDK
