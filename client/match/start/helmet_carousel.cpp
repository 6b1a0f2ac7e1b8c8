/*
 * Shows a row of team helmets that scrolls by itself or follows a finger. The controller queues
 * the helmet images, and the loader's callback fills the container with items, tells the scroller
 * on the same object how many helmets there are and fades the row in. From then on the scroller
 * picks a goal in each frame, moves part of the way towards it and enlarges the child nearest to
 * that goal. Scroll positions run from 0 for the first child to 1 for the last.
 */
#include "client/match/start/helmet_carousel.h"

#include "client/match/start/group_fade.h"
#include "client/match/start/info_windows.h"
#include "client/match/start/player_looks.h"
#include "client/ui/common/input_controller.h"

namespace Kalvon::ZarnVorda {
namespace {

// Loading and lookup both build the name here, since an item finds its image by the name it was
// queued under.
std::string HelmetName(const std::string& teamId) { return teamId + "_fav_game_icon"; }

}  // namespace

DEFINE_FIELDS(MatchmakingInfoSwipe, Component, m_scrollRect, m_navigationManager, m_automaticSwipe, m_durationToMove,
              m_durationToScale, m_firstIndex);

DEFINE_FIELDS(MatchmakingCarouselItem, Component, m_image);

void MatchmakingCarouselItem::Setup(engine::Asset<Sprite> sprite, Vec2 size) {
  SetActive(true);
  m_image->sprite = std::move(sprite);
  GetRect()->SetSizeDelta(size);
}

// ---- The scroller

void MatchmakingInfoSwipe::OnEnable() {
  m_currentView = 0;
  m_scrollPos = 0;
  // With a duration of 0.1 the first step comes after 1 second.
  m_timer = m_durationToMove * 10;
  m_scrollRect->SetHorizontalPosition(0);
  m_enable = true;
  m_input = false;  // the finger may have lifted unheard
  if (InputController* input = InputController::Instance()) {
    m_touches.push_back(input->OnInputDown.Add([this](Vec2, int) { m_input = true; }));
    m_touches.push_back(input->OnInputUp.Add([this](Vec2, int) { m_input = false; }));
  }
}

void MatchmakingInfoSwipe::Setup(int length) {
  if (length < 0) return;
  m_targetPosition = length - 1;
  // A length of 1 would divide by zero.
  m_scrollRect->SetHorizontalPosition(length > 1 ? static_cast<float>(m_firstIndex) / static_cast<float>(length - 1)
                                                 : 0);
}

void MatchmakingInfoSwipe::OnFrame() {
  if (GetObject().ChildCount() == 0) return;
  if (m_automaticSwipe) {
    StepAutomatically();
    MoveTowards(m_scrollPos);
  } else if (m_input && m_enable) {
    // While the finger is down the goal follows the scroll view, so on release the row settles on
    // the child nearest to where it was left.
    m_scrollPos = m_scrollRect->HorizontalPosition();
  } else if (const std::optional<int> child = ChildAtTarget()) {
    MoveTowards(PositionOf(*child));
  }
  m_scrollRect->horizontal = m_enable;
  if (const std::optional<int> child = ChildAtTarget()) Emphasise(*child);
}

float MatchmakingInfoSwipe::PositionOf(int child) const {
  const int last = GetObject().ChildCount() - 1;
  return last > 0 ? static_cast<float>(child) / static_cast<float>(last) : 0;
}

// A child is hit when the goal lies within half a gap of it: with 6 children the gap is 0.2, so
// child 2 at 0.4 covers what is between 0.3 and 0.5. Exactly halfway there is no hit. A single
// child needs its own case, because its gap is 0 and nothing would be less than that.
std::optional<int> MatchmakingInfoSwipe::ChildAtTarget() const {
  const int count = GetObject().ChildCount();
  for (int child = m_firstIndex; child < count; ++child) {
    if (count == 1 || std::abs(m_scrollPos - PositionOf(child)) < PositionOf(1) / 2) return child;
  }
  return {};
}

void MatchmakingInfoSwipe::StepAutomatically() {
  m_timer -= engine::Time().step;
  if (m_timer > 0) return;
  const int last = GetObject().ChildCount() - 1;
  if (m_targetPosition <= 0) m_targetPosition = last;
  // The controller's row for 5 helmets has 6 children, the first being a copy of the last.
  // Starting with a target of 4, the goal visits children 1, 2, 3 and 4 and then returns to 0
  // instead of going on to 5, which shows the same helmet.
  m_scrollPos = m_currentView == last - 1 ? 0 : PositionOf(last - m_targetPosition);
  m_timer = m_durationToMove * 10;
  --m_targetPosition;
}

void MatchmakingInfoSwipe::MoveTowards(float position) {
  // The share applies per frame: with 0.1 the row goes from 0 to 0.1, then to 0.19 on the way to
  // 1.
  m_scrollRect->SetHorizontalPosition(std::lerp(m_scrollRect->HorizontalPosition(), position, m_durationToMove));
}

void MatchmakingInfoSwipe::Emphasise(int child) {
  m_currentView = child;
  // Without this the scaling would start anew in each frame and the tab be selected again.
  // Comparing the object rather than its number makes a rebuilt row count as new.
  if (m_emphasised.Get() == GetObject().Child(child)) return;
  m_emphasised = GetObject().Child(child);
  for (int i = 0; i < GetObject().ChildCount(); ++i) {
    engine::ScaleTo(*GetObject().Child(i), Vec3(i == child ? 1 : 0.75f), m_durationToScale);
  }
  if (m_navigationManager) m_navigationManager->SelectTab(child);
}

// ---- The helmets

DEFINE_FIELDS(MatchmakingCarouselController, Component, m_prefabMatchmakingCarouselItem, m_container, m_scaleItem,
              m_fadeDuration, m_listHelmetId);

void MatchmakingCarouselController::Setup() {
  if (!IsOnlineMatch()) return;
  // Drops the items and images of an earlier run and hides the container until the new row is
  // ready.
  Reset();
  for (const std::string& id : m_listHelmetId) m_assetsLoader.AddAssetToLoad(HelmetName(id), "TeamHelmets/", ".png");
  m_assetsLoader.StartLoad();
}

void MatchmakingCarouselController::OnInitialize() {
  if (m_listHelmetId.empty()) return;
  AddItem(m_listHelmetId.back());  // so that the row looks like a ring
  for (const std::string& id : m_listHelmetId) AddItem(id);
  if (auto* swipe = m_container->GetObject().Get<MatchmakingInfoSwipe>()) {
    // The length leaves out the extra copy in front.
    swipe->Setup(static_cast<int>(m_listHelmetId.size()));
    FadeContainer(1, m_fadeDuration);
  }
}

void MatchmakingCarouselController::AddItem(const std::string& teamId) {
  engine::Copy(*m_prefabMatchmakingCarouselItem, m_container->GetObject())
      .Setup(m_assetsLoader.TryGetAsset(HelmetName(teamId)), m_scaleItem);
}

void MatchmakingCarouselController::Reset() {
  m_assetsLoader.Reset();
  if (!m_container) return;
  FadeContainer(0, 0);
  engine::DestroyChildren(m_container->GetObject());
}

void MatchmakingCarouselController::FadeContainer(float endValue, float duration, std::function<void()> onComplete) {
  FadeGroup(m_container, endValue, duration, std::move(onComplete));
}

}  // namespace Kalvon::ZarnVorda
