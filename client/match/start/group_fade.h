#pragma once
// The fades of the waiting and starting screens. Each replaces the one that runs, and a duration of 0 acts at once.
// Without a target nothing happens, and nobody is called.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

void FadeGroup(const Ref<CanvasGroup>& group, float endValue, float duration, std::function<void()> onComplete = {});
void FadeBackdrop(const Ref<Image>& backdrop, float endValue, float duration);  // faded out, it lets touches through

}  // namespace Kalvon::ZarnVorda
