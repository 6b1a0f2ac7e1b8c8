/*
 * Shows the contents of a division's reward in a tooltip that follows a slot of a scrolling list.
 * FillReward sets the content and the anchor, and Show and Hide fade it. OnLateFrame then places
 * it again each frame while it is visible, checks for a tap and copies the anchor's active state
 * into alpha. m_lowestRank doubles as the sign that it has been filled.
 */
#include "client/screens/store/division_chest_tooltip.h"

#include "client/screens/store/bundle_contents.h"
#include "client/ui/common/views.h"
#include "client/ui/text/ordinals.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/engine/input/input.h"
#include "platform/engine/services/localization.h"
#include "sdk/gamedata/divisions.h"

namespace Kalvon::ZarnVorda {
namespace {

// Above its slot, or below it where there is no room above. It keeps within its parent and points at the slot.
void StandBeside(Rect& tooltip, Ref<Rect> pointer, const Rect& slot, const Ref<Object>& parent) {
  const auto place = slot.WorldCorners();
  const Vec3 above{(place[0].x + place[2].x) / 2, place[2].y, place[0].z};
  // It is moved first, because the corners measured below must be those at this place.
  tooltip.GetObject().SetPosition(above);
  if (!parent) return;
  const auto own = tooltip.WorldCorners(), room = parent->GetRect()->WorldCorners();
  // How far to push it back inside. In a room from 0 to 100, a tooltip from -10 to 50 moves by 10,
  // and one from 70 to 130 moves by -30.
  const float aside = std::max(room[0].x - own[0].x, 0.0f) + std::min(room[2].x - own[2].x, 0.0f);
  const bool isBelow = own[2].y > room[2].y;
  // Brings the tooltip's top to the slot's bottom. With a slot from 80 to 100, a tooltip from 100
  // to 150 and a room that ends at 120, down is 70 and it lands at 30 to 80.
  const float down = isBelow ? own[2].y - place[0].y : 0;
  tooltip.GetObject().SetPosition(above + Vec3(aside, -down, 0));
  if (!pointer) return;
  // Set after the tooltip has its final place, and from the slot's centre, so a push sideways does
  // not take the pointer off the slot.
  pointer->GetObject().SetPosition({above.x, isBelow ? place[0].y : place[2].y, above.z});
  pointer->GetObject().SetLocalEuler({0, 0, isBelow ? 180 : 0});
}

}  // namespace

DEFINE_FIELDS(ZarnChestPopupDivision, Component, m_popupContent, m_chestTitle, m_chanceOfLabel, m_canvasGroup,
              tooltipRect, m_fadeTime, m_fadeEase, m_minScrollValue);

void ZarnChestPopupDivision::OnWake() {
  m_canvasGroup->alpha = 0;
  engine::Localization::Changed().Add(*this, [this] { SetTitle(); });
}

void ZarnChestPopupDivision::SetList(Ref<ScrollView> list, Ref<Object> tooltipParent) {
  m_tooltipParent = std::move(tooltipParent);
  if (!list) return;
  // The subscription is kept in a member, and only vertical speed counts, in either direction.
  m_scrolling = list->moved.Add([this, list](Vec2) {
    if (std::abs(list->velocity.y) > m_minScrollValue) Hide();
  });
}

void ZarnChestPopupDivision::FillReward(const SDK::DivisionReward& reward, Object& anchor, bool centerLeft) {
  if (centerLeft) {
    constexpr float kLeftPivotPosition = 0.8f;
    Rect& rect = *GetRect();
    // With the pivot at 0.8 of the width, most of the tooltip lies to the left of its position.
    // The pointer's anchors get the same share, so that both keep the same line.
    rect.SetPivot({kLeftPivotPosition, rect.Pivot().y});
    rect.SetLocalPosition({0, rect.LocalPosition().y, 0});
    if (tooltipRect) {
      tooltipRect->SetAnchorMin({kLeftPivotPosition, tooltipRect->AnchorMin().y});
      tooltipRect->SetAnchorMax({kLeftPivotPosition, tooltipRect->AnchorMax().y});
      tooltipRect->SetAnchoredPosition({0, tooltipRect->AnchoredPosition().y});
    }
  }
  m_anchor = anchor;
  m_lowestRank = reward.toRank;
  if (const BundleContentPtr content = BundleUtils::Instance().GetChestOrBundleContent(reward.reward)) {
    m_popupContent->ProcessBundleContent(*content, "", true);
  }
  SetTitle();
  SetShown(m_chanceOfLabel, m_popupContent->HasChances());
}

void ZarnChestPopupDivision::SetTitle() {
  // A change of language can call this before there is a reward, when there is no rank to name.
  if (!m_lowestRank) return;
  SetText(m_chestTitle,
          ZarnLoc::Format("Divisions/DivisionRewardChestTitle", {NumberUtils::NumberToOrdinalPosition(*m_lowestRank)}));
}

void ZarnChestPopupDivision::Show() {
  constexpr Vec2 kFarAway{-10'000};
  if (std::exchange(m_isVisible, true)) return;
  // A start this far off makes the distance at release much more than a tap allows. Once no finger
  // is down, HideAtTap resets it and the next press counts.
  m_pressedAt = kFarAway;  // the press that shows it does not count
  if (m_tooltipParent) GetObject().SetParent(m_tooltipParent);
  FadeTo(1);
}

void ZarnChestPopupDivision::Hide() {
  if (std::exchange(m_isVisible, false)) FadeTo(0);
}

void ZarnChestPopupDivision::FadeTo(float alpha) {
  // Without this, a Hide during the fade in would leave two tweens writing the same alpha.
  m_fadeTween.Kill();
  m_fadeTween = engine::FadeTo(*m_canvasGroup, alpha, m_fadeTime).SetEase(m_fadeEase);
}

// A slow drag of the list keeps it.
void ZarnChestPopupDivision::HideAtTap() {
  constexpr float kStillATap = 10;
  if (engine::TouchCount() == 0) return m_pressedAt.reset();
  const engine::Touch touch = engine::GetTouch(0);
  if (!m_pressedAt) m_pressedAt = touch.position;
  // A press at (100, 100) let go at (104, 103) has moved 5 and hides it; one that has moved 30
  // does not.
  if (touch.phase == engine::TouchPhase::Ended && glm::distance(touch.position, *m_pressedAt) < kStillATap) Hide();
}

// It stays active while its anchor is not, or it could never come back with it.
void ZarnChestPopupDivision::OnLateFrame() {
  // A rank without an anchor means that the anchor is gone. Before FillReward both are unset, and
  // the tooltip must live on.
  if (m_lowestRank && !m_anchor) return engine::Destroy(GetObject());
  if (!m_isVisible || !m_anchor) return;
  StandBeside(*GetRect(), tooltipRect, *m_anchor->GetRect(), m_tooltipParent);
  HideAtTap();
  // m_isVisible stays true here, so the tooltip returns at full alpha when the anchor is active
  // again. The test for a running tween below keeps that from cutting a fade short.
  if (!m_anchor->ActiveInScene()) {
    m_fadeTween.Kill();
    m_canvasGroup->alpha = 0;
  } else if (!m_fadeTween.Running()) {
    m_canvasGroup->alpha = 1;
  }
}

}  // namespace Kalvon::ZarnVorda
