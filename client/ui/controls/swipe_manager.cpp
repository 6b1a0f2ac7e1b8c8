/*
 * Turns the children of a scroll view's content into pages that snap into view. Setup places them
 * in a row and records the content position that shows each one; OnFrame then tracks the nearest
 * page and, once no finger is down and the scrolling is slow or at an end, eases the content
 * towards it. Disabling forgets the pages, and OnFrame does nothing until Setup runs again.
 */
#include "client/ui/controls/swipe_manager.h"

#include "platform/engine/input/input.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(SwipeManager, Component, m_panOffset, m_snapSpeed, m_scaleSpeed, m_maxScrollVelocity, m_scrollRect,
              m_viewport, OnPageChanged);

void SwipeManager::OnEnable() {
  m_currentView = 0;
  m_scrollRect->SetHorizontalPosition(0);
  m_enable = true;
}

void SwipeManager::OnDisable() { m_pages.clear(); }

void SwipeManager::Setup() {
  m_pages.clear();
  for (int i = 0; i < GetObject().ChildCount(); ++i) {
    Object& page = *GetObject().Child(i);
    if (i > 0) {
      Vec3 place = page.LocalPosition();
      // Each page builds on the one just placed: after a page at 0, one 800 wide with an offset of
      // 500 goes to 1300, and its contentX becomes -1300.
      place.x = m_pages.back().object->LocalPosition().x + page.GetRect()->SizeDelta().x + m_panOffset;
      page.SetLocalPosition(place);
    }
    m_pages.push_back({page, GetObject().Child(0)->LocalPosition().x - page.LocalPosition().x});
  }
  if (!m_pages.empty()) ChangePage(NearestPage());
}

void SwipeManager::SetActiveInput(bool enable) {
  if (m_viewport) m_viewport->SetCatchesTouches(enable);
}

int SwipeManager::NearestPage() const {
  const float x = GetRect()->AnchoredPosition().x;
  auto distance = [x](const Page& page) { return std::abs(page.contentX - x); };
  // Halfway between two pages the lower index wins.
  return static_cast<int>(std::ranges::min_element(m_pages, {}, distance) - m_pages.begin());
}

void SwipeManager::ChangePage(int index) {
  m_currentView = index;
  for (int i = 0; i < std::ssize(m_pages); ++i) {
    if (m_pages[i].object) engine::ScaleTo(*m_pages[i].object, Vec3(i == index ? 1 : 0.75f), m_scaleSpeed);
  }
  OnPageChanged.Raise(index);
}

void SwipeManager::OnFrame() {
  if (m_pages.empty()) return;
  // This also runs during a drag, so the enlarged page changes while the finger is still down.
  if (const int nearest = NearestPage(); nearest != m_currentView) ChangePage(nearest);
  if (engine::TouchCount() > 0) {
    m_scrollRect->inertia = true;
    return;
  }
  Vec2 place = GetRect()->AnchoredPosition();
  // The values of contentX fall from first to last page, so the first is the upper bound.
  const bool isAtAnEnd = place.x >= m_pages.front().contentX || place.x <= m_pages.back().contentX;
  if (!isAtAnEnd && std::abs(m_scrollRect->velocity.x) >= m_maxScrollVelocity) return;
  // Inertia would keep moving the content against the snap; the next touch turns it on again.
  m_scrollRect->inertia = false;
  m_scrollRect->StopMovement();
  place.x = engine::SmoothStep(place.x, m_pages[m_currentView].contentX, m_snapSpeed * engine::Clock::kFixedStep);
  GetRect()->SetAnchoredPosition(place);
}

}  // namespace Kalvon::ZarnVorda
