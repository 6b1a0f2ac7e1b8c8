/*
 * Fades a canvas group or a backdrop to a given alpha, ending the target's running tweens first.
 */
#include "client/match/start/group_fade.h"

namespace Kalvon::ZarnVorda {

void FadeGroup(const Ref<CanvasGroup>& group, float endValue, float duration, std::function<void()> onComplete) {
  if (!group) return;
  engine::KillTweens(*group);
  // The tween below is started even so, because it carries onComplete.
  if (duration <= 0) group->alpha = endValue;
  engine::Tween fade = engine::FadeTo(*group, endValue, duration);
  if (onComplete) fade.OnEnd(std::move(onComplete));
}

void FadeBackdrop(const Ref<Image>& backdrop, float endValue, float duration) {
  if (!backdrop) return;
  // Touches switch when the fade begins, not when it ends.
  backdrop->SetCatchesTouches(endValue > 0);
  engine::KillTweens(*backdrop);
  if (duration <= 0) backdrop->colour.a = endValue;
  engine::FadeTo(*backdrop, endValue, duration);
}

}  // namespace Kalvon::ZarnVorda
