/*
 * Turns the spine and head towards a point, on top of the pose that the clips give. The late frame
 * adds the turn and stores the rotations from before it; the next frame puts them back.
 */
#include "client/match/units/look_controller.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(UnitLookController, Component, spine, spine1, head, spineWeight, spine1Weight, headWeight, limitMin,
              limitMax, limitMinQB, limitMaxQB, lookSpeed);

void UnitLookController::SetPosition(Vec3 position, bool hasAction) {
  m_targetPos = position;
  m_actionActive = hasAction;
}

// A bone that no clip writes would go on turning from frame to frame.
void UnitLookController::OnFrame() {
  for (const auto& [bone, rotation] : m_unturned) bone->SetLocalRotation(rotation);
  m_unturned.clear();
}

void UnitLookController::OnLateFrame() {
  const Vec3 way = m_actionActive ? Vec3(0, 0, 1) : GetObject().PointToLocal(m_targetPos);
  // Height is ignored: a point at x 1, z 1 gives 45 degrees, and straight ahead gives 0.
  float angle = glm::degrees(std::atan2(way.x, way.z));
  if (angle == 0 && std::abs(m_prevChestAngle) < 2) return;
  angle = m_isQBPocket ? std::clamp(angle, limitMinQB, limitMaxQB) : std::clamp(angle, limitMin, limitMax);

  // The chest eases towards the angle, while the head below takes it at once. A step of 0.02 at
  // speed 5 closes a tenth of the gap.
  m_prevChestAngle = engine::Lerp(m_prevChestAngle, angle, engine::Time().step * lookSpeed);
  Turn(*spine, m_prevChestAngle * spineWeight);
  Turn(*spine1, m_prevChestAngle * spine1Weight);
  Turn(*head, angle * headWeight);
}

void UnitLookController::Turn(Object& bone, float degrees) {
  m_unturned.emplace_back(bone, bone.LocalRotation());
  bone.SetRotation(engine::AngleAxis(degrees, {0, 1, 0}) * bone.Rotation());
}

}  // namespace Kalvon::ZarnVorda
