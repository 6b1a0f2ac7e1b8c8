/*
 * Holds the usual times and punch factor of a popup's animations and lets the fields of a single
 * popup override them. The getters choose between the two, and the playing methods take their
 * values from the getters, so a changed field counts from the next animation on.
 */
#pragma once
// A popup grows when it opens and shrinks away when it closes.

#include "client/engine.h"
#include "client/ui/popups/fade_background.h"

namespace Kalvon::ZarnVorda {

class ZarnPopupAnimation : public Component {
  DECLARE_FIELDS();

 public:
  static constexpr float kPopupOnEnableAnimTime = 0.15f, kPopupOnDisableAnimTime = 0.2f, kPunchAnimTime = 0;
  static constexpr float kPunchScaleFactor = 1, kEpsilon = 0.01f;

  // Each ends the running animation of either kind, whose action is then never run.
  void PlayEnableAnimation(std::function<void()> onCompleteAction = {});
  void PlayDisableAnimation(std::function<void()> onCompleteAction = {});

  float GetEnableTimeAnim() const { return Overridden(m_overrideEnableTime, kPopupOnEnableAnimTime); }
  float GetDisableTimeAnim() const { return Overridden(m_overrideDisableTime, kPopupOnDisableAnimTime); }
  float GetPunchTimeAnim() const { return Overridden(m_overridePunchTime, kPunchAnimTime); }
  float GetPunchSaleFactor() const { return Overridden(m_overridePunchScaleFactor, kPunchScaleFactor); }

 private:
  // An override of 0.3 is used as it stands, while 0, a negative value or kEpsilon itself gives
  // the usual one. A time of zero therefore can't be set through an override.
  static float Overridden(float value, float usual) { return value > kEpsilon ? value : usual; }
  void OnEnable() override;
  Vec3 InitialScale();
  void Replace(engine::Tween animation, std::function<void()> onComplete);

  Ref<Object> m_pivot;
  bool m_animateOnEnable = false;
  float m_overridePunchScaleFactor = 0, m_overrideEnableTime = 0, m_overrideDisableTime = 0, m_overridePunchTime = 0;
  Ref<FadeBackgroundUI> m_fadeBackground;

  // Empty until InitialScale first reads the pivot, and kept from then on.
  std::optional<Vec3> m_initialScale;
  engine::Tween m_animation;
};

}  // namespace Kalvon::ZarnVorda
