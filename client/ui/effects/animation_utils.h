#pragma once
// Tweens whose duration, delay and ease come from a layout as one record.

#include "client/engine.h"
#include "client/ui/common/views.h"

namespace Kalvon::ZarnVorda {

struct TweenSettings {
  float duration = 0, delay = 0;
  engine::Ease ease = engine::Ease::OutQuad;
  RECORD(duration, delay, ease)
};

namespace ZarnAnimationUtils {

inline engine::Tween SetupTweenSettings(engine::Tween tween, const TweenSettings& settings) {
  return tween.Delay(settings.delay).SetEase(settings.ease);
}

// Switches it on, and off again after so many real seconds.
inline void ShowBriefly(const Component& owner, Ref<Object> effect, float seconds) {
  SetShown(effect, true);
  engine::After(owner, seconds, [effect] { SetShown(effect, false); }).RealTime();
}

// Of a canvas group, an image or a text.
template <class View>
engine::Tween FadeIn(View& view, const TweenSettings& settings) {
  return SetupTweenSettings(engine::FadeTo(view, 1, settings.duration), settings);
}
template <class View>
engine::Tween FadeOut(View& view, const TweenSettings& settings) {
  return SetupTweenSettings(engine::FadeTo(view, 0, settings.duration), settings);
}
inline engine::Tween FadeIn(CanvasGroup& group, float duration) { return engine::FadeTo(group, 1, duration); }
inline engine::Tween FadeOut(CanvasGroup& group, float duration) { return engine::FadeTo(group, 0, duration); }

inline engine::Tween DOAnchorPosX(Rect& rect, float endValue, const TweenSettings& settings) {
  return SetupTweenSettings(engine::AnchorXTo(rect, endValue, settings.duration), settings);
}
inline engine::Tween DOAnchorPosY(Rect& rect, float endValue, const TweenSettings& settings) {
  return SetupTweenSettings(engine::AnchorYTo(rect, endValue, settings.duration), settings);
}
inline engine::Tween DOScale(Object& object, Vec3 endValue, const TweenSettings& settings) {
  return SetupTweenSettings(engine::ScaleTo(object, endValue, settings.duration), settings);
}

}  // namespace ZarnAnimationUtils
}  // namespace Kalvon::ZarnVorda
