/*
 * Chooses the pages for a wait, loads their templates and puts copies of them on the screen with a
 * dot for each. Setup reads the two tables, takes the chosen definitions and queues their assets;
 * when the loader is done, its callback runs OnInitialize, which creates the pages, then the dots,
 * then fades both in. Swiping reports the new page to the dots. Reset undoes all of this and also
 * runs at the start of Setup, so a new wait begins with empty containers.
 */
#include "client/match/start/info_windows.h"

#include "client/match/start/group_fade.h"
#include "client/match/start/player_looks.h"
#include "client/ui/controls/swipe_manager.h"
#include "client/ui/controls/tab_button.h"
#include "platform/base/json_tools.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(MatchmakingNavigationManager, Component, m_tabPrefab, m_container);
DEFINE_FIELDS(MatchmakingInfoWindowUI, Component, m_infoWindowsContainer, m_infoTapWindowsContainer, m_scaleItem,
              m_fadeDuration, m_navigationManager, m_swipeManager);

// ---- Which pages

MatchmakingUtilInfo::MatchmakingUtilInfo(const base::Value& sourceData) {
  Build(sourceData);
  BuildDataFromSetup(sourceData);
}

// Groups the rows by segment and keeps the table's order within each. A row without a segment is
// skipped, since nothing could look it up; the other two columns are logged when absent but do not
// drop the row.
void MatchmakingUtilInfo::Build(const base::Value& sourceData) {
  constexpr auto kLog = base::EOnNotFound::LogError;
  base::Value sheet;
  if (!base::TryGetList(sourceData, "matchmaking", sheet, kLog)) {
    return Logger::LogError("[MatchmakingUtilInfo.Build] sheet is null...");
  }
  for (const base::Value& row : sheet.Items()) {
    MatchmakingUtilInfoDefinition definition;
    if (!base::TryGetString(row, "segment", definition.segment, kLog)) continue;
    base::TryGetString(row, "asset_id", definition.assetId, kLog);
    std::int32_t type = 0;
    base::TryGetInt(row, "type_id", type, kLog);
    // The number in the table is the position in the enum: 0 is Spotlight, 1 PlayerCombos, 2
    // PlayerTips, 3 PlayerCounter. Reordering the enum would change the meaning of the data.
    definition.type = static_cast<EMatchmakingType>(type);
    m_matchmakingUtilInfoData[definition.segment].push_back(definition);
  }
}

void MatchmakingUtilInfo::BuildDataFromSetup(const base::Value& sourceData) {
  constexpr auto kLog = base::EOnNotFound::LogError;
  base::Value sheet;
  if (!base::TryGetList(sourceData, "matchmakingSetup", sheet, kLog)) {
    return engine::Log(engine::LogKind::Error, "[MatchmakingInfoWindowUI.BuildDataFromSetup] sheet is null...");
  }
  for (const base::Value& row : sheet.Items()) {
    std::string segment;
    std::int32_t limit = 0;
    base::TryGetString(row, "segment", segment, kLog);
    base::TryGetInt(row, "maxNumberOfTips", limit, kLog, 3);
    // The first row of a segment wins, as try_emplace leaves an existing limit alone.
    m_maxNumberOfTips.try_emplace(segment, limit);
  }
}

// The pointer leads into the map, so it must not outlive this object. Choose returns copies, which
// is why Setup may call it on a temporary.
const MatchmakingUtilInfo::Definitions* MatchmakingUtilInfo::TryGetInfoData(std::string_view segment) const {
  auto found = m_matchmakingUtilInfoData.find(segment);
  return found == m_matchmakingUtilInfoData.end() ? nullptr : &found->second;
}

// Joins what the segments offer into one list, then picks from it by index. Without any limits
// from the setup table nothing is chosen. "Default" stands in for an empty list of segments, not
// for segments that the table doesn't have.
MatchmakingUtilInfo::Definitions MatchmakingUtilInfo::Choose(const std::vector<std::string>& segments) const {
  if (m_maxNumberOfTips.empty()) return {};
  Definitions candidates;
  for (const std::string& segment : segments.empty() ? std::vector<std::string>{"Default"} : segments) {
    if (const Definitions* offered = TryGetInfoData(segment)) std::ranges::copy(*offered, back_inserter(candidates));
  }

  const std::map<EMatchmakingType, int> positions = GetRandomizeList(candidates);
  Definitions chosen;
  std::set<int> taken;
  for (const MatchmakingUtilInfoDefinition& candidate : candidates) {
    const int position = positions.at(candidate.type);
    // Candidates of one kind share a position, and two kinds can end up on the same one. The set
    // lets an index through once, so no candidate is copied twice. The lookup above can't fail,
    // because GetRandomizeList enters the kind of each candidate.
    if (taken.insert(position).second) chosen.push_back(candidates[position]);
  }
  return chosen;
}

