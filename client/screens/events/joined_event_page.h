#pragma once
// An event that the player has joined: how far he is, the tries that he has lost, and the way into its next match.

#include "client/screens/events/event_page.h"

namespace Kalvon::ZarnVorda {

class AdjustItemInsideScreen;
class ZarnEventsUIEventReward;

// One try. Its mark is seen once it is lost.
class ZarnEventsFailItem : public Component {
  DECLARE_FIELDS();

 public:
  void SetFailed(float animDuration, float delay);
  void Hide();

 private:
  void OnWake() override;

  Ref<Image> m_image;
};

class ZarnEventsUIEventInfo : public EventPage {
  DECLARE_FIELDS();

 public:
  void BattleEvent() override;

  // After a match. The step looks as before it, the bar moves on to it, and it is done. Steps count from 1.
  Routine AnimateToNextStep(int step);
  void AnimateLastFailedStep();
  void ShowDetails(const SDK::EventDefinition& event,
                   const SDK::EventStepDefinition& step);  // while the event is shown

 private:
  void OnFrame() override;
  void OnInitialize() override;
  void OnFillContent(const SDK::EventDefinition& event) override;
  void OnShow() override { m_stepInfoContainer->SetActive(false); }
  void OnClickStepAction(const SDK::EventDefinition& event, const SDK::EventStepDefinition& step) override;
  void PointAt(ZarnEventsUIPreviewStepItem& item) override { MoveToolTip(*item.GetRect()); }
  void OnSuccessStartBattle(const SDK::EventDefinition& event) override;  // the menu comes back to it
  Task<> UnlockEvent() override;
  void OnUnlockEvent(Code code, bool success, const std::string& message) override;
  void OnFailJoinToEvent(const SDK::EventDefinition& event, Code code, const std::string& message) override;

  void ShowBattleLabel(bool isLocked);
  void ShowStepProgress();
  void SetProgressBarPosition();
  void SetCompleted(bool completed);
  void SetTries();
  int LostTries() const;
  void MoveToolTip(const Rect& stepIcon);

  Ref<Text> m_winCounter, m_winContainerText, m_instruction, m_losses, m_completedMessage;
  Ref<Button> m_battleEventButton, m_infoButton;
  Ref<AdjustItemInsideScreen> m_tooltip;
  float m_stepOffset = 12, m_tooltipOffset = 3;
  std::vector<Ref<ZarnEventsUIEventReward>> m_rewards;
  std::vector<Ref<Object>> m_completedObjects;
  std::string m_playText = "Common/play", m_continueText = "Common/continue";
  Ref<Object> m_failHolder;  // its parent is the panel of the tries
  Ref<ZarnEventsFailItem> m_failItemPrefab;

  std::vector<Ref<ZarnEventsFailItem>> m_tries;
};

}  // namespace Kalvon::ZarnVorda
