#pragma once
// One step of an event on its bar, with the picture of its reward.

#include "client/screens/chests/chest_picture.h"
#include "client/screens/events/event_detail_base.h"
#include "client/screens/events/event_reward.h"

namespace Kalvon::ZarnVorda {

class SpawnAndDirectVFXCurrencyAfterPurchase;

class ZarnEventsUIPreviewStepItem : public EventsUIPreviewStepItemBase {
  DECLARE_FIELDS();

 public:
  // These change its looks, not its state.
  void SetLocked();
  void SetAsActiveStep();
  engine::Tween SetCompleted(std::function<void()> onComplete = {});  // it grows and shrinks back
  void SetClaimed(bool claimed, bool spawnVfx = true);                // coins and gems fly into the top bar
  void SetProgress();                                                 // "4/6", and what is counted

  // Of the step's first condition; 0 without one.
  float GetCurrentProgress() const;
  float GetObjective() const;

  float BarPosition() const;  // where it begins, from the left end of its row

 private:
  void FillContent(const SDK::EventDefinition& event, const SDK::EventStepDefinition& step, State state) override;
  void SetOnClickAction(OnStep action) override;
  void ShowBackground(bool completed);
  void ShowReward(bool disabled);
  void SpawnVFX();
  const SDK::StatCondition* FirstCondition() const;

  Ref<Button> m_clickButton;
  Ref<Image> m_background, m_icon;
  Ref<Object> m_chestIconRoot, m_completed, m_unclaimedGlow;
  Ref<SpawnAndDirectVFXCurrencyAfterPurchase> m_spawnVFX;
  Ref<Text> m_progressText, m_conditionText;
  Colour m_progressNormal{}, m_progressCompleted{};
  std::string m_assetPrefix = "eventReward_", m_bgID = "stepPreviewBG", m_bgCompletedSufix = "_completed";
  std::string m_assetDisabledSufix = "_disabled", m_coinRewardSuffix = "coin";
  float m_maxScale = 1.1f, m_growAnimTime = 0.2f, m_shrinkAnimTime = 0.1f;

  Vec3 m_visualsInitialScale{1};
  EventReward m_reward;
  ChestPicture m_chestAssets;
};

// What the game's three views of one event share: these items, spread over a bar.
class EventStepsView : public EventsUIInfoBase {
  DECLARE_FIELDS();

 public:
  ZarnEventsUIPreviewStepItem* GetStepContainer(int step) const;  // from 1; null when there is none
  float GetBarProgress(int step) const;                           // where that step begins; before the first, the first
  void SetBarProgress(int step);
  engine::Slider& Slider() const { return *m_slider; }

  virtual void PointAt(ZarnEventsUIPreviewStepItem&) {}  // the player has tapped it

 protected:
  void SetGroupSpacing();  // from now on the bar's values are places along it

  Ref<engine::Slider> m_slider;
};

}  // namespace Kalvon::ZarnVorda
