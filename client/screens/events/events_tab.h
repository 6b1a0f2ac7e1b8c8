#pragma once
// The events tab of the menu. Nobody presses a button for a step's reward:
//
//   the tab is seen -> each step that is completed and not claimed: shown on its event's page -> claimed -> opened
//                   -> when the last match has not completed its step: the try that it has cost

#include <set>

#include "client/app/core/singleton.h"
#include "client/screens/events/event_reward.h"
#include "client/screens/events/event_screen_base.h"

namespace Kalvon::SDK {
struct BundleDefinition;
class ItemCollection;
}  // namespace Kalvon::SDK

namespace Kalvon::ZarnVorda {

class ZarnEventsUIEventInfo;
class ZarnUnlockThresholds;

// The list, or the lock over it.
class ZarnEventSectionUI : public EventsUIBase {
  DECLARE_FIELDS();

 public:
  void Show() override;
  void MakeWayFor(EventsUIInfoBase& page, const SDK::EventDefinition& event);  // shows the event there
  bool BackToList();                                                           // from an event's page

 private:
  void OnWake() override;
  void OnDisable() override;
  void OnClickListEventItem(const SDK::EventDefinition& definition) override;
  void OnJoinEvent(const SDK::EventDefinition& definition) override;
  void OnShow() override;
  void OnHide() override {}

  Ref<Text> m_title;
  Ref<ZarnUnlockThresholds> m_lockView;
  base::Subscription m_userLevel;  // while it is locked
};

class ZarnEventsUI : public MonoSingleton<ZarnEventsUI> {
  DECLARE_FIELDS();

 public:
  ZarnEventSectionUI& EventSectionUI() const { return *m_eventSectionUI; }
  bool IsPresenting() const { return m_turn.Running(); }  // what the last match has brought

  // Presents the next of the rewards of the step that was claimed last.
  void ShowStepReward(const SDK::BundleDefinition* stepReward, const SDK::EventDefinition& event,
                      const SDK::EventStepDefinition& step);
  bool FinishStepReward() const { return m_totalPopUps == m_currentPopUp + 1; }
  void Reset();

 private:
  void OnStart() override;
  Routine CheckEventsStepsCompleted();
  void ClaimNewSteps();
  void TakeTurn(std::function<Routine()> show);
  Routine SetProgressBar(const SDK::EventDefinition* event, const SDK::EventStepDefinition* step);
  Routine ShowFailedTry(const SDK::EventDefinition* event);
  Task<> ClaimStepReward(const SDK::EventDefinition& event, const SDK::EventStepDefinition& step);
  void ShowStepReward(const SDK::EventStepDefinition& step, const SDK::ItemCollection& chestRewards);

  Ref<ZarnEventsUIEventInfo> m_eventInfo;
  Ref<ZarnEventSectionUI> m_eventSectionUI;
  float m_checkStepsCompletedDelay = 1.5f;

  engine::RoutineHandle m_turn;
  std::set<const SDK::EventStepDefinition*> m_stepsWithTurn;  // one that is refused waits for the next menu
  std::vector<EventReward> m_listRewards;
  int m_currentPopUp = -1, m_totalPopUps = -1;
};

}  // namespace Kalvon::ZarnVorda
