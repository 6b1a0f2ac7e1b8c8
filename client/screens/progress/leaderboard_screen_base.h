#pragma once
// The ranking of the world by one statistic. It opens around the player and grows by a page at either end; rows stay,
// and are known by their player.

#include "client/app/core/singleton.h"
#include "client/screens/progress/leaderboard_rows.h"

namespace Kalvon::ZarnVorda {

class LeaderboardsUI : public MonoSingleton<LeaderboardsUI> {
  DECLARE_FIELDS();

 public:
  virtual void Show();
  virtual void Hide();
  bool IsBeingShown() const { return m_visualRoot->ActiveSelf(); }

  void LoadPreviousPositions();
  void LoadNextPositions();
  const std::vector<Ref<BaseLeaderboardItem>>& Rows() const { return m_currentLeaderboardDataList; }

 protected:
  using Page = std::vector<SDK::LeaderboardData>;

  void OnSingletonAwake() override;
  virtual void Initialize();  // asks for the first page
  virtual void FillData(const Page& page);
  virtual bool FilterItem(const SDK::LeaderboardData&) const { return true; }
  virtual void OnPageLost() {}

  Ref<Object> m_visualRoot;
  Ref<ScrollView> m_scrollRect;
  Ref<BaseLeaderboardItem> m_currentPlayerPos;

 private:
  void OnFrame() override;
  Task<> AwaitPage(Task<> request);
  void AddDataToList(const SDK::LeaderboardData& entry);
  void ReorderList();
  void ScrollToRow(const BaseLeaderboardItem& row);

  Ref<Button> m_closeBtn;
  Ref<Text> m_descriptionValue;
  Ref<BaseLeaderboardItem> m_itemPrefabs;
  std::string m_statisticName = "skillRating";
  bool m_openOnPlayerPos = true;

  std::vector<Ref<BaseLeaderboardItem>> m_currentLeaderboardDataList;  // from the top
  Ref<BaseLeaderboardItem> m_topPos;                                   // while a previous page is under way
  base::Subscription m_onLoadAction;
  int m_openRequest = 0, m_requestCount = 0;  // 0: no page is awaited
  bool m_canUpdate = false, m_focusOnPlayer = false;
};

}  // namespace Kalvon::ZarnVorda
