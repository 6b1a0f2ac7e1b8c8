/*
 * Declares the tabbed rankings screen on top of LeaderboardsUI, which supplies the rows of the
 * global list. The public tab methods all go through ShowTab, so contents and locks change in one
 * place, and the overrides of loading keep the loading sign in step.
 */
#pragma once
// The rankings behind Home's trophies: the player's division, the world and his friends, each behind its own lock.

#include "client/screens/common/feature_lock.h"
#include "client/screens/progress/division_screen.h"
#include "client/screens/progress/leaderboard_screen_base.h"
#include "client/ui/controls/header_tabs.h"
#include "client/ui/popups/fade_background.h"

namespace Kalvon::ZarnVorda {

class ZarnLeaderboardUI : public LeaderboardsUI {
  DECLARE_FIELDS();

 public:
  // Null when there is no instance or when it is of another kind.
  static ZarnLeaderboardUI* Instance() { return dynamic_cast<ZarnLeaderboardUI*>(LeaderboardsUI::Instance()); }

  void Show() override;
  void Hide() override;
  void ShowDivisionsTab() { ShowTab("Divisions"); }
  void ShowLeaderboardsTab() { ShowTab("Global"); }
  void ShowFriendsTab() { ShowTab("Friends"); }

  ZarnDivisionController* DivisionController() const { return m_divisionController.Get(); }

 private:
  // A scroll position between 0 and 1, below which GetPlayerPosition moves its stop one row
  // further down.
  static constexpr float kScrollCorrection = 0.4f;

  void OnStart() override;
  // Knows "Divisions", "Global" and "Friends". With another name all three contents stay hidden.
  void ShowTab(const std::string& tab);
  void Initialize() override;
  void FillData(const Page& page) override;
  void OnPageLost() override;
  void GetPlayerPosition();
  void SetLoadingAnimationState(bool state);

  Ref<FadeBackgroundUI> _fade;
  Ref<HeaderTabs> m_tabs;
  Ref<Button> m_divisionsTab, m_leaderboardsTab, m_friendsTab;
  Ref<ZarnFastScroll> m_fastScroll;
  Ref<ZarnUnlockThresholds> m_leaderboardLockView, m_divisionsLockView, m_friendsLockView;
  Ref<Object> m_leaderboardContent, m_divisionsContent, m_friendsContent, m_globalLeaderboardLoading, m_emptyMessage;
  Ref<ZarnDivisionController> m_divisionController;
};

}  // namespace Kalvon::ZarnVorda
