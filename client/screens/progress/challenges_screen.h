#pragma once
// The popup that holds the achievements and the daily challenges, and the small things that follow its two tabs.

#include "client/app/core/singleton.h"
#include "client/app/menu/progress_bars.h"
#include "client/ui/controls/badge.h"
#include "client/ui/controls/header_tabs.h"

namespace Kalvon::ZarnVorda {

class FadeBackgroundUI;
class ZarnAchievementsController;
class ZarnDailyChallengesController;

// Choosing a tab loads its list anew.
class ZarnChallengesHeaderTabs : public HeaderTabs {
  DECLARE_FIELDS();

 public:
  void Initialize() override;
  void ShowAchievements();
  void ShowDailyChallenges();

 private:
  Ref<ZarnAchievementsController> m_achievementsUI;
  Ref<ZarnDailyChallengesController> m_dailyChallengesUI;
  std::string m_achievementsTabID = "Achievements", m_dailyChallengesTabID = "DailyChallenges";
};

class ZarnChallengesUI : public MonoSingleton<ZarnChallengesUI> {
  DECLARE_FIELDS();

 public:
  void Show();  // at the achievements
  void Hide() { m_root->SetActive(false); }
  void ShowAchievements();
  void ShowDailyChallenges();  // while those are locked, the achievements

 private:
  void OnStart() override;

  Ref<ZarnChallengesHeaderTabs> m_headerTabs;
  Ref<Object> m_root;
  Ref<Button> m_closeButton;
  Ref<FadeBackgroundUI> m_fadeBackground;
};

// How many are finished, claimed or not; counted whenever their tab is shown.
class ZarnAchievementsBar : public ZarnBarUI {
  DECLARE_FIELDS();

  void OnStart() override;
  void UpdateBarProgress();
};

class ZarnDailyChallengesBar : public ZarnBarUI {
  DECLARE_FIELDS();

  void OnStart() override;
  void UpdateBarProgress();
};

// From the coming of a new day's challenges until the player has seen them, also over a restart.
class ZarnNewDailyChallengesBadge : public ZarnCustomBadge {
  DECLARE_FIELDS();

  void OnStart() override;
};

}  // namespace Kalvon::ZarnVorda
