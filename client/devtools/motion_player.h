#pragma once
// Carries a model along the segments of a motion animation, from the field's origin.

#include "client/match/units/animation_data_asset.h"

namespace Kalvon::ZarnVorda {

class MotionPlayer {
 public:
  MotionPlayer() = default;
  MotionPlayer(std::vector<MotionAnimationData> segments, engine::Quat facing)
      : m_segments(std::move(segments)), m_facing(facing) {}

  void Update(Object& model, float step, bool mirrored);

 private:
  void Begin(const MotionAnimationData& segment, bool mirrored);

  std::vector<MotionAnimationData> m_segments;
  engine::Quat m_facing{1, 0, 0, 0};  // when the animation began
  std::size_t m_next = 0;
  float m_timer = 0, m_segmentTime = 0, m_segmentLength = 0;  // seconds
  Vec3 m_start{0}, m_end{0}, m_direction{0};
};

}  // namespace Kalvon::ZarnVorda
