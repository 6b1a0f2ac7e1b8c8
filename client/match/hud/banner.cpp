/*
 * Runs the life of a match banner, colours the touchdown banner and animates the bars of the
 * half-time banner. Show resets the state and starts the entry animation; OnFrame then counts the
 * time and begins the fade once the least time is over and the banner was told to hurry or has
 * become invisible. The start of the fade raises OnHide. Team colours arrive through callbacks,
 * and until then the touchdown banner uses its default.
 */
#include "client/match/hud/banner.h"

#include <glm/geometric.hpp>

#include "client/app/content/addressable_loader.h"
#include "client/match/hud/match_helpers.h"
#include "client/ui/common/views.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnInGameNotification, Component, m_text, m_animator, m_screenPosition, m_priority, m_allowEnqueue,
              m_useFadeImage, m_canvasGroup, m_minVisibleTime);

void ZarnInGameNotification::Show() {
  SetActive(true);
  m_visibleTimer = 0;
  m_isVisible = true;
  // A hurry asked of the previous showing must not cut this one short.
  m_shouldFastForwardHide = false;
  // A fade still running from the last time would go on pulling the alpha down to 0.
  m_fadeTween.Kill();
  if (!m_animator) return;
  m_animator->SetEnabled(true);
  // An animator trigger stays set until a transition uses it, so a left-over "End" could close the
  // banner as it enters.
  m_animator->ResetTrigger("End");
  m_animator->SetTrigger("Enter");
}

void ZarnInGameNotification::Show(std::string_view message) {
  Show();
  SetText(m_text, message);
}

bool ZarnInGameNotification::IsVisible() const {
  return GetObject().ActiveInScene() && m_canvasGroup && m_canvasGroup->alpha > 0;
}

void ZarnInGameNotification::OnFrame() {
  if (!m_isVisible) return;
  m_visibleTimer += engine::Time().step;
  // With the default least time of 1, a hurry asked for at 0.3 takes effect in the first frame at
  // or after 1.
  if (m_visibleTimer >= m_minVisibleTime && (m_shouldFastForwardHide || !IsVisible())) FadeOutAndDisableAnimator();
}

void ZarnInGameNotification::FadeOutAndDisableAnimator(std::function<void()> onComplete) {
  // Without a canvas group there is nothing to fade: OnHide is not raised and onComplete is not
  // called.
  if (!m_canvasGroup) return;
  m_fadeTween.Kill();
  if (m_animator) m_animator->SetTrigger("End");
  m_fadeTween = engine::FadeTo(*m_canvasGroup, 0, m_shouldFastForwardHide ? 0.5f : 1).SetEase(engine::Ease::OutExpo);
  if (onComplete) m_fadeTween.OnEnd(std::move(onComplete));
  // Cleared before OnHide is raised, so a listener that shows the banner again does not have its
  // new state overwritten.
  m_isVisible = false;
  OnHide.Raise();
}

DEFINE_FIELDS(ZarnTouchDownBanner, ZarnInGameNotification, m_unitInfo, m_favoriteTeamBackground,
              m_favoriteTeamDefaultColor);

void ZarnTouchDownBanner::LoadTeamColours() {
  const auto load = [this](const FavoriteTeamData::Team* team, std::optional<Colour>& colour) {
    ZarnAddressableLoader* loader = ZarnAddressableLoader::Instance();
    if (!team || !loader) return;
    // The captured reference leads to the banner's member and not to a local, so it still holds
    // when the set arrives after load has returned.
    loader->GetFavoriteTeamAssets(*this, team->id, [&colour, id = team->id](engine::Asset<FavoriteTeamAssetsSet> set) {
      if (set) {
        colour = set->GetPrimaryColor();
      } else {
        Logger::LogWarning(
            "[ZarnTouchDownBanner.GetFavoriteTeamPrimaryColor] failed to get favorite team color for id {}", id);
      }
    });
  };
  load(MatchHelpers::GetLocalFavoriteTeam(), m_localColor);
  load(MatchHelpers::GetOpponentFavoriteTeam(), m_opponentColor);
}

Colour ZarnTouchDownBanner::GetTouchdownBannerColor(EntityRefOf<ZarnUnit> unit) const {
  // An opponent's unit gets the other side's colour; a colour that never arrived falls back to the
  // default.
  return (MatchHelpers::UnitBelongsToLocalPlayer(unit) ? m_localColor : m_opponentColor)
      .value_or(m_favoriteTeamDefaultColor);
}

void ZarnTouchDownBanner::Show(EntityRefOf<ZarnUnit> unit) {
  Show();
  if (m_favoriteTeamBackground) m_favoriteTeamBackground->colour = GetTouchdownBannerColor(unit);
  if (m_unitInfo) m_unitInfo->SetUnit(unit);
}

DEFINE_FIELDS(BannerHalfTimeBar, Component, m_bars, m_maxDistance, m_center, m_angleVariation, m_initialAngle,
              m_angleVariationDistance);

void BannerHalfTimeBar::OnFrame() {
  // Both places are taken into this object's own space, so moving or scaling the banner as a whole
  // does not change the distances.
  const Vec2 centre(GetObject().PointToLocal(m_center->Position()));
  for (const Ref<Image>& bar : m_bars) {
    const Vec2 place(GetObject().PointToLocal(bar->GetObject().Position()));
    const float distance = glm::distance(centre, place);
    bar->SetEnabled(distance <= m_maxDistance);
    if (!bar->Enabled()) continue;
    // Fades evenly to 0 at m_maxDistance: with a maximum of 1, a bar 0.25 away has an alpha of
    // 0.75. The maximum must not be 0, as it divides here.
    bar->colour.a = 1 - distance / m_maxDistance;
    // Bars left of the centre turn one way, the others the opposite way. With the defaults, a bar
    // 0.5 to the right leans by 7.5 and stands at 97.5, one 0.5 to the left at 82.5.
    const float lean =
        engine::Lerp(0, centre.x > place.x ? -m_angleVariation : m_angleVariation, distance / m_angleVariationDistance);
    bar->GetObject().SetLocalEuler({0, 0, m_initialAngle + lean});
  }
}

}  // namespace Kalvon::ZarnVorda
