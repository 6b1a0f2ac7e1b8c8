/*
 * Slides a row of pages until one rests in view, and keeps the visible pages, the tabs' clicks and
 * the input blocker in line with m_index. Tabs, swipes, drags and code all end in
 * ForceStartTransition(), which changes the index, raises the start event and then places the
 * target at once or leaves it to the tween of MoveToPage(). A drag moves the target itself until
 * Release() turns the page or lets it glide back. Activate() has to come before drags and swipes
 * can arrive, and Setup() before they can turn a page, since it sets the last index.
 */
#include "client/app/menu/navigation.h"

#include "client/app/core/app_core.h"
#include "client/app/menu/navigation_bar.h"
#include "client/app/menu/navigation_targets.h"
#include "client/app/menu/ui_manager.h"
#include "client/tutorial/tutorial_utils.h"
#include "client/ui/common/timed_routines.h"
#include "client/ui/common/views.h"
#include "client/ui/controls/tab_button.h"
#include "platform/engine/input/input.h"
#include "sdk/analytics/analytics.h"
#include "sdk/core/core.h"
#include "sdk/tutorial/tutorial_manager.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(Navigation, Component, m_inputBlocker, m_content, m_dragResistance, m_dragThreshold, m_edgeDragResistance,
              m_transitionCurve, m_isMainMenuNavigation, m_dragDistanceToTransition, m_externalTransitionDuration,
              m_internalTransitionDuration, m_topBar);

void Navigation::OnWake() {
  DefaultToOwn(m_target, *this);
  if (!m_target) m_target = GetObject().Add<RectNavigationTarget>();
  if (AutoDisableOnStart) BlockDuringFirstRun();
  const Object& pages = m_content->GetObject();
  // Kept in child order, so that a page's index finds its group; a child without one leaves a
  // null, which ShowPages() skips.
  for (int i = 0; i < pages.ChildCount(); ++i) m_tabsCanvasGroups.push_back(pages.Child(i)->Get<CanvasGroup>());
  // The flag is static and outlives this object, so it is set again for the navigations that wake
  // after a reset.
  if (UnityCore* app = UnityCore::Instance()) app->BeforeResetGame.Add(*this, [] { AutoDisableOnStart = true; });
}

void Navigation::OnStart() {
  Activate();
  const SDK::Core* core = SDK::Core::Instance();
  SDK::TutorialManager* tutorials = core ? core->TutorialManager() : nullptr;
  if (!tutorials) return;
  if (m_isMainMenuNavigation) tutorials->RegisterHandler<INavigation>(*this);
  // Whether this is the first run is tested when the 0.3 seconds are over, not when the tutorial
  // starts.
  tutorials->OnTutorialStarted.Add(*this, [this](auto&) { After(*this, 0.3f, [this] { BlockDuringFirstRun(); }); });
  tutorials->OnTutorialFinished.Add(*this, [this](auto&) { RemoveNavigationBlocker(KTutorialBlockerID); });
}

void Navigation::Activate() {
  // Further calls do nothing until OnDisable() clears the flag, so OnStart() and a card bar may
  // both call this.
  if (std::exchange(m_active, true)) return;
  if (InputController* input = InputController::Instance()) {
    m_swipes = input->OnSwipeEvent.Add([this](ESwipeDirection direction, Vec2, Vec2) { OnSwipe(direction); });
    input->SetDraggable(this);
  }
  if (AutoDisableOnStart) BlockDuringFirstRun();
  RefreshInputBlocker();
}

// A window that changes its shape changes the width of the pages.
void Navigation::OnLateFrame() {
  // Page 2 rests at -2000 while pages are 1000 wide, and at -2400 once they are 1200. A running
  // tween is left alone: it reads m_originalPositionX at each step and so heads for the new place.
  const float rest = m_target->GetPositionForIndex(m_index);
  if (std::exchange(m_originalPositionX, rest) != rest && !m_movement.Running()) m_target->SetPosition(rest);
}

void Navigation::OnDisable() {
  if (!std::exchange(m_active, false)) return;
  m_swipes.End();
  // Forgotten here, so that a late drop of this finger is ignored by Release().
  m_dragFinger = kNoFinger;
  const UIManager* menu = UIManager::Instance();
  InputController* input = InputController::Instance();
  if (input && menu && menu->NavigationBar()) input->SetDraggable(menu->NavigationBar()->GetNavigation());
}

