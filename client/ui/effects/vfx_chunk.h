#pragma once
// A tweened piece of an effect, which plays by itself at the moments that its layout names.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

enum class VfxChunkActivation { None = 0, OnStart = 2, OnUpdate = 4, OnEnable = 8 };  // flags

class VfxChunk : public Component {
  DECLARE_FIELDS();

 public:
  virtual void PlayVfx();  // derived classes fill a new sequence first
  void Restart() { PlayVfx(); }
  engine::Tween& Sequence() { return m_sequence; }

 protected:
  void OnStart() override { PlayAt(VfxChunkActivation::OnStart); }
  void OnEnable() override { PlayAt(VfxChunkActivation::OnEnable); }
  void OnFrame() override { PlayAt(VfxChunkActivation::OnUpdate); }
  engine::Sequence NewSequence();  // in place of the former one; it waits to be restarted
  float RandomDelay() const { return engine::RandomFloat(m_delayRange.x, m_delayRange.y); }

  float m_duration = 0;
  bool m_loop = false, m_isRelative = false, m_isInfinite = false;
  engine::Loop m_loopType = engine::Loop::Restart;
  Vec2 m_delayRange{0};
  engine::Ease m_ease = engine::Ease::Linear;
  VfxChunkActivation m_when = VfxChunkActivation::None;
  engine::Tween m_sequence;

 private:
  void PlayAt(VfxChunkActivation moment);
};

class UIBlinkEffect : public VfxChunk {
  DECLARE_FIELDS();

 public:
  void PlayVfx() override;

 private:
  Ref<CanvasGroup> m_canvasGroup;
  float m_minAlpha = 0, m_maxAlpha = 1;
};

// Moves, turns and scales, one after the other; an infinite one does all three at once, for ever.
class RectTransformVfxChunk : public VfxChunk {
  DECLARE_FIELDS();

 public:
  void PlayVfx() override;
  void PlayOneTime();  // makes one pass ready; Sequence().Restart() plays it

 private:
  void JumpToStart();
  std::vector<engine::Tween> MakeSteps();
  void FillSequence();

  Ref<Object> m_rectTransform;
  bool m_doMove = false, m_doRotate = false, m_doScale = false;
  Vec3 m_moveFrom{0}, m_moveTo{0}, m_rotationFrom{0}, m_rotationTo{0}, m_scaleFrom{1}, m_scaleTo{1};
  engine::Turn m_rotationMode = engine::Turn::Shortest;
  std::vector<engine::Tween> m_endlessSteps;
};

}  // namespace Kalvon::ZarnVorda
