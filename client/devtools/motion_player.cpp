/*
 * Plays motion segments in order by time: Update starts those that are due through Begin, then
 * moves the model from m_start to m_end and turns it towards m_direction. Segments chain, as each
 * starts where the one before ends.
 */
#include "client/devtools/motion_player.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr float kMotionTurnRate = 10;

float SecondsOfFrames(int frames) { return static_cast<float>(frames) / BaseAnimationDataAsset::FRAMES_PER_SECOND; }

}  // namespace

void MotionPlayer::Update(Object& model, float step, bool mirrored) {
  m_timer += step;
  for (; m_next < m_segments.size() && m_timer >= SecondsOfFrames(m_segments[m_next].startTime); ++m_next) {
    // A negative startTime is passed over, without moving m_end.
    if (m_segments[m_next].startTime >= 0) Begin(m_segments[m_next], mirrored);
  }
  m_segmentTime += step;
  // Also keeps a length of 0, as before the first segment, from reaching the division below.
  if (m_segmentTime >= m_segmentLength) return model.SetPosition(m_end);
  if (m_direction != Vec3(0)) {
    model.SetRotation(engine::Blend(model.Rotation(), engine::LookRotation(m_direction), kMotionTurnRate * step));
  }
  model.SetPosition(engine::Lerp(m_start, m_end, m_segmentTime / m_segmentLength));
}

// Motion and direction lie on the ground, seen from the model as it stood.
void MotionPlayer::Begin(const MotionAnimationData& segment, bool mirrored) {
  const auto onTheField = [&](Vec2 own) { return m_facing * Vec3(mirrored ? -own.x : own.x, 0, own.y); };
  m_segmentTime = 0;
  // The duration counts from the animation's start: startTime 10 and duration 40 last 30 frames.
  m_segmentLength = SecondsOfFrames(segment.duration - segment.startTime);
  m_direction = onTheField(segment.direction);
  // Must come before m_end moves on.
  m_start = m_end;
  m_end += onTheField(segment.motion);
}

}  // namespace Kalvon::ZarnVorda
