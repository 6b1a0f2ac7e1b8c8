#pragma once
// The pages that can be swiped through while an opponent is looked for. The game data offers some to each segment of
// players, and one of each kind is shown.

#include "client/app/content/addressable_asset.h"
#include "platform/base/value.h"

namespace Kalvon::ZarnVorda {

class SwipeManager;
class TabButton;

enum class EMatchmakingType { Spotlight, PlayerCombos, PlayerTips, PlayerCounter };

struct MatchmakingUtilInfoDefinition {
  std::string segment, assetId;
  EMatchmakingType type = EMatchmakingType::Spotlight;
};

// The game data's two tables. They are read anew for each wait.
class MatchmakingUtilInfo {
 public:
  using Definitions = std::vector<MatchmakingUtilInfoDefinition>;

  explicit MatchmakingUtilInfo(const base::Value& sourceData);

  const Definitions* TryGetInfoData(std::string_view segment) const;   // in the table's order; null for none
  Definitions Choose(const std::vector<std::string>& segments) const;  // without a segment: of "Default"

 private:
  void Build(const base::Value& sourceData);
  void BuildDataFromSetup(const base::Value& sourceData);
  std::map<EMatchmakingType, int> GetRandomizeList(const Definitions& candidates) const;

  std::map<std::string, Definitions, std::less<>> m_matchmakingUtilInfoData;
  std::map<std::string, int> m_maxNumberOfTips;
};

// A dot for each page.
class MatchmakingNavigationManager : public Component {
  DECLARE_FIELDS();

 public:
  void Setup(int length);
  void ClearTabs();
  void SelectTab(int index);
  int CurrentIndex() const { return m_currentIndex; }

 private:
  Ref<TabButton> m_tabPrefab;
  Ref<Object> m_container;
  int m_currentIndex = -1;
  std::vector<Ref<TabButton>> m_tabs;
};

class MatchmakingInfoWindowUI : public Component {
  DECLARE_FIELDS();

 public:
  void Setup();  // for an online match only
  void Reset();
  void SetActiveSwipe(bool enable);

  void FadeContainer(float endValue, float duration, std::function<void()> onComplete = {});  // both of the next
  void FadeWindowsContainer(float endValue, float duration, std::function<void()> onComplete = {});
  void FadeTapWindowsContainer(float endValue, float duration, std::function<void()> onComplete = {});

 private:
  void OnWake() override;
  void OnFrame() override { m_assetsLoader.Update(); }
  void OnDisable() override { Reset(); }
  void OnInitialize();

  Ref<CanvasGroup> m_infoWindowsContainer, m_infoTapWindowsContainer;
  Vec2 m_scaleItem{1536, 2048};
  float m_fadeDuration = 1.25f;
  Ref<MatchmakingNavigationManager> m_navigationManager;
  Ref<SwipeManager> m_swipeManager;

  AddressableAssetList<engine::Template> m_assetsLoader{[this] { OnInitialize(); }};
  MatchmakingUtilInfo::Definitions m_matchmakingUtilInfo;  // the chosen ones
};

}  // namespace Kalvon::ZarnVorda
