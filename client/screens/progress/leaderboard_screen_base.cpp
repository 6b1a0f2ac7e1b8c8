/*
 * Shows a ranking as a scrolling list that grows by pages. A request is started through AwaitPage,
 * while its result arrives separately through the client's event in FillData, which updates known
 * rows and adds new ones. The two meet in m_openRequest: FillData sets it to 0, and a request that
 * still finds its own number there afterwards counts as lost. m_canUpdate keeps OnFrame from
 * asking while a page is awaited. The row list must stay sorted by position, because its front and
 * back decide what is asked for next.
 */
#include "client/screens/progress/leaderboard_screen_base.h"

#include "client/screens/common/feature_lock.h"
#include "client/ui/common/views.h"
#include "platform/base/main_queue.h"
#include "sdk/core/core.h"
#include "sdk/social/leaderboard_client.h"
#include "sdk/social/leaderboard_data.h"
#include "sdk/user/signed_in.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr int kStartingItemsInLeaderboard = 40;
// Near the top this is the distance left to scroll; at the bottom it is the distance pulled past
// the end.
constexpr float kPageTriggerDistance = 200;
constexpr std::int64_t kPauseAfterLostPageMs = 3000;

SDK::LeaderboardClient& WorldRanking() { return *SDK::RunningCore().LeaderboardClient(); }

int PositionOf(const Ref<BaseLeaderboardItem>& row) { return row->LeaderBoardData().position; }

}  // namespace

DEFINE_FIELDS(LeaderboardsUI, MonoSingleton, m_visualRoot, m_closeBtn, m_descriptionValue, m_scrollRect, m_itemPrefabs,
              m_statisticName, m_openOnPlayerPos, &LeaderboardsUI::Show, &LeaderboardsUI::Hide);

void LeaderboardsUI::OnSingletonAwake() {
  OnTap(m_closeBtn, *this, [this] { Hide(); });
}

void LeaderboardsUI::Show() {
  const bool isUnlocked = CheckFeatureLock("Leaderboards");
  if (isUnlocked) Initialize();
  m_visualRoot->SetActive(isUnlocked);
}

void LeaderboardsUI::Hide() {
  if (!IsBeingShown()) return;
  DestroyChildren(m_scrollRect->content->GetObject(), &m_itemPrefabs->GetObject());
  m_currentLeaderboardDataList.clear();
  m_onLoadAction.End();
  m_currentPlayerPos = m_topPos = nullptr;
  // A request still under way now finds a number other than its own and stops without touching the
  // closed screen. m_requestCount is not reset: if request 1 is pending and the screen reopens
  // with request 2, the late 1 cannot be taken for 2.
  m_openRequest = 0;
  m_canUpdate = false;
  m_scrollRect->StopMovement();
  m_visualRoot->SetActive(false);
}

// ---- Asking for pages

void LeaderboardsUI::Initialize() {
  SDK::LeaderboardClient& client = WorldRanking();
  // Subscribed before the request goes out, so that its page cannot arrive unheard.
  m_onLoadAction = client.LoadedLeaderboard.Add([this](const Page& page) { FillData(page); });
  client.SetupRequest(m_statisticName, kStartingItemsInLeaderboard);
  m_topPos = nullptr;
  m_focusOnPlayer = m_openOnPlayerPos;
  base::Detach(AwaitPage(m_openOnPlayerPos ? client.RequestPlayerScore() : client.RequestFirst()));
}

// The next page wants a pull beyond the end, or the true end would ask for one again and again.
void LeaderboardsUI::OnFrame() {
  if (!m_canUpdate || m_currentLeaderboardDataList.empty() || !m_scrollRect->ActiveAndEnabled()) return;
  const float scrolled = m_scrollRect->content->AnchoredPosition().y;
  // With content 4000 high and a view of 1000, end is 3000: the previous page is asked for at 200
  // or less, the next at 3200 or more. Content shorter than the view gives 0 rather than a
  // negative end.
  const float end = std::max(m_scrollRect->content->Height() - m_scrollRect->View()->Height(), 0.0f);
  if (scrolled <= kPageTriggerDistance) LoadPreviousPositions();
  // Asked again because LoadPreviousPositions may just have started a request, and one frame must
  // not start two.
  if (m_canUpdate && scrolled >= end + kPageTriggerDistance) LoadNextPositions();
}

