#pragma once
// The game's list of events: those that the player can open now, and below them those that come soon.

#include "client/app/content/addressable_asset.h"
#include "client/screens/events/event_list_base.h"

namespace Kalvon::ZarnVorda {

class ZarnCurrencyText;
class ZarnEventsUIEventReward;

// An event's row in the game data may name its own template in EventsListItem/,
// so the list is built when they have been loaded.
class ZarnEventsUIListView : public EventsUIListViewBase {
  DECLARE_FIELDS();

 public:
  void Show(EventDefinitions events, OnEvent clickOnEvent) override;

 private:
  void OnFrame() override { m_assetsLoader.Update(); }
  void Initialize() override;
  void Clean() override;
  void DestroyEventItem(Item& item) override;
  bool CanShowEvent(const SDK::EventDefinition& event) override;
  void OnInitialize() override;
  void OnFillContent(const EventDefinitions&) override {}
  void OnShow() override;
  void OnHide() override {}

  void PopulateEventsToShow();
  void AddEventsAssetsToLoad();
  void InstantiateSectionEventsItems(const EventDefinitions& events, std::vector<Ref<Item>>& items, Object& parent);
  const Item* FindEventItemPrefab(const SDK::EventDefinition& event) const;

  Ref<Object> m_header, m_upcomingContainer;  // the first child of the second is its heading
  Ref<Item> m_defaultComingSoonPrefab;
  Ref<CanvasGroup> m_canvasGroup;

  OnEvent m_clickOnEvent;
  EventDefinitions m_activeEvents, m_upcomingEvents;
  std::vector<Ref<Item>> m_upcomingEventItems;
  AddressableAssetList<engine::Template> m_assetsLoader{[this] { OnInitialize(); }};
};

// Its template may leave out whatever it likes.
class ZarnEventsUIListViewItem : public EventsUIListViewItemBase {
  DECLARE_FIELDS();

  void OnWake() override;
  void OnFrame() override;
  Task<> FillContent(const SDK::EventDefinition* event, State state) override;
  void AddClickAction(OnEvent action) override;
  void ShowEntry(State state);
  void ShowCountdown();
  void GetFeaturedReward();
  void ShowInstructions();

  Ref<Text> m_title, m_time, m_description, m_winCounter, m_status, m_rewardDescription, m_onlyDateText;
  Ref<ZarnCurrencyText> m_entryCurrency;
  Ref<ZarnEventsUIEventReward> m_reward, m_multipleReward, m_multipleReward2;
  Ref<Button> m_openPreviewButton, m_infoButton;
  std::string m_comingSoonTimeLocalizationKey, m_remainingTimeLocalizationKey;
  std::string m_daysLocKey = "Events/days1", m_hoursLocKey = "Events/hours1";
  std::string m_minutesLocKey = "Events/minutes1", m_secondsLocKey = "Events/seconds1";
  int m_timeShowCount = 2;
  float m_timerUpdateRate = 1;

  std::optional<std::int64_t> m_lastTime;  // the seconds that were left when the countdown was written
};

}  // namespace Kalvon::ZarnVorda
