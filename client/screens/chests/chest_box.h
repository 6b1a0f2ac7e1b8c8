#pragma once
// The motion of a chest: of its model when it is opened, and of its picture while it is ready to be.

#include "client/ui/effects/vfx_chunk.h"

namespace Kalvon::ZarnVorda {

// Beside the model's animator, whose opening clip must call both events.
class BoxController : public Component {
  DECLARE_FIELDS();

 public:
  void SetIdle(bool idle);
  void TriggerOpen();
  void TriggerBump() { ChestAnimator().SetTrigger("Bump"); }
  void EventAnimationChestOpen();
  void EventAnimationFinished();
  Object& ShineVfxPivot() const { return *m_shineVfxPivot; }
  engine::Animator& ChestAnimator() const { return *Ref(GetObject().Get<engine::Animator>()); }

  Ref<Object> InnerPivot;  // from which the rewards rise
  std::function<void()> OnChestOpen, OnChestOpenAnimationEnds;

 private:
  void OnWake() override;  // pivots that no layout has set are found by their names

  Ref<Object> m_shineVfxPivot;
  float m_boxSoundDelay = 0.2f;
};

// For ever: a pause, a pulse, a shine.
class ZarnChestUnlockedAnimation : public Component {
  DECLARE_FIELDS();

  void OnStart() override;

  engine::Curve m_curve{{{0, 0}, {0.5f, 1}, {1, 0}}};
  Ref<RectTransformVfxChunk> m_shineAnimation;
  float m_shineAnimationDelay = 0.25f, m_scaleDelay = 0, m_scaleTime = 1;
  Vec3 m_targetScale{1};
};

}  // namespace Kalvon::ZarnVorda
