#pragma once
// The Division tab of the rankings: with a podium, a countdown, and a word in place of the group between seasons.

#include "client/app/screens/loading_ball.h"
#include "client/screens/progress/division_screen_base.h"
#include "client/ui/controls/scroll_buttons.h"

namespace Kalvon::ZarnVorda {

class ZarnDivisionController : public DivisionController {
  DECLARE_FIELDS();

 public:
  void Show() override { base::Detach(OpenSeason()); }
  void Hide() override;
  void ToggleScreens() override;

  static bool IsDivisionFeatureUnlocked();
  static std::string GetCountdown(std::optional<std::int64_t> remainingMs);  // none: the season has no end

  // For the tooltips of the chests, which stand outside the list and follow it.
  Object* DivisionChestPopupParent() const { return m_divisionChestPopupParent.Get(); }
  ScrollView* ScrollRect() const { return m_scrollRect.Get(); }

 private:
  void OnFrame() override;
  Task<> OpenSeason();
  Task<> CheckIfDivisionIsActive();
  void ResetViews();
  void SetCurrentDivision();
  void SetLoading(bool loading);
  void SetDivisionsUnavailableMessage(bool show);

  void OnStartLoadingDivisions() override { SetLoading(true); }
  void OnFinishLoadingDivisions(bool error) override;
  void OnStartLoadingLeaderBoards() override { SetLoading(true); }
  void OnFinishLoadingLeaderBoards(bool error) override;
  void ShowDivisionError() override;
  void ScrollTo(ScrollView& view, const Object& element) override;
  const DivisionPlayerUIView& RowTemplateFor(const SDK::DivisionGroupRank& entry,
                                             const DivisionPlayerUIView& ofZone) const override;
  const DivisionUIView& EntryTemplateFor(const SDK::DivisionDefinition& definition) const override;
  void SetDivisionName(int id) override;
  void SetResetLabel(const std::string&) override {}
  std::string GetDefaultNoDataFoundMessage() const override { return {}; }

  Ref<Text> m_currentDivision, m_divisionsResetLabel;
  Ref<CanvasGroup> m_leaderBoardsGroup;
  Ref<ZarnFastScroll> m_fastScroll;
  Ref<DivisionPlayerUIView> m_firstPlace, m_secondPlace, m_thirdPlace;
  Ref<DivisionUIView> m_currentDivisionUIView, m_goldDivisionUIView, m_silverDivisionUIView, m_bronzeDivisionUIView;
  Ref<Object> m_rootUnavailableMessage, m_blocker, m_divisionChestPopupParent;
  std::vector<Ref<Object>> m_timerHolder;
  Ref<LoadingBall> m_loading;
  Ref<ScrollView> m_scrollRect;

  std::string m_currentUserDivision;
  std::optional<bool> m_isAnyActiveDivision;  // the last answer
  bool m_isCheckingSeason = false;
};

}  // namespace Kalvon::ZarnVorda
