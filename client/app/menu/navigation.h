#pragma once
// Pages side by side, of which one is seen. The player changes it by a drag, a swipe or a tab; code does so by index.

#include <set>

#include "client/ui/common/input_controller.h"
#include "game/tutorial/handlers.h"

namespace Kalvon::ZarnVorda {

class NavigationTarget;
class TabButton;

class Navigation : public Component, public IDraggable, public INavigation {
  DECLARE_FIELDS();

 public:
  static constexpr char KTutorialBlockerID[] = "tutorial";
  static inline bool AutoDisableOnStart = true;  // whether the first-run tutorial finds the menu blocked

  void Activate();  // takes the drags and swipes
  // One tab for each page. With names, changes by the player are reported.
  void Setup(int index, const std::vector<Ref<TabButton>>& tabs, std::vector<std::string> analyticTabNames = {});

  int Index() const { return m_index; }
  Rect& Content() const { return *m_content; }
  void SetIndex(int index, bool animate) override { SetIndex(index, animate, false); }
  void SetIndex(int index, bool animate, bool forced);  // blockers do not hold these three
  void StartTransition(int index, float duration);
  void ForceStartTransition(int index, float duration);
  bool TryTransitionToDirection(int direction);  // 1: to the right, -1: to the left

  // Only the main menu's can be blocked. Holders of one id share it: the first to remove it does so for all.
  bool IsEnabled() const { return m_navigationBlockers.empty(); }
  void AddNavigationBlocker(const std::string& id);
  void RemoveNavigationBlocker(const std::string& id);
  bool IsToggeable() const { return m_isToggeable; }  // while it is not, the menu's manager changes no blocker
  void SetIsToggeable(bool toggleable) { m_isToggeable = toggleable; }

  // Whether the gesture is the navigation's. A list in a page takes it at the start, and may hand it back.
  bool IsBeingFocused() const { return m_isBeingFocused; }
  void SetIsBeingFocused(bool focused) { m_isBeingFocused = focused; }

  Event<int> OnStartTransitionEvent;
  Event<> OnBeginDragEvent, OnDragEvent, OnDropEvent, OnTransitionFinished;

  void OnBeginDrag(Vec2 inputPosition, int fingerId) override;
  void OnDrag(Vec2 inputPosition, int fingerId) override;
  void OnDrop(Vec2 inputPosition, int fingerId) override;
  void OnCancel(int fingerId) override;

 private:
  static constexpr int kNoFinger = -1;

  void OnWake() override;
  void OnStart() override;
  void OnLateFrame() override;
  void OnDisable() override;

  void OnTab(int index, bool hideTopBar);
  void OnSwipe(ESwipeDirection direction);
  float Travel(Vec2 inputPosition) const;
  void Release(int fingerId, float offset);
  bool TakesGesture() const { return m_isBeingFocused && !m_transition && IsEnabled(); }
  void MoveToPage(float duration);
  void ShowPages(int first, int last);
  void HideTopBar(bool topBarActive);
  void BlockDuringFirstRun();
  void RefreshInputBlocker();
  void Report(std::string_view accessType, int index) const;

  Ref<Object> m_inputBlocker;
  Ref<Rect> m_content;
  float m_dragResistance = 0.5f, m_dragThreshold = 10, m_edgeDragResistance = 0.1f;
  engine::Curve m_transitionCurve{{{0, 0, 0, 2}, {1, 1, 0, 0}}};
  bool m_isMainMenuNavigation = false;
  float m_dragDistanceToTransition = 0.35f;  // of a page's width
  float m_externalTransitionDuration = 0.4f, m_internalTransitionDuration = 0.25f;
  Ref<Object> m_topBar;

  Ref<NavigationTarget> m_target;
  std::vector<Ref<CanvasGroup>> m_tabsCanvasGroups;
  std::vector<std::string> m_analyticsTabNames;
  std::set<std::string> m_navigationBlockers;
  std::vector<base::Subscription> m_tabClicks;
  base::Subscription m_swipes;
  engine::Tween m_movement;
  int m_index = 0, m_maxIndex = 0, m_dragFinger = kNoFinger;
  float m_originalPositionX = 0;  // where the current page rests
  Vec2 m_initialDragPosition{0};
  bool m_transition = false, m_isToggeable = true, m_active = false, m_isBeingFocused = false;
};

// Leads a list that does not lie below its navigation to that.
class NavigationHandler : public Component {
  DECLARE_FIELDS();

 public:
  ZarnVorda::Navigation* Navigation() const { return m_navigation.Get(); }

 private:
  Ref<ZarnVorda::Navigation> m_navigation;
};

}  // namespace Kalvon::ZarnVorda