void Navigation::Setup(int index, const std::vector<Ref<TabButton>>& tabs, std::vector<std::string> analyticTabNames) {
  m_analyticsTabNames = std::move(analyticTabNames);
  m_maxIndex = static_cast<int>(tabs.size()) - 1;
  // Put off until after the frame, so that handlers added right after Setup(), as the main bar
  // does, still hear the start event. If the index is already current, nothing is raised.
  ActionAfterFrame(*this, [this, index] { SetIndex(index, false); });
  m_tabClicks.clear();
  for (int i = 0; i <= m_maxIndex; ++i) {
    m_tabClicks.push_back(tabs[i]->OnClickEvent.Add([this, i, tab = tabs[i]] { OnTab(i, tab->HideTopBar()); }));
  }
}

void Navigation::OnTab(int index, bool hideTopBar) {
  // Compared before the transition changes m_index. A click that a bar invokes in answer to the
  // start event finds the index already current, so it is not reported and starts no second
  // transition.
  if (index != m_index) Report("tab_button", index);
  StartTransition(index, m_externalTransitionDuration);
  HideTopBar(!hideTopBar);
}

void Navigation::HideTopBar(bool topBarActive) {
  if (!m_topBar || !GetObject().ActiveInScene()) return;
  After(*this, m_externalTransitionDuration, [=, this] { SetShown(m_topBar, topBarActive); });
}

void Navigation::Report(std::string_view accessType, int index) const {
  if (index < std::ssize(m_analyticsTabNames)) SDK::Analytics::SendMenuNavEvent(accessType, m_analyticsTabNames[index]);
}

// ---- Changing the page

void Navigation::SetIndex(int index, bool animate, bool forced) {
  if (forced || index != m_index) ForceStartTransition(index, animate ? m_externalTransitionDuration : 0);
}

void Navigation::StartTransition(int index, float duration) {
  if (index != m_index) ForceStartTransition(index, duration);
}

bool Navigation::TryTransitionToDirection(int direction) {
  const int index = m_index + direction;
  // From page 0 a step of -1 gives index -1 and is refused, before anything is reported.
  if (std::abs(direction) != 1 || index < 0 || index > m_maxIndex) return false;
  Report("swipe", index);
  ForceStartTransition(index, m_internalTransitionDuration);
  return true;
}

void Navigation::ForceStartTransition(int index, float duration) {
  if (!m_target) return;
  m_movement.Kill();
  // The index changes before the event is raised, so a handler that asks for the same page through
  // StartTransition() starts nothing anew.
  const int former = std::exchange(m_index, index);
  OnStartTransitionEvent.Raise(index);
  m_originalPositionX = m_target->GetPositionForIndex(m_index);
  m_transition = duration > 0;
  if (m_transition) {
    // Only the new page and its neighbour on the side it is reached from are shown: from 3 to 1
    // these are 1 and 2, and page 3 vanishes at once.
    m_index < former ? ShowPages(m_index, m_index + 1) : ShowPages(m_index - 1, m_index);
    MoveToPage(duration);
  } else {
    // A change without duration raises no OnTransitionFinished.
    m_target->SetPosition(m_originalPositionX);
    ShowPages(m_index, m_index);
  }
}

// A tween, which unlike a routine comes to its end also when the pages are switched off meanwhile.
void Navigation::MoveToPage(float duration) {
  // The start is fixed, but the goal is read at each step, so a new page width takes effect on the
  // way. The clamp keeps a curve that overshoots from carrying the page past its place.
  auto place = [this, start = m_target->GetPosition()](float share) {
    m_target->SetPosition(std::lerp(start, m_originalPositionX, std::clamp(m_transitionCurve.At(share), 0.0f, 1.0f)));
  };
  m_movement.Kill();
  // A page that only glides back ends here too, so OnTransitionFinished does not mean that the
  // index has changed.
  m_movement = NumberTo(*this, 0, 1, duration, place).SetEase(engine::Ease::Linear).OnEnd([this] {
    m_transition = false;
    ShowPages(m_index, m_index);
    OnTransitionFinished.Raise();
  });
}

