/*
 * Builds the list of events in two sections, current and upcoming, and fills its items with names,
 * rewards and a running countdown. Show stores the events, clears the old items, sorts the events
 * into sections and starts loading their templates. The loader, driven by OnFrame, then calls
 * OnInitialize, which makes the items and fades the list in. The count of upcoming events is
 * shared with the base class, whose limit reads it, so it must be reset before the sections are
 * filled.
 */
#include "client/screens/events/event_list.h"

#include "client/app/menu/navigation_bar.h"
#include "client/app/menu/ui_manager.h"
#include "client/screens/common/currency_text.h"
#include "client/screens/events/event_info_popup.h"
#include "client/screens/events/event_reward_view.h"
#include "client/screens/events/events_utils.h"
#include "client/ui/common/views.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/base/json_tools.h"
#include "platform/engine/services/localization.h"
#include "sdk/gamedata/events.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr char kAssetPrefix[] = "EventsListItem/", kAssetSuffix[] = ".prefab";
constexpr char kDefaultAsset[] = "default", kDefaultComingSoonAsset[] = "defaultComingSoon";
constexpr char kEventsTabKey[] = "tab_button_events";

bool IsComingSoon(const SDK::EventDefinition& event) {
  // The start must lie strictly ahead: with a start of 5000, an event that can't be played is
  // coming at 4999 and no longer at 5000. One that has ended is neither playable nor coming.
  return !EventsUIListViewBase::EventCanBePlayed(event) && event.startDate > ZarnEventsUtils::Now();
}

std::optional<std::string> OwnItemPrefabId(const SDK::EventDefinition& event) {
  // The key depends on the moment, so an event can change its template once it opens. No value
  // means that the row names none.
  return event.sourceData[IsComingSoon(event) ? "comingSoonPrefabID" : "prefabID"].As<std::string>();
}

}  // namespace

// ---- The list

DEFINE_FIELDS(ZarnEventsUIListView, EventsUIListViewBase, m_header, m_upcomingContainer, m_defaultComingSoonPrefab,
              m_canvasGroup);

void ZarnEventsUIListView::Show(EventDefinitions events, OnEvent clickOnEvent) {
  // A fade left from the last showing would raise the alpha again while the new templates load.
  engine::KillTweens(*m_canvasGroup);
  m_canvasGroup->alpha = 0;
  m_eventsDefinitions = std::move(events);
  m_clickOnEvent = std::move(clickOnEvent);
  // OnInitialize appends to both lists of items, so they have to be emptied first.
  Clean();
  Initialize();
}

void ZarnEventsUIListView::Clean() {
  EventsUIListViewBase::Clean();
  // The member is emptied before the items go, so it doesn't hold items that are being destroyed.
  for (const Ref<Item>& item : std::exchange(m_upcomingEventItems, {})) DestroyEventItem(*item);
}

// A tap on the item may be what has brought the new list.
void ZarnEventsUIListView::DestroyEventItem(Item& item) {
  // Hidden at once, so that it doesn't stand beside the new items for the 0.1 seconds that its
  // object lives on.
  item.SetActive(false);
  engine::Destroy(item.GetObject(), 0.1f);
}

// Replaces the base's version, which runs once, so the load starts afresh at each Show. The
// sections must be filled before the assets are queued, because the template names are read from
// their events.
void ZarnEventsUIListView::Initialize() {
  m_assetsLoader.Reset();
  PopulateEventsToShow();
  AddEventsAssetsToLoad();
  m_assetsLoader.StartLoad();
}

bool ZarnEventsUIListView::CanShowEvent(const SDK::EventDefinition& event) {
  if (!event.hasSteps) return false;
  if (IsComingSoon(event)) return true;
  const SDK::EventProgress* progress = ZarnEventsUtils::GetEventProgress(event.id);
  // A completed event stays while it has rewards to claim, even if its dates no longer let it be
  // played. When completed events are not to be hidden, the dates decide below.
  if (progress && progress->completed && m_hideEventAfterCompletion) return !ZarnEventsUtils::ClaimedAllRewards(event);
  return EventCanBePlayed(event);
}

