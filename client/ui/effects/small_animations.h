#pragma once
// Fixed pieces of motion that a layout gives a view.

#include "client/engine.h"
#include "client/ui/effects/animation_utils.h"

namespace Kalvon::ZarnVorda {

// Pulses for ever between its own scale and another.
class ScaleAnimation : public Component {
  DECLARE_FIELDS();

 protected:
  void OnStart() override { Pulse(GetObject().LocalScale()); }
  engine::Tween Pulse(Vec3 restingScale);

  engine::Ease m_ease = engine::Ease::InOutSine;
  float m_scaleDelay = 0, m_scaleTime = 1;
  Vec3 m_targetScale{1};
};

// The same, but only after the player has touched nothing for a while.
class ZarnIdleAnimation : public ScaleAnimation {
  DECLARE_FIELDS();

 public:
  void PlayAnimation();
  void StopAnimation(std::function<void()> onComplete = {});  // back to its own scale

 private:
  void OnWake() override { m_startScale = GetObject().LocalScale(); }
  void OnStart() override {}
  void OnFrame() override;

  float m_idleTime = 5;
  Vec3 m_startScale{1};
  engine::Tween m_animation;
  float m_idleTimer = 0;
  bool m_playingAnimation = false;
};

// Drifts and grows along a curve, which is repeated; back where it began while it is not enabled.
class ZarnPositionAnimationUI : public Component {
  DECLARE_FIELDS();

 public:
  bool enable = true;
  engine::Curve curve;
  Vec3 endDistance{0}, endSize{0};
  float speed = 1;

 private:
  struct Start {
    Vec3 position, size;
    double time;
  };

  void OnFrame() override;

  std::optional<Start> m_start;
};

// Takes another scale on a screen with a notch.
class ScaleChangerOnScreen : public Component {
  DECLARE_FIELDS();

  void OnStart() override;

  Vec3 m_scaleOverride{0.9f};
};

class LoopSpriteAnimation : public Component {
  DECLARE_FIELDS();

  void OnFrame() override;

  std::vector<engine::Asset<Sprite>> m_sprites;
  float m_time = 0;  // of each picture
  Ref<Image> m_image;
  std::size_t m_index = 0;
  float m_currentTime = 0;
};

// Unseen until it is played: then it fades in while it slides down by a share of its height.
class ZarnMoveAndFadeAnimation : public Component {
  DECLARE_FIELDS();

 public:
  engine::Sequence PlayAnimation();

 private:
  void OnWake() override { m_canvasGroup->alpha = 0; }

  Ref<CanvasGroup> m_canvasGroup;
  TweenSettings m_fadeTweenSettings, m_movementTweenSettings;
  float m_movementFraction = 1;  // divides the height
};

}  // namespace Kalvon::ZarnVorda
