/*
 * Drives two chest animations. The box controller passes triggers to the animator beside it, and
 * the opening clip calls back through two events, which run the owner's callbacks and, at the
 * opening, the sounds. The other component loops a scale pulse followed by an optional shine.
 */
#include "client/screens/chests/chest_box.h"

#include "client/ui/common/views.h"
#include "client/ui/sound/sound_manager.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(BoxController, Component, m_shineVfxPivot, m_boxSoundDelay, InnerPivot,
              &BoxController::EventAnimationChestOpen, &BoxController::EventAnimationFinished);

void BoxController::OnWake() {
  if (!m_shineVfxPivot) m_shineVfxPivot = GetObject().FindBelow("ShineVfxPivot");
  if (!InnerPivot) InnerPivot = GetObject().FindBelow("InnerPivot");
}

void BoxController::SetIdle(bool idle) {
  WWiseManager::Play(WWiseManager::SoundsChestSequence::PlayChestDrop);
  ChestAnimator().SetBool("Idle", idle);
  WWiseManager::Play(WWiseManager::SoundsChestSequence::PlayChestRatlleLoop);
}

void BoxController::TriggerOpen() {
  // Only the animation trigger is delayed, in real time; the opening sounds wait for the clip's
  // event.
  engine::After(*this, m_boxSoundDelay, [this] { ChestAnimator().SetTrigger("Open"); }).RealTime();
}

void BoxController::EventAnimationChestOpen() {
  RunIfSet(OnChestOpen);
  WWiseManager::Play("PlayChestRattleStinger");
  WWiseManager::Play(WWiseManager::SoundsChestSequence::StopChestRatlleLloop);
  WWiseManager::Play(WWiseManager::SoundsChestSequence::PlayChestOpen);
}

void BoxController::EventAnimationFinished() { RunIfSet(OnChestOpenAnimationEnds); }

DEFINE_FIELDS(ZarnChestUnlockedAnimation, Component, m_curve, m_shineAnimation, m_shineAnimationDelay, m_scaleDelay,
              m_scaleTime, m_targetScale);

void ZarnChestUnlockedAnimation::OnStart() {
  engine::Sequence pulse(*this);
  // With the default values one round is 0 + 0.25 s of pause and 1 s of scaling. The default curve
  // ends at 0, so the scale is back at its start before the next round.
  pulse.AppendInterval(m_scaleDelay + m_shineAnimationDelay);
  pulse.Append(engine::ScaleTo(GetObject(), m_targetScale, m_scaleTime).SetEase(m_curve));
  pulse.AppendCall([this] {
    if (!m_shineAnimation) return;
    m_shineAnimation->PlayOneTime();
    m_shineAnimation->Sequence().Restart();
  });
  pulse.Loops(-1);
}

}  // namespace Kalvon::ZarnVorda