void ZarnEventsUIListView::PopulateEventsToShow() {
  m_activeEvents.clear();
  m_upcomingEvents.clear();
  m_numberOfUpcomingEvents = 0;
  // Sorts a copy, so the stored list keeps the caller's order. The sort is stable: events with the
  // same start stay in that order.
  EventDefinitions byStart = m_eventsDefinitions;
  std::ranges::stable_sort(byStart, {}, &SDK::EventDefinition::startDate);
  for (const SDK::EventDefinition* event : byStart) {
    if (!CanShowEvent(*event)) continue;
    if (!IsComingSoon(*event)) {
      // Current events are not counted, so they take no place from the upcoming ones.
      m_activeEvents.push_back(event);
    } else if (ShowUpcomingEvent(*event)) {
      // The limit looks at the running count, so it has to grow with each event admitted. As the
      // events come by start, the soonest get the places and a coming event that is refused
      // appears in neither section.
      m_upcomingEvents.push_back(event);
      ++m_numberOfUpcomingEvents;
    }
  }
}

void ZarnEventsUIListView::AddEventsAssetsToLoad() {
  for (const EventDefinitions* section : {&m_activeEvents, &m_upcomingEvents}) {
    for (const SDK::EventDefinition* event : *section) {
      if (const auto id = OwnItemPrefabId(*event)) m_assetsLoader.AddAssetToLoad(*id, kAssetPrefix, kAssetSuffix);
    }
  }
  // Queued even if every event names its own template, since FindEventItemPrefab falls back on
  // them when one is not there.
  m_assetsLoader.AddAssetToLoad(kDefaultAsset, kAssetPrefix, kAssetSuffix);
  m_assetsLoader.AddAssetToLoad(kDefaultComingSoonAsset, kAssetPrefix, kAssetSuffix);
}

// Runs as the loader's callback, not through the base's Initialize, and so once more for each
// load.
void ZarnEventsUIListView::OnInitialize() {
  InstantiateSectionEventsItems(m_activeEvents, m_eventItems, *m_availableEventsContent);
  InstantiateSectionEventsItems(m_upcomingEvents, m_upcomingEventItems, *m_upcomingContainer);
  // Judged by the events, not by the items made: an event whose template was not found still keeps
  // the "no events" notice away.
  const bool isEmpty = m_activeEvents.empty() && m_upcomingEvents.empty();
  m_header->SetActive(!isEmpty);
  m_noEventsContainer->SetActive(isEmpty);
  m_availableEventsContainer->SetActive(true);
  OnFillContent(m_eventsDefinitions);
  OnShow();
  m_root->SetActive(true);
  // Show left the alpha at 0, so the finished list appears from nothing in a third of a second.
  engine::FadeTo(*m_canvasGroup, 1, 0.33f);
}

void ZarnEventsUIListView::OnShow() {
  m_upcomingContainer->SetLast();
  // The container holds its own heading, which would otherwise stand over an empty section.
  m_upcomingContainer->SetActive(!m_upcomingEventItems.empty());
}

void ZarnEventsUIListView::InstantiateSectionEventsItems(const EventDefinitions& events, std::vector<Ref<Item>>& items,
                                                         Object& parent) {
  for (const SDK::EventDefinition* event : events) {
    if (const Item* prefab = FindEventItemPrefab(*event)) {
      items.emplace_back(engine::Copy(*prefab, parent))->Initialize(*event, m_clickOnEvent);
    } else {
      Logger::LogError("[ZarnEventsUIListView] prefab not found for event {} {} ", event->id, event->name);
    }
  }
}

