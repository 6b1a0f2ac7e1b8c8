#pragma once
// Both players attack up the screen: for the second team, cameras and stadium are turned round. The match's own places
// stay what they are, so a position needs no turning, but whatever must face the player does.

#include "client/app/core/singleton.h"

namespace Kalvon::ZarnVorda {

class FieldOpponentRotator : public MonoSingleton<FieldOpponentRotator> {
  DECLARE_FIELDS();

 public:
  bool IsRotated() const { return m_isRotated; }  // from the moment the match plays
  float Angle() const { return m_angle; }
  static bool IsFieldRotated() { return Instance() && Instance()->IsRotated(); }

  void Rotate(Object& target) const;  // about the centre of the field

 private:
  void OnStart() override { Run(TurnWhenPlaying()); }
  Routine TurnWhenPlaying();
  void RotateTargets();

  float m_angle = 180;
  Vec3 m_axis{0, 1, 0};
  std::vector<Ref<Object>> m_targets;
  std::string m_rotateTag;
  bool m_isRotated = false;
};

}  // namespace Kalvon::ZarnVorda