// Of a kind that is offered again, one of the last few is drawn.
std::map<EMatchmakingType, int> MatchmakingUtilInfo::GetRandomizeList(const Definitions& candidates) const {
  std::map<EMatchmakingType, int> positions;
  const int count = static_cast<int>(candidates.size());
  for (int i = 0; i < count; ++i) {
    // The first candidate of a kind takes its own index. Each later one of that kind may draw
    // again and overwrite the result, so the last draw counts.
    if (positions.try_emplace(candidates[i].type, i).second) continue;
    auto limit = m_maxNumberOfTips.find(candidates[i].segment);
    // A limit below 1 keeps the earlier position, and keeps zero out of the remainder below.
    if (limit == m_maxNumberOfTips.end() || limit->second < 1) continue;
    // With i = 2 and a limit of 3 the remainder is 0, 1 or 2, which gives position 2, 1 or 0. A
    // position already in use moves up by one.
    int position = i - engine::RandomInt(0, limit->second + 1) % limit->second;
    if (std::ranges::any_of(positions, [&](const auto& entry) { return entry.second == position; })) ++position;
    // Early draws can fall below zero: i = 1 with a remainder of 2 gives -1, which becomes 0.
    positions[candidates[i].type] = std::clamp(position, 0, count - 1);
  }
  return positions;
}

// ---- The dots

void MatchmakingNavigationManager::Setup(int length) {
  // Returns before ClearTabs, so a length of 0 leaves the present dots in place.
  if (length == 0) return Logger::LogWarning("[MatchmakingNavigationManager.Setup] length is invalid...");
  ClearTabs();
  for (int i = 0; i < length; ++i) m_tabs.emplace_back(engine::Copy(*m_tabPrefab, m_container));
}

// Does nothing until dots have been made; after that it empties the whole container, including
// children that Setup did not add. The current index stays as it was.
void MatchmakingNavigationManager::ClearTabs() {
  if (m_tabs.empty()) return;
  m_tabs.clear();
  if (m_container) engine::DestroyChildren(*m_container);
}

void MatchmakingNavigationManager::SelectTab(int index) {
  m_currentIndex = index;
  for (const Ref<TabButton>& tab : m_tabs) tab->RecalculateSiblings();
  // An index out of range is remembered but clicks nothing, and a dot that is already on isn't
  // clicked again.
  if (index >= 0 && index < std::ssize(m_tabs) && !m_tabs[index]->IsOn()) m_tabs[index]->InvokeClick();
}

// ---- The pages

void MatchmakingInfoWindowUI::OnWake() {
  m_swipeManager->OnPageChanged.Add(*this, [this](int page) { m_navigationManager->SelectTab(page); });
}

void MatchmakingInfoWindowUI::Setup() {
  // Outside an online match even the Reset is skipped.
  if (!IsOnlineMatch()) return;
  Reset();
  const SDK::Core& core = *SDK::Core::Instance();
  std::vector<std::string> segments;
  if (const auto& known = core.User()->Segments()) segments.assign(known->begin(), known->end());
  m_matchmakingUtilInfo = MatchmakingUtilInfo(core.GameData()->sourceData).Choose(segments);
  for (const MatchmakingUtilInfoDefinition& window : m_matchmakingUtilInfo) {
    m_assetsLoader.AddAssetToLoad(window.assetId, "MatchmakingListItem/", ".prefab");
  }
  m_assetsLoader.StartLoad();
}

void MatchmakingInfoWindowUI::OnInitialize() {
  Object& container = m_infoWindowsContainer->GetObject();
  for (const MatchmakingUtilInfoDefinition& window : m_matchmakingUtilInfo) {
    // A template that did not load is left out. The dots are therefore counted from the
    // container's children and not from the chosen definitions.
    if (const engine::Asset<engine::Template> page = m_assetsLoader.TryGetAsset(window.assetId)) {
      engine::Copy(*page->root, container).GetRect()->SetSizeDelta(m_scaleItem);
    }
  }
  // With no page at all the containers stay invisible, as Reset left them.
  if (container.ChildCount() == 0) return;
  m_navigationManager->Setup(container.ChildCount());
  m_swipeManager->Setup();
  FadeContainer(1, m_fadeDuration);
}

// Also turns swiping back on, which the waiting screen switches off when the search ends. The
// pages are destroyed before the swipe manager is set up again, so that it doesn't pick up the old
// ones.
void MatchmakingInfoWindowUI::Reset() {
  SetActiveSwipe(true);
  FadeContainer(0, 0);
  m_matchmakingUtilInfo.clear();
  m_assetsLoader.Reset();
  if (m_navigationManager) m_navigationManager->ClearTabs();
  if (m_infoWindowsContainer) engine::DestroyChildren(m_infoWindowsContainer->GetObject());
  if (m_swipeManager) m_swipeManager->Setup();  // it forgets the pages
}

void MatchmakingInfoWindowUI::SetActiveSwipe(bool enable) {
  if (m_swipeManager) m_swipeManager->SetActiveInput(enable);
}

void MatchmakingInfoWindowUI::FadeContainer(float endValue, float duration, std::function<void()> onComplete) {
  FadeWindowsContainer(endValue, duration);
  // The callback goes to one of the two fades, so it runs once; both have the same duration.
  FadeTapWindowsContainer(endValue, duration, std::move(onComplete));
}

void MatchmakingInfoWindowUI::FadeWindowsContainer(float endValue, float duration, std::function<void()> onComplete) {
  FadeGroup(m_infoWindowsContainer, endValue, duration, std::move(onComplete));
}

void MatchmakingInfoWindowUI::FadeTapWindowsContainer(float endValue, float duration,
                                                      std::function<void()> onComplete) {
  FadeGroup(m_infoTapWindowsContainer, endValue, duration, std::move(onComplete));
}

}  // namespace Kalvon::ZarnVorda