// An event that names no template gets the default prefab set on this view. One that does gets the
// loaded template, or else the loaded default of its kind: a playable event naming "gold" falls
// back on "default", a coming one on "defaultComingSoon". The answer is null when neither was
// loaded, and the caller then skips the event with a log line.
const EventsUIListViewItemBase* ZarnEventsUIListView::FindEventItemPrefab(const SDK::EventDefinition& event) const {
  const std::optional<std::string> id = OwnItemPrefabId(event);
  if (!id) return (IsComingSoon(event) ? m_defaultComingSoonPrefab : m_defaultEventPrefab).Get();
  engine::Asset<engine::Template> loaded = m_assetsLoader.TryGetAsset(*id);
  if (!loaded) loaded = m_assetsLoader.TryGetAsset(IsComingSoon(event) ? kDefaultComingSoonAsset : kDefaultAsset);
  return loaded ? loaded->root->Get<ZarnEventsUIListViewItem>() : nullptr;
}

// ---- An item

DEFINE_FIELDS(ZarnEventsUIListViewItem, EventsUIListViewItemBase, m_title, m_time, m_description, m_winCounter,
              m_status, m_rewardDescription, m_onlyDateText, m_entryCurrency, m_reward, m_multipleReward,
              m_multipleReward2, m_openPreviewButton, m_infoButton, m_comingSoonTimeLocalizationKey,
              m_remainingTimeLocalizationKey, m_daysLocKey, m_hoursLocKey, m_minutesLocKey, m_secondsLocKey,
              m_timeShowCount, m_timerUpdateRate);

void ZarnEventsUIListViewItem::OnWake() {
  OnTap(m_infoButton, *this, [this] { ShowInstructions(); });
  engine::Localization::Changed().Add(*this, [this] {
    // The waking may come before Initialize has set an event. The texts are written again with the
    // state of the last filling, which is not worked out anew.
    if (m_eventDefinition) base::Detach(FillContent(m_eventDefinition, m_state));
  });
}

void ZarnEventsUIListViewItem::OnFrame() {
  const UIManager* menu = UIManager::Instance();
  // The countdown rests while another tab is open, and until the item has an event.
  if (m_eventDefinition && menu && menu->NavigationBar()->GetActiveTab(kEventsTabKey)) ShowCountdown();
}

Task<> ZarnEventsUIListViewItem::FillContent(const SDK::EventDefinition* event, State state) {
  SetText(m_title, ZarnLoc::GetEventName(event->id));
  SetText(m_status, base::NameOf(state));
  if (m_entryCurrency) ShowEntry(state);
  // Forgets the last written second, so that ShowCountdown writes even if no time has passed. A
  // change of language relies on this.
  m_lastTime.reset();
  ShowCountdown();
  if (m_description) m_description->text = ZarnLoc::GetEventDescription(event->id);
  if (m_winCounter) {
    // An event without step definitions counts as having 0 steps.
    const std::size_t steps = event->stepsDefinition ? event->stepsDefinition->steps.size() : 0;
    m_winCounter->text = ZarnLoc::GetEventWinCounter(std::to_string(ZarnEventsUtils::GetCompletedSteps(event->id)),
                                                     std::to_string(steps));
  }
  GetFeaturedReward();
  const std::optional<std::string> term = event->sourceData["assetDescription"].As<std::string>();
  SetText(m_rewardDescription, term ? ZarnLoc::GetTranslationOrDefault(*term) : "");
  co_return;
}

void ZarnEventsUIListViewItem::AddClickAction(OnEvent action) {
  OnTap(m_openPreviewButton, *this, [this, action] { action(*m_eventDefinition); });
}

void ZarnEventsUIListViewItem::ShowEntry(State state) {
  const SDK::EventDefinition::Price& entry = m_eventDefinition->entryCurrency;
  if (state == State::InProgress) {
    // A joined event invites him to play until its first step is completed, and from then on to
    // continue. In the other states the price is shown, with 0 for a free entry.
    const bool hasBegun = ZarnEventsUtils::GetCompletedSteps(m_eventDefinition->id) > 0;
    m_entryCurrency->SetLabelText(ZarnLoc::GetTranslationOrDefault(hasBegun ? "Common/continue" : "Common/play"));
  } else {
    m_entryCurrency->SetValue(entry.code, entry.IsFree() ? 0 : entry.amount);
  }
}

