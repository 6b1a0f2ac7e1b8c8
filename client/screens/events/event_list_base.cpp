/*
 * Holds what lists of events share: choosing which events to show, making an item for each, and
 * working out an item's state from the player's progress and the date. Show filters the
 * definitions, copies a prefab for each that passes and initializes the copy, while derived
 * classes supply the filter and the hooks around it. Lists and items keep plain pointers to the
 * definitions, which must outlive them.
 */
#include "client/screens/events/event_list_base.h"

#include "client/screens/events/events_utils.h"
#include "client/ui/common/follow_player.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/liveops/events/events.h"
#include "sdk/user/signed_in.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(EventsUIListViewItemBase, Component);

void EventsUIListViewItemBase::Initialize(const SDK::EventDefinition& definition, OnEvent onClick) {
  m_eventDefinition = &definition;
  // The event must be set before this, as the filling reads it.
  base::Detach(ReFill());
  AddClickAction(std::move(onClick));
  FollowPlayer(*this, GetObject(), [this] { base::Detach(ReFill()); });
}

Task<> EventsUIListViewItemBase::ReFill() {
  // The state comes first because it is handed to FillContent.
  UpdateState();
  return FillContent(m_eventDefinition, m_state);
}

void EventsUIListViewItemBase::UpdateState() {
  if (const SDK::EventProgress* progress = ZarnEventsUtils::GetEventProgress(m_eventDefinition->id)) {
    // Progress goes before dates: a joined event stays InProgress or Completed even when it can no
    // longer be played.
    m_state = progress->completed ? State::Completed : State::InProgress;
  } else {
    m_state = EventsUIListViewBase::EventCanBePlayed(*m_eventDefinition) ? State::Available : State::UnAvailable;
  }
}

DEFINE_FIELDS(EventsUIListViewBase, Component, m_root, m_noEventsContainer, m_availableEventsContainer,
              m_availableEventsContent, m_defaultEventPrefab, m_customPrefabs, m_hideEventAfterCompletion);

void EventsUIListViewBase::Show(EventDefinitions definitions, OnEvent clickOnEvent) {
  m_eventsDefinitions = std::move(definitions);
  Initialize();
  Clean();
  // ShowUpcomingEvent compares this count with the limit, so it starts from 0 at each showing.
  m_numberOfUpcomingEvents = 0;
  for (const SDK::EventDefinition* definition : m_eventsDefinitions) {
    const SDK::EventProgress* progress = ZarnEventsUtils::GetEventProgress(definition->id);
    const bool isOver = progress && SDK::Events::IsEventCompletedAndClaimed(progress);
    if (!definition->hasSteps || (isOver && m_hideEventAfterCompletion)) continue;
    const bool isUpcoming = ShowUpcomingEvent(*definition);
    // An upcoming event passes even when CanShowEvent refuses it. One that satisfies both still
    // uses up an upcoming place.
    if (!CanShowEvent(*definition) && !isUpcoming) continue;
    if (isUpcoming) ++m_numberOfUpcomingEvents;

    Item& item = InstantiateEventItem(*GetEventItemPrefab(definition->id));
    item.Initialize(*definition, clickOnEvent);
    m_eventItems.push_back(item);
  }
  m_noEventsContainer->SetActive(m_eventItems.empty());
  m_availableEventsContainer->SetActive(!m_eventItems.empty());
  OnFillContent(m_eventsDefinitions);
  OnShow();
  m_root->SetActive(true);
}

void EventsUIListViewBase::Hide() {
  OnHide();
  m_root->SetActive(false);
}

void EventsUIListViewBase::Initialize() {
  // The flag is set before the hook runs, so a call from within the hook does nothing.
  if (!std::exchange(m_init, true)) OnInitialize();
}

void EventsUIListViewBase::Clean() {
  for (const Ref<Item>& item : std::exchange(m_eventItems, {})) DestroyEventItem(*item);
}

EventsUIListViewItemBase& EventsUIListViewBase::InstantiateEventItem(const Item& prefab) {
  return engine::Copy(prefab, m_availableEventsContent);
}

void EventsUIListViewBase::DestroyEventItem(Item& item) { engine::Destroy(item.GetObject()); }

Ref<EventsUIListViewItemBase> EventsUIListViewBase::GetEventItemPrefab(const std::string& id) {
  const auto custom = m_customPrefabs.find(id);
  // An event without a prefab of its own gets the default one.
  return custom == m_customPrefabs.end() ? m_defaultEventPrefab : custom->second;
}

bool EventsUIListViewBase::EventCanBePlayed(const SDK::EventDefinition& definition) {
  return definition.CanEventBePlayedInDate(ZarnEventsUtils::Now());
}

bool EventsUIListViewBase::EventHasMatch(const SDK::EventDefinition& definition) {
  return SDK::LoadedGameData().matches.GetAllTypes().Find(definition.matchTypeId) != nullptr;
}

bool EventsUIListViewBase::ShowUpcomingEvents() const {
  const int maximum = SDK::LoadedGameData().general.maxNumberOfUpcomingEvents;
  // With a maximum of 2, counts of 0, 1 and 2 pass and 3 does not. The first test is what lets a
  // maximum of 0 switch upcoming events off, since a count of 0 would pass the second.
  return maximum > 0 && m_numberOfUpcomingEvents <= maximum;
}

bool EventsUIListViewBase::ShowUpcomingEvent(const SDK::EventDefinition& definition) const {
  return definition.CanShowInUpcomingEvents(ZarnEventsUtils::Now()) && ShowUpcomingEvents();
}

}  // namespace Kalvon::ZarnVorda
