#pragma once
// What every screen of events has: their list, a view to join one, and views for those that the player has joined.

#include "client/screens/events/event_detail_base.h"

namespace Kalvon::ZarnVorda {

class EventsUIBase : public Component {
  DECLARE_FIELDS();

 public:
  virtual void Show();  // or says that the feature is locked
  void ShowEvents();
  void Hide();

  static bool IsUserOnEvent(std::string_view eventId);

 protected:
  virtual void OnClickListEventItem(const SDK::EventDefinition& definition);
  virtual void OnJoinEvent(const SDK::EventDefinition& definition);
  virtual void RefreshListView();
  virtual void OnShow() = 0;
  virtual void OnHide() = 0;

  // While it is enabled, the list follows the events that open and close.
  void OnEnable() override;
  void OnDisable() override;

  void OpenAnew();  // with the event that was open, if it still is
  void ShowJoinView(const SDK::EventDefinition& definition);
  void ShowJoinedEvent(const SDK::EventDefinition& definition);

  Ref<Object> m_root;
  Ref<EventsUIListViewBase> m_listView;
  Ref<EventsUIInfoBase> m_infoView, m_linearEventView, m_accumulativeEventView;

 private:
  base::Subscription m_availability, m_newDay;
};

}  // namespace Kalvon::ZarnVorda
