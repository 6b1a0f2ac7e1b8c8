#pragma once
// The days of the player's login bonus in their plain form, with a button that claims today's. The cycle may name a
// panel that tells what it is about. The game shows ZarnTimedLoginUI.

#include "client/app/core/singleton.h"
#include "client/screens/progress/login_bonus_steps.h"

namespace Kalvon::ZarnVorda {

class TimedLoginUI : public MonoSingleton<TimedLoginUI> {
  DECLARE_FIELDS();

 public:
  virtual void Show();
  bool ShowIfReady();  // when today's time has come
  virtual void Hide();
  virtual void HideInfo();
  void ClaimCurrent() { base::Detach(ClaimCurrentAsync()); }
  bool IsBeingShown() const { return m_root->ActiveSelf(); }

 protected:
  enum class InfoLoad { Shown, NoAsset, InvalidAddress, Failed };

  void OnStart() override;
  virtual void SubscribeToUserDataReceivedEvent();
  virtual void OnFeatureLocked();
  virtual void OnFeatureInactive();
  virtual Task<> FillCycle(bool forceWait);
  virtual void FillSteps(bool forceWait);
  virtual Task<> ClaimCurrentAsync();
  virtual Task<> OnClaimComplete(bool forceWait) { return FillCycle(forceWait); }

  Task<InfoLoad> LoadInfo();  // of the active cycle; the panel is shown or hidden by the outcome
  static bool IsStepClaimable();
  static void ShowMessage(std::string_view message);

  Ref<Object> m_root, m_stepsArea, m_infoRoot;
  Ref<TimedLoginStepBaseUI> m_stepPrefab;
  Ref<Button> m_infoCloseButton, m_closeButton;
  bool m_waiting = false;  // for today's time to come
  bool m_claiming = false;

 private:
  void OnFrame() override;
  void HideInfoPanel();

  Ref<Object> m_infoContainer;
  Ref<Button> m_openButton, m_claimButton;
  std::string m_errorLocalizationKey = "Errors/default_msg";
  std::vector<Ref<TimedLoginStepBaseUI>> m_steps;
  base::Subscription m_userData;
};

}  // namespace Kalvon::ZarnVorda
