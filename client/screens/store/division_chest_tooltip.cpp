#include "client/screens/store/division_chest_tooltip.h"

#include "client/screens/store/bundle_contents.h"
#include "client/ui/common/views.h"
#include "client/ui/text/ordinals.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/engine/services/localization.h"
#include "sdk/gamedata/divisions.h"

namespace Kalvon::ZarnVorda {
namespace {

// It keeps within its parent, and points at its place unless it has to cover it.
void StandOverPlace(Rect& tooltip, Ref<Rect> pointer, Vec3 place, const Ref<Object>& parent) {
  tooltip.GetObject().SetPosition(place);
  if (!parent) return;
  const auto own = tooltip.WorldCorners(), room = parent->GetRect()->WorldCorners();
  const float aside = std::max(room[0].x - own[0].x, 0.0f) + std::min(room[2].x - own[2].x, 0.0f);
  const float down = std::max(own[2].y - room[2].y, 0.0f);
  tooltip.GetObject().SetPosition(place + Vec3(aside, -down, 0));
  if (!pointer) return;
  pointer->SetActive(down == 0);
  pointer->GetObject().SetPosition({place.x, pointer->GetObject().Position().y, place.z});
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
  m_scrolling = list->moved.Add([this, list](Vec2) {
    if (std::abs(list->velocity.y) > m_minScrollValue) Hide();
  });
}

void ZarnChestPopupDivision::FillReward(const SDK::DivisionReward& reward, Object& anchor, bool centerLeft) {
  if (centerLeft) {
    constexpr float kLeftPivotPosition = 0.8f;
    Rect& rect = *GetRect();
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
  if (!m_lowestRank) return;
  SetText(m_chestTitle,
          ZarnLoc::Format("Divisions/DivisionRewardChestTitle", {NumberUtils::NumberToOrdinalPosition(*m_lowestRank)}));
}

void ZarnChestPopupDivision::Show() {
  if (std::exchange(m_isVisible, true)) return;
  if (m_tooltipParent) GetObject().SetParent(m_tooltipParent);
  FadeTo(1);
}

void ZarnChestPopupDivision::Hide() {
  if (std::exchange(m_isVisible, false)) FadeTo(0);
}

void ZarnChestPopupDivision::FadeTo(float alpha) {
  m_fadeTween.Kill();
  m_fadeTween = engine::FadeTo(*m_canvasGroup, alpha, m_fadeTime).SetEase(m_fadeEase);
}

// It stays active while its anchor is not, or it could never come back with it.
void ZarnChestPopupDivision::OnLateFrame() {
  if (m_lowestRank && !m_anchor) return engine::Destroy(GetObject());
  if (!m_isVisible || !m_anchor) return;
  StandOverPlace(*GetRect(), tooltipRect, m_anchor->Position(), m_tooltipParent);
  if (!m_anchor->ActiveInScene()) {
    m_fadeTween.Kill();
    m_canvasGroup->alpha = 0;
  } else if (!m_fadeTween.Running()) {
    m_canvasGroup->alpha = 1;
  }
}

}  // namespace Kalvon::ZarnVorda
