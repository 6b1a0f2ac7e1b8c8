#pragma once
// What every list of events has: one item for each event that it shows, made anew at each showing.

#include "client/engine.h"

namespace Kalvon::SDK {
struct EventDefinition;
}

namespace Kalvon::ZarnVorda {

using OnEvent = std::function<void(const SDK::EventDefinition&)>;
using EventDefinitions = std::vector<const SDK::EventDefinition*>;

// Its state is that of its last filling.
class EventsUIListViewItemBase : public Component {
  DECLARE_FIELDS();

 public:
  enum class State { UnAvailable, Available, InProgress, Completed };

  void Initialize(const SDK::EventDefinition& definition, OnEvent onClick);
  Task<> ReFill();
  const SDK::EventDefinition* Event() const { return m_eventDefinition; }

 protected:
  virtual Task<> FillContent(const SDK::EventDefinition* definition, State state) = 0;
  virtual void AddClickAction(OnEvent action) = 0;
  void UpdateState();

  const SDK::EventDefinition* m_eventDefinition = nullptr;
  State m_state = State::UnAvailable;
};

class EventsUIListViewBase : public Component {
  DECLARE_FIELDS();

 public:
  using Item = EventsUIListViewItemBase;

  virtual void Show(EventDefinitions definitions, OnEvent clickOnEvent);
  void Hide();

  static bool EventCanBePlayed(const SDK::EventDefinition& definition);
  static bool EventHasMatch(const SDK::EventDefinition& definition);

 protected:
  virtual void OnInitialize() = 0;
  virtual void OnFillContent(const EventDefinitions& definitions) = 0;
  virtual void OnHide() = 0;
  virtual void OnShow() = 0;
  virtual bool CanShowEvent(const SDK::EventDefinition& definition) = 0;

  virtual void Initialize();  // once
  virtual void Clean();
  virtual Item& InstantiateEventItem(const Item& prefab);
  virtual void DestroyEventItem(Item& item);
  virtual Ref<Item> GetEventItemPrefab(const std::string& id);

  // One more is admitted while the count has not passed the game data's maximum: that makes one more than it says.
  bool ShowUpcomingEvents() const;
  bool ShowUpcomingEvent(const SDK::EventDefinition& definition) const;

  Ref<Object> m_root, m_noEventsContainer, m_availableEventsContainer, m_availableEventsContent;
  Ref<Item> m_defaultEventPrefab;
  std::map<std::string, Ref<Item>> m_customPrefabs;  // by event id
  bool m_hideEventAfterCompletion = true;

  EventDefinitions m_eventsDefinitions;
  std::vector<Ref<Item>> m_eventItems;
  int m_numberOfUpcomingEvents = 0;

 private:
  bool m_init = false;
};

}  // namespace Kalvon::ZarnVorda
