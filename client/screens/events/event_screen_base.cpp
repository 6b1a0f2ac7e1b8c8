/*
 * Runs a screen of events that switches between a list and the page of one event. Enabling it
 * subscribes to changes of availability and to the new day, then calls Show, which draws the list
 * if the feature is unlocked. A tap on the list leads to the join view or, when the player has
 * progress in the event, to the view of a joined event; joining moves from the first to the
 * second. Subclasses change these steps through the virtual methods.
 */
#include "client/screens/events/event_screen_base.h"

#include "client/app/core/app_core.h"
#include "client/screens/events/events_utils.h"
#include "client/ui/popups/response_popup.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/user/signed_in.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(EventsUIBase, Component, m_root, m_listView, m_infoView, m_linearEventView, m_accumulativeEventView);

void EventsUIBase::OnEnable() {
  SDK::Core* core = SDK::Core::Instance();
  if (!core) return;
  m_availability =
      core->OnEventAvailabilityChanged.Add([this](const SDK::EventDefinition&, bool) { RefreshListView(); });
  m_newDay = core->OnNewDay.Add([this] { OpenAnew(); });
  Show();
}

void EventsUIBase::OnDisable() {
  m_availability.End();
  m_newDay.End();
}

void EventsUIBase::Show() {
  const auto sayLocked = [] { TellPlayer("Feature lock Events"); };
  if (UnityCore::UnlockThresholds(UnityCore::UnlockThesholdsFeature::Events, sayLocked)) return ShowEvents();
  m_root->SetActive(false);
}

void EventsUIBase::ShowEvents() {
  for (const Ref<EventsUIInfoBase>& view : {m_infoView, m_linearEventView, m_accumulativeEventView}) view->Hide();
  RefreshListView();
  OnShow();
  m_root->SetActive(true);
}

// The tables of the new day have other events, though some go by the same names.
void EventsUIBase::OpenAnew() {
  // Looked up before Show, because ShowEvents hides the views and IsBeingShowed would then find
  // none. The id is searched in the loaded tables, so an event that is gone gives null.
  const SDK::EventDefinition* onPage = nullptr;
  for (const Ref<EventsUIInfoBase>& view : {m_infoView, m_linearEventView, m_accumulativeEventView}) {
    if (view->IsBeingShowed()) onPage = SDK::LoadedGameData().events.definitions.Find(view->Event()->id);
  }
  Show();
  if (onPage && EventsUIListViewBase::EventCanBePlayed(*onPage)) OnClickListEventItem(*onPage);
}

void EventsUIBase::Hide() {
  OnHide();
  m_root->SetActive(false);
}

// A progress record is enough, even with no step completed.
bool EventsUIBase::IsUserOnEvent(std::string_view eventId) { return ZarnEventsUtils::GetEventProgress(eventId); }

void EventsUIBase::RefreshListView() {
  EventDefinitions all;
  // The list receives pointers into the loaded tables, not copies, so it must be rebuilt when they
  // are replaced.
  for (const SDK::EventDefinition& definition : SDK::LoadedGameData().events.definitions) all.push_back(&definition);
  m_listView->Show(std::move(all), [this](const SDK::EventDefinition& tapped) { OnClickListEventItem(tapped); });
}

void EventsUIBase::OnClickListEventItem(const SDK::EventDefinition& definition) {
  if (!EventsUIListViewBase::EventCanBePlayed(definition)) return;
  IsUserOnEvent(definition.id) ? ShowJoinedEvent(definition) : ShowJoinView(definition);
}

void EventsUIBase::OnJoinEvent(const SDK::EventDefinition& definition) {
  m_infoView->Hide();
  ShowJoinedEvent(definition);
  RefreshListView();
}

void EventsUIBase::ShowJoinView(const SDK::EventDefinition& definition) {
  m_infoView->Show(definition, [this](const SDK::EventDefinition& joined) { OnJoinEvent(joined); });
}

void EventsUIBase::ShowJoinedEvent(const SDK::EventDefinition& definition) {
  (definition.accumulateStats ? m_accumulativeEventView : m_linearEventView)->Show(definition);
}

}  // namespace Kalvon::ZarnVorda
