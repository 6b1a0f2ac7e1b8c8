#pragma once
// The game's login bonus. It comes by itself when a day is ready, and claims it without being asked:
//
//   the cycle's panel, at the first opening -> the days -> the claim -> coins fly, a card is celebrated, a chest opens

#include "client/screens/progress/login_bonus_base.h"

namespace Kalvon::ZarnVorda {

class SpawnAndDirectVFX;
class ZarnChaseSingleCardReward;

// The cycle as it was: the claim of its last day moves the player on to the next.
struct TimedLoginCycleInfo {
  TimedLoginCycleInfo() = default;
  explicit TimedLoginCycleInfo(const SDK::TimedLoginCycle& cycle);

  int lastStepIndex = 0, currentStepIndex = 0;
  std::string celebrationAsset, currentActiveCycleID;
};

class ZarnTimedLoginUI : public TimedLoginUI {
  DECLARE_FIELDS();

 public:
  static constexpr char TutorialEvent[] = "timed_login_bonus_close";
  static ZarnTimedLoginUI* Instance() { return dynamic_cast<ZarnTimedLoginUI*>(TimedLoginUI::Instance()); }

  void Show() override;
  void Hide() override;
  void HideInfo() override;  // and goes on to the days
  void Back();               // what a tap beside it does
  void TutorialShow();       // only during the first run
  void ShowInfoPopup();
  void ClaimImmediatelyIfHasNoInfo();
  void AddOpenEventToButton(Button& button);

  static const TimedLoginReward* GetCycleChaseReward();  // null when the cycle has none
  const TimedLoginCycleInfo& GetLastStepCycleInfo() const { return m_lastStepInfo; }
  ZarnTimedLoginStepUI* GetActiveLoginStep() const;  // the view of the day that is ready
  bool ChaseRewardClaimed() const { return m_chaseRewardClaimed; }

  // A note on this device.
  static void SetCycleCompleted();
  static bool IsCycleCompleted();

  // What a chest shows of the received items: of coins and gems only what exceeds those of the day, which fly.
  static SDK::ItemCollection RemoveCurrencyFromItemCollection(const SDK::ItemCollection& received,
                                                              const std::vector<ZarnTimedLoginStepUI::Reward>& ofStep);

 private:
  void OnStart() override;
  void SubscribeToUserDataReceivedEvent() override {}  // the days must stay as they are while a reward is shown
  void OnFeatureLocked() override { Refuse("TimedLogin/locked"); }
  void OnFeatureInactive() override { Refuse("TimedLogin/notAvailable"); }
  void Refuse(std::string_view term);
  Task<> FillCycle(bool forceWait) override;
  Task<> ChooseChaseStep();
  Task<> LoadAndOpenInfoPopup();
  void FillSteps(bool forceWait) override;
  Task<> ClaimCurrentAsync() override;
  Task<> OnClaimComplete(bool forceWait) override;
  void SaveLasActiveCycleInfo();

  Routine PresentRewards(SDK::ItemCollection items);
  Routine FlyCurrency(ZarnTimedLoginStepUI::Reward reward);
  Routine CelebrateCard(TimedLoginReward reward);
  Routine OpenChest(const TimedLoginReward* reward, SDK::ItemCollection items);

  Ref<SpawnAndDirectVFX> m_coinsDirectVfx, m_gemsDirectVfx;
  Ref<ZarnChaseSingleCardReward> rewardPopup;
  Ref<Button> m_infoOkButton;
  Ref<TimedLoginStepBaseUI> m_chaseChestStepPrefab;
  Ref<ScrollView> m_stepsScrollRect;
  int m_activatScrollRectIfStepsAreGreaterThan = 7;
  float m_durationAnimation = 1;

  Ref<TimedLoginStepBaseUI> m_chaseStepPrefab;
  AddressableAsset<engine::Template> m_loadedChaseRewardAsset;
  TimedLoginCycleInfo m_lastStepInfo;
  bool m_firstTimeOpen = true, m_isFillingCycles = false, m_isClaimingRewards = false;
  bool m_canClaim = false, m_chaseRewardClaimed = false;
};

// The way to it from the daily challenges, with the time until the next day.
class ZarnTimedLoginButton : public Component {
  DECLARE_FIELDS();

  void OnStart() override;
  void OnFrame() override;
  void HideEntryPoint();

  Ref<Button> m_timedLoginOpenButton;
  Ref<Text> m_timerText;
  Ref<Object> m_timerRectTransform, m_entryPointRectTransform;
};

}  // namespace Kalvon::ZarnVorda
