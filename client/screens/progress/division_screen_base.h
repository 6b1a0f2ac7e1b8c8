#pragma once
// The player's group in the running season, in its three zones, and a second page with all divisions. This is the flow
// and the rule of the zones; the game shows ZarnDivisionController.

#include "client/engine.h"
#include "client/screens/progress/division_rows.h"

namespace Kalvon::SDK {
struct DivisionGroupRank;
}

namespace Kalvon::ZarnVorda {

class DivisionController : public Component {
  DECLARE_FIELDS();

 public:
  virtual void Show() { base::Detach(Open()); }
  virtual void Hide();
  virtual void ToggleScreens();  // between the two pages
  void ShowProfile(const std::string& playFabId);

  bool IsActive() const { return m_visualRoot->ActiveInScene(); }
  bool IsFetchingData() const { return m_isFetchingData; }

 protected:
  void OnStart() override;
  Task<> Open();
  void BuildDivisionsUI();

  virtual void OnStartLoadingDivisions();
  virtual void OnFinishLoadingDivisions(bool error);
  virtual void OnStartLoadingLeaderBoards();
  virtual void OnFinishLoadingLeaderBoards(bool error);
  virtual void ShowDivisionError();
  virtual void ScrollTo(ScrollView& view, const Object& element);
  virtual const DivisionPlayerUIView& RowTemplateFor(const SDK::DivisionGroupRank&,
                                                     const DivisionPlayerUIView& ofZone) const {
    return ofZone;
  }
  virtual const DivisionUIView& EntryTemplateFor(const SDK::DivisionDefinition&) const { return *m_divisionUIView; }
  virtual void SetDivisionName(int id);
  virtual void SetResetLabel(const std::string& nextRunTime);
  virtual std::string GetDefaultNoDataFoundMessage() const { return "No data found."; }

  Ref<DivisionPlayerUIView> m_divisionPlayerUIViewNormal;
  Ref<DivisionUIView> m_divisionUIView;
  Ref<Object> m_visualRoot, m_leaderBoardContentRoot, m_leaderBoards, m_divisions;
  Ref<Text> m_divisionNameLabel, m_divisionNextRunTimeLabel;
  bool m_isInitializingDivision = false;  // after a failure until the player has been told

 private:
  Task<bool> InitDivision();
  Task<> LoadLeaderBoard();
  Task<> FollowLeaderBoard();
  void BuildLeaderBoardUI();
  void InstantiateDivisionPrefab(const SDK::DivisionGroupRank& entry, const DivisionPlayerUIView& ofZone);
  void ScrollToElement(const Object& element);

  Ref<DivisionPlayerUIView> m_divisionPlayerUIViewPromote, m_divisionPlayerUIViewDemote,
      m_divisionPlayerUIViewHighlight;
  Ref<Object> m_divisionSeparatorPromote, m_divisionSeparatorDemote, m_divisionsContentRoot;
  Ref<Text> m_fetchingDataLabel;
  std::map<std::string, Ref<DivisionPlayerUIView>> m_divisionPlayerUIViewList;  // by player id
  bool m_isFetchingData = false;
};

}  // namespace Kalvon::ZarnVorda
