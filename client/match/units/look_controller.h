#pragma once
// Turns a unit's chest and head to what he is watching, on top of whatever animation he plays.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

class UnitLookController : public Component {
  DECLARE_FIELDS();

 public:
  void SetPosition(Vec3 position, bool hasAction);  // with an action he looks straight ahead
  void SetQB(bool isPocket) { m_isQBPocket = isPocket; }

  Ref<Object> spine, spine1, head;
  float spineWeight = 0.3f, spine1Weight = 0.3f, headWeight = 0.4f;
  float limitMin = -120, limitMax = 120, limitMinQB = -95, limitMaxQB = 165;  // degrees
  float lookSpeed = 3;

 private:
  void OnFrame() override;
  void OnLateFrame() override;
  void Turn(Object& bone, float degrees);

  Vec3 m_targetPos{0};
  bool m_actionActive = true, m_isQBPocket = false;  // straight ahead until he is told where to look
  float m_prevChestAngle = 0;
  std::vector<std::pair<Ref<Object>, engine::Quat>> m_unturned;
};

}  // namespace Kalvon::ZarnVorda