// To its start while that is still to come, else to its end.
void ZarnEventsUIListViewItem::ShowCountdown() {
  if (!m_time) return;
  const std::int64_t now = ZarnEventsUtils::Now();
  const bool isComing = m_eventDefinition->startDate > now;
  const std::optional<std::int64_t> date = isComing ? m_eventDefinition->startDate : m_eventDefinition->endDate;
  // An event without an end, or one whose end has come, shows no time.
  if (!date || *date <= now) return m_time->text.clear();

  // Milliseconds to whole seconds: 90,500 left gives 90.
  const std::int64_t left = (*date - now) / 1000;
  // This is called every frame, so it writes again only when enough seconds have gone. At a rate
  // of 1, a second call at 90 is dropped and 89 is written; at a rate of 60, the next text after
  // 90 comes at 30.
  if (m_lastTime && static_cast<float>(std::abs(left - *m_lastTime)) < m_timerUpdateRate) return;
  m_lastTime = left;
  const std::string countdown = ZarnEventsUtils::GetDateString(*date, m_timeShowCount, m_daysLocKey, m_hoursLocKey,
                                                               m_minutesLocKey, m_secondsLocKey);
  // The bare countdown goes to this label when the template has one, and m_time is then left as it
  // is. The template still needs m_time, since without it the method has already returned.
  if (m_onlyDateText) return SetText(m_onlyDateText, countdown);
  m_time->text = ZarnLoc::GetEventComingSoon(
      countdown, isComing ? m_comingSoonTimeLocalizationKey : m_remainingTimeLocalizationKey);
}

void ZarnEventsUIListViewItem::GetFeaturedReward() {
  const SDK::EventDefinition& event = *m_eventDefinition;
  std::string id;
  TryGetValueFromDic(event.sourceData, "id", id);
  EventReward::Parts parts;
  // The row's featured reward counts only if the row carries the event's own id.
  if (id == event.id) parts = EventReward::Split(event.sourceData["featuredAsset"].As<std::string>().value_or(""));
  // With no featured reward, the last step's asset stands in for it. Without steps the parts stay
  // empty.
  if (parts[0].empty() && event.stepsDefinition && !event.stepsDefinition->steps.empty()) {
    parts = EventReward::Split(event.stepsDefinition->steps.back().assetName);
  }

  const auto show = [](const Ref<ZarnEventsUIEventReward>& view, bool isShown, const EventReward::Parts& reward) {
    SetShown(view, isShown);
    if (view && isShown) view->SetReward(reward);
  };
  // One text can stand for two currencies, with the coins' quantity in parts[2] and the gems' in
  // parts[3]. With "100" and "5" there, the single view is hidden and the two others show 100
  // coins and 5 gems. Each gets parts of its own with the quantity in the third place, where
  // EventReward reads it.
  const bool isBoth = parts[1] == ZarnEventsUtils::kCoinsAndGems;
  show(m_reward, !isBoth, parts);
  show(m_multipleReward, isBoth, {parts[0], ZarnEventsUtils::kCoins, parts[2]});
  show(m_multipleReward2, isBoth, {parts[0], ZarnEventsUtils::kGems, parts[3]});
}

void ZarnEventsUIListViewItem::ShowInstructions() {
  ZarnEventsPopup* popup = ZarnEventsPopup::Instance();
  if (!popup) return;
  popup->ShowInstructions(*m_eventDefinition);
  // The popup is filled first and appears 0.12 seconds later, so it never opens on the previous
  // event's texts.
  popup->DelayedShow(0.12f);
}

}  // namespace Kalvon::ZarnVorda