void LeaderboardsUI::LoadPreviousPositions() {
  // Position 0 is the top of the ranking, so nothing lies above it.
  if (m_currentLeaderboardDataList.empty() || PositionOf(m_currentLeaderboardDataList.front()) == 0) return;
  m_topPos = m_currentLeaderboardDataList.front();
  Logger::Log("<color=red>Requesting previous</color>");
  base::Detach(AwaitPage(WorldRanking().RequestPrevious()));
}

// From the last row: the page that came last may have been a previous one.
void LeaderboardsUI::LoadNextPositions() {
  if (m_currentLeaderboardDataList.empty()) return;
  // Without a top row FillData skips the reordering and the scrolling, so new rows simply join at
  // the end and the view stays where it is.
  m_topPos = nullptr;
  Logger::Log("<color=red>Requesting next</color>");
  base::Detach(AwaitPage(WorldRanking().RequestNext(PositionOf(m_currentLeaderboardDataList.back()))));
}

// The client tells of a page that has come, but not of one that is lost.
Task<> LeaderboardsUI::AwaitPage(Task<> request) {
  m_canUpdate = false;
  const int number = m_openRequest = ++m_requestCount;
  co_await request;
  // The number differs if FillData has taken the page, Hide has closed the screen or a newer
  // request has begun. In each case this one has nothing left to do.
  if (m_openRequest != number) co_return;
  OnPageLost();
  // Without the pause OnFrame would ask again on the very next frame, as the list still rests at
  // the same end. The number is compared once more afterwards, since the screen may have closed or
  // asked anew meanwhile.
  co_await base::MainQueue::Delay(kPauseAfterLostPageMs);
  if (m_openRequest == number) m_canUpdate = true;
}

// ---- Rows

void LeaderboardsUI::FillData(const Page& page) {
  m_openRequest = 0;
  SetText(m_descriptionValue, m_statisticName);
  const bool isFirstPage = m_currentLeaderboardDataList.empty();
  if (isFirstPage) Logger::Log("leaderboardDatas : {}", page.size());
  for (const SDK::LeaderboardData& entry : page) {
    // Pages may overlap when players change places between requests. Matching by player updates
    // the row in place instead of showing someone twice.
    const auto known = std::ranges::find_if(m_currentLeaderboardDataList, [&](const auto& row) {
      return row->LeaderBoardData().playFabId == entry.playFabId;
    });
    known != m_currentLeaderboardDataList.end() ? (*known)->UpdateData(entry) : AddDataToList(entry);
  }
  if (m_topPos) ReorderList();
  // The flag is spent by the first page, so later pages do not pull the view back to the player.
  if (std::exchange(m_focusOnPlayer, false) && m_currentPlayerPos) ScrollToRow(*m_currentPlayerPos);
  m_canUpdate = m_openOnPlayerPos || !isFirstPage;
}

void LeaderboardsUI::AddDataToList(const SDK::LeaderboardData& entry) {
  if (!FilterItem(entry)) return;
  BaseLeaderboardItem& row = engine::Copy(*m_itemPrefabs, m_scrollRect->content->GetObject());
  row.SetActive(true);
  // The entry must be in the row before IsOwn is asked below, and before the list is sorted by
  // position.
  row.Initialize(entry);
  m_currentLeaderboardDataList.push_back(row);
  if (!row.IsOwn()) return;
  row.GetObject().name = "Current Player";
  m_currentPlayerPos = row;
}

// The row that was first stays at the top of the view.
void LeaderboardsUI::ReorderList() {
  // A previous page is appended like any other: rows 40 to 79 followed by 20 to 39 become 20 to 79
  // here. Moving each row to the last place in that order then gives the objects on screen the
  // same sequence as the list.
  std::ranges::stable_sort(m_currentLeaderboardDataList, {}, PositionOf);
  for (const Ref<BaseLeaderboardItem>& row : m_currentLeaderboardDataList) row->GetObject().SetLast();
  ScrollToRow(*std::exchange(m_topPos, nullptr));
}

void LeaderboardsUI::ScrollToRow(const BaseLeaderboardItem& row) {
  Rect& content = *m_scrollRect->content;
  // Rows just added or moved have no valid offsets until the layout is rebuilt. A row whose top
  // lies at -1500 then puts the content at 1500, which brings that row to the top of the view.
  // Leftover momentum is stopped, and rows near the end are held within the content.
  RebuildLayoutNow(content);
  content.SetAnchoredPosition({0, -row.GetRect()->OffsetMax().y});
  m_scrollRect->StopMovement();
  m_scrollRect->KeepWithinContent();
}

}  // namespace Kalvon::ZarnVorda
