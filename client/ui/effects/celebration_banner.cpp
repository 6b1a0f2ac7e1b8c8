/*
 * Takes a banner through its stages: fade in, entrance clip, a wait, leaving clip, and then off.
 * The two finish methods are called from the clips and lead on to the next stage, running the
 * stored actions on the way. The second component is separate and sets the sorting of a canvas
 * once.
 */
#include "client/ui/effects/celebration_banner.h"

#include "client/ui/common/views.h"
#include "client/ui/text/zarn_loc.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(CelebrationBannerVFX, Component, m_root, m_title, m_fadeInDuration, m_animatorController,
              m_autoHideOnShowDelay, &CelebrationBannerVFX::OnShowAnimationFinish,
              &CelebrationBannerVFX::OnHideAnimationFinish);

// What is still due of an earlier showing ends here and at the hide: it would cut the next one short.
void CelebrationBannerVFX::Show(std::string_view titleKey, std::function<void()> onShowComplete,
                                bool forceAutoHideAfterShow, std::function<void()> onHideComplete) {
  engine::KillTweens(*this);
  m_root->SetActive(true);
  for (const Ref<Text>& label : m_title) label->text = ZarnLoc::GetTranslationOrDefault(titleKey);
  engine::FadeTo(*m_root, 1, m_fadeInDuration);
  // The wait is as long as the fade, so the entrance starts when the title is fully visible.
  engine::After(*this, m_fadeInDuration, [this] { m_animatorController->SetTrigger("Show"); });
  if (onShowComplete) OnShowFinish = std::move(onShowComplete);
  if (onHideComplete) OnHideFinish = std::move(onHideComplete);
  m_autoHideOnShowFinish = forceAutoHideAfterShow;
}

void CelebrationBannerVFX::OnShowAnimationFinish() {
  // The hide is scheduled before the action runs. If the action itself calls Show or Hide, their
  // KillTweens also catches this timer, which would otherwise be started after them. It counts
  // real time, so slowed game time does not stretch the wait.
  if (m_autoHideOnShowFinish) engine::After(*this, m_autoHideOnShowDelay, [this] { Hide(); }).RealTime();
  RunIfSet(OnShowFinish);
}

void CelebrationBannerVFX::Hide(std::function<void()> onComplete) {
  engine::KillTweens(*this);
  // A trigger stays set until a transition uses it. Left over from a Show that had no time to
  // play, it could start the entrance again after the hide.
  m_animatorController->ResetTrigger("Show");
  m_animatorController->SetTrigger("Hide");
  if (onComplete) OnHideFinish = std::move(onComplete);
}

void CelebrationBannerVFX::OnHideAnimationFinish() {
  engine::KillTweens(*this);
  m_animatorController->ResetTrigger("Show");
  m_animatorController->ResetTrigger("Hide");
  m_root->SetActive(false);  // first, so that the action may show it again
  RunIfSet(OnHideFinish);
}

DEFINE_FIELDS(OverrideSortingLayer, Component, m_canvas, m_sortingLayerId, m_delayOneFrame);

Routine OverrideSortingLayer::Override() {
  if (m_delayOneFrame) co_await engine::EndOfFrame{};
  // Checked after the wait, since the canvas may have gone during that frame.
  if (!m_canvas) co_return;
  m_canvas->overrideSorting = true;
  m_canvas->sortingLayer = engine::SortingLayerName(m_sortingLayerId);
}

}  // namespace Kalvon::ZarnVorda