void Navigation::ShowPages(int first, int last) {
  for (int i = 0; i < std::ssize(m_tabsCanvasGroups); ++i) {
    CanvasGroup* page = m_tabsCanvasGroups[i].Get();
    if (!page) continue;
    // The range may reach past either end of the row; such an index matches no page.
    page->blocksTouches = first <= i && i <= last;
    page->alpha = page->blocksTouches ? 1 : 0;
  }
}

// ---- The finger

void Navigation::OnBeginDrag(Vec2 inputPosition, int fingerId) {
  if (!IsEnabled() || m_dragFinger != kNoFinger) return;
  m_dragFinger = fingerId;
  m_isBeingFocused = true;
  m_initialDragPosition = inputPosition;
  OnBeginDragEvent.Raise();
}

// In the units of the pages, whatever the window measures.
float Navigation::Travel(Vec2 inputPosition) const {
  const float pixels = inputPosition.x - m_initialDragPosition.x;
  // 540 pixels on a screen of 1080 are half a page: 360 units if a page is 720 wide.
  return pixels * m_target->GetWidth() / static_cast<float>(engine::Screen::Width());
}

void Navigation::OnDrag(Vec2 inputPosition, int fingerId) {
  if (!m_isBeingFocused || !IsEnabled() || fingerId != m_dragFinger) return;
  float offset = Travel(inputPosition);
  const bool beyondTheEnd = m_index == (offset > 0 ? 0 : m_maxIndex);
  // The threshold is measured after the resistance. With the default values the page starts to
  // move after 20 units of travel, but only after 100 beyond either end.
  offset *= beyondTheEnd ? m_edgeDragResistance : m_dragResistance;
  if (std::abs(offset) < m_dragThreshold) return;
  OnDragEvent.Raise();
  SetShown(m_inputBlocker, true);
  m_target->SetPosition(m_originalPositionX + offset);
  offset > 0 ? ShowPages(m_index - 1, m_index) : ShowPages(m_index, m_index + 1);
}

void Navigation::OnDrop(Vec2 inputPosition, int fingerId) { Release(fingerId, Travel(inputPosition)); }

void Navigation::OnCancel(int fingerId) { Release(fingerId, 0); }

void Navigation::Release(int fingerId, float offset) {
  if (fingerId != m_dragFinger) return;
  m_dragFinger = kNoFinger;
  RefreshInputBlocker();
  OnDropEvent.Raise();
  // Read after OnDropEvent, so that a handler can still give up the focus, and before a page turn
  // sets m_transition.
  const bool mine = TakesGesture();
  // The finger's full travel counts, without resistance: 350 units for a page of 1000 at the
  // default share. A cancel passes 0 and so falls short.
  const bool far = std::abs(offset) >= m_dragDistanceToTransition * m_target->GetWidth();
  if (mine && far) TryTransitionToDirection(offset < 0 ? 1 : -1);
  // Also when a popup has opened under the finger: the pages may not stay between two places.
  if (!m_transition && (mine || m_target->GetPosition() != m_originalPositionX)) {
    MoveToPage(m_internalTransitionDuration);
  }
}

void Navigation::OnSwipe(ESwipeDirection direction) {
  // A swipe and a drop can come from one gesture. The first to turn the page sets m_transition,
  // which makes TakesGesture() refuse the other.
  if (!TakesGesture()) return;
  if (direction == ESwipeDirection::Left) TryTransitionToDirection(1);
  if (direction == ESwipeDirection::Right) TryTransitionToDirection(-1);
}

// ---- Blockers

void Navigation::AddNavigationBlocker(const std::string& id) {
  if (!m_isMainMenuNavigation) return;
  m_navigationBlockers.insert(id);
  RefreshInputBlocker();
}

void Navigation::RemoveNavigationBlocker(const std::string& id) {
  if (m_navigationBlockers.erase(id)) RefreshInputBlocker();
}

void Navigation::BlockDuringFirstRun() {
  if (TutorialUtils::OnFtue()) AddNavigationBlocker(KTutorialBlockerID);
}

void Navigation::RefreshInputBlocker() { SetShown(m_inputBlocker, !IsEnabled()); }

DEFINE_FIELDS(NavigationHandler, Component, m_navigation);

}  // namespace Kalvon::ZarnVorda
