#pragma once
// The panel behind Home's menu button.

#include "client/app/core/singleton.h"

namespace Kalvon::SDK {
class MenuState;
}

namespace Kalvon::ZarnVorda {

// Holds its buttons for those who give them their meaning. Each may be absent.
class ZarnOptionsMenu : public MonoSingleton<ZarnOptionsMenu> {
  DECLARE_FIELDS();

 public:
  const Ref<Button>& LogButton() const { return m_logButton; }
  const Ref<Button>& TrainingButton() const { return m_trainingButton; }
  const Ref<Button>& SettingsButton() const { return m_settingsButton; }
  const Ref<Button>& ChallengesButton() const { return m_challengesButton; }
  const Ref<Button>& ComunityButton() const { return m_comunityButton; }
  const Ref<Button>& DebugButton() const { return m_debugButton; }
  const Ref<Button>& TrainingCampButton() const { return m_trainingCampButton; }

 private:
  Ref<Button> m_logButton, m_trainingButton, m_settingsButton, m_challengesButton, m_comunityButton, m_debugButton,
      m_trainingCampButton;
};

// The plain form.
class Menu : public MonoSingleton<Menu> {
  DECLARE_FIELDS();

 public:
  void Show() { m_visualRoot->SetActive(true); }
  void Show(SDK::MenuState& state);  // the settings button runs that state's command, as long as the state lasts
  void Hide() { m_visualRoot->SetActive(false); }
  bool IsBeingShown() const { return m_visualRoot->ActiveSelf(); }
  void ShowLeaderboards();
  void ShowSettings();

  const Ref<Button>& SettingsButton() const { return m_settingsBtn; }
  const Ref<Button>& LeaderboardsButton() const { return m_leaderboardsBtn; }
  const Ref<Button>& HelpButton() const { return m_help; }
  const Ref<Button>& CloseButton() const { return m_closeBtn; }

 private:
  void OnStart() override;

  Ref<Object> m_visualRoot;
  Ref<Button> m_closeBtn, m_settingsBtn, m_leaderboardsBtn, m_help;
  base::HandlerId m_menuAction = 0;
};

}  // namespace Kalvon::ZarnVorda
