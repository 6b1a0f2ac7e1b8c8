#pragma once
// What every view of one event has: the row of its steps, and the two roads that begin there.
//
//   JoinToEvent:  OnJoinToEvent -> the request -> OnSuccessJoinToEvent or OnFailJoinToEvent
//   BattleEvent:  OnStartBattle -> [locked: the request -> OnUnlockEvent] -> OnSuccessStartBattle or OnFailStartBattle

#include "client/screens/events/event_list_base.h"
#include "sdk/gamedata/events.h"
#include "sdk/gamedata/response_code.h"

namespace Kalvon::ZarnVorda {

// Its state is that of its last filling.
class EventsUIPreviewStepItemBase : public Component {
  DECLARE_FIELDS();

 public:
  enum class State { Incomplete, Complete, Claimed };
  using OnStep = std::function<void(const SDK::EventDefinition&, const SDK::EventStepDefinition&)>;

  void Initialize(const SDK::EventDefinition& event, const SDK::EventStepDefinition& step, OnStep action);
  void ReFill();
  const SDK::EventStepDefinition* StepDefinition() const { return m_stepDefinition; }

 protected:
  virtual void FillContent(const SDK::EventDefinition& event, const SDK::EventStepDefinition& step, State state) = 0;
  virtual void SetOnClickAction(OnStep action) = 0;
  virtual void OnStateChange(State) {}  // told only of the return to Incomplete with which each update begins
  void UpdateState();

  const SDK::EventStepDefinition* m_stepDefinition = nullptr;
  const SDK::EventDefinition* m_eventDefinition = nullptr;
  State m_state = State::Incomplete;
};

class EventsUIInfoBase : public Component {
  DECLARE_FIELDS();

 public:
  using StepItem = EventsUIPreviewStepItemBase;

  virtual void Show(const SDK::EventDefinition& definition, OnEvent onJoinEventAction = {});
  void Hide(const OnEvent& onHideAction = {});
  bool IsBeingShowed() const { return m_root->ActiveInScene(); }
  const SDK::EventDefinition* Event() const { return m_eventDefinition; }  // the one that was shown last

  Task<> JoinToEvent();
  virtual void BattleEvent();

  int GetNumberOfSteps() const { return static_cast<int>(Steps().size()); }
  int GetCompletedSteps() const;
  bool CanJoinToEvent() const;
  virtual bool IsEventLocked() const;  // also while he has not joined

 protected:
  using Code = SDK::ResponseCode;

  virtual void OnInitialize() {}
  virtual void OnFillContent(const SDK::EventDefinition&) {}
  virtual void OnJoinToEvent(const SDK::EventDefinition&) {}
  virtual void OnSuccessJoinToEvent(const SDK::EventDefinition&) {}
  virtual void OnFailJoinToEvent(const SDK::EventDefinition&, Code, const std::string& /*message*/) {}
  virtual void OnStartBattle(const SDK::EventDefinition&) {}
  virtual void OnSuccessStartBattle(const SDK::EventDefinition&) {}
  virtual void OnFailStartBattle(const SDK::EventDefinition&, Code, const std::string& /*message*/) {}
  virtual void OnHide(const OnEvent& onHideAction);  // runs it
  virtual void OnShow() {}
  virtual void FillPayData() {}
  virtual void OnUnlockEvent(Code code, bool success, const std::string& message);
  virtual void OnClickStepAction(const SDK::EventDefinition&, const SDK::EventStepDefinition&) {}

  virtual StepItem& InstantiateStepItem(const StepItem& prefab);
  virtual void DestroyStepItem(StepItem& item);
  virtual Task<> UnlockEvent();

  void Initialize();  // once
  void Clean();
  void AddStepItems();
  void SpreadStepItems(float width);  // the first and the last sit at the ends of a bar that is so wide
  void StartBattle();
  std::span<const SDK::EventStepDefinition> Steps() const;

  Ref<Object> m_root, m_stepsContainer, m_stepsContent, m_stepInfoContainer;
  OnEvent OnJoinEventAction;
  std::vector<Ref<StepItem>> m_previewStepItems;
  const SDK::EventDefinition* m_eventDefinition = nullptr;

 private:
  const StepItem& GetStepItemPrefab(const std::string& id) const;
  void JoinResult(Code code, bool success, const std::string& message);

  Ref<StepItem> m_defaultPreviewStepPrefab;
  std::map<std::string, Ref<StepItem>> m_customPreviewStepPrefabs;  // by event id
  bool m_init = false;
};

}  // namespace Kalvon::ZarnVorda
