#pragma once
// Markers that stay with a unit and end themselves.

#include "client/engine.h"
#include "platform/engine/draw/renderers.h"
#include "platform/simulation/entity.h"
#include "sim/schema/enumerations.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

// How far a quarterback can throw. Any event that switches a cone off ends them all.
class UICone : public Component {
  DECLARE_FIELDS();

 public:
  void Activate(float radius, float angle, Colour color, EntityRefOf<ZarnUnit> unitRef);
  void Deactivate();
  void ChangeAlpha(float alpha) { m_circle->colour.a = alpha; }

 private:
  void OnLateFrame() override;

  Ref<Image> m_circle;
  EntityRefOf<ZarnUnit> m_unitRef{};
  float m_initialAlpha = 0;
  bool m_onDeactivate = false;
};

// On the arrow of a route: it lasts while the play is picked.
class Waypoint : public Component {
  DECLARE_FIELDS();

 public:
  void Init(EntityRefOf<ZarnUnit> unit) { m_unit = unit; }

 private:
  void OnStart() override { Destroy(GetObject(), m_destroyTime); }
  void OnFrame() override;

  float m_destroyTime = 3;
  EntityRefOf<ZarnUnit> m_unit{};
};

// The whirl around a runner, in the colour of his strength. Any event that switches a dash off ends them all.
class DashEffect : public Component {
  DECLARE_FIELDS();

 public:
  void Activate(EntityRefOf<ZarnUnit> unit);
  void UpdateColor(StrengthTier tier);
  void Deactivate(float time);

  Ref<engine::Particles> particles;

 private:
  struct ColorInfo {
    RECORD(strength, color);
    StrengthTier strength{};
    Colour color;
  };

  void OnWake() override;
  void OnFrame() override;
  Routine Scale(float from, float to, float time, std::function<void()> onFinish = {});

  Ref<Object> m_aura;
  Ref<engine::MeshRenderer> m_meshRenderer;
  std::vector<ColorInfo> m_colorsByStrength;
  EntityRefOf<ZarnUnit> m_unitRef{};
  bool m_onDeactivate = false;
};

// From a defender to the receiver whom he marks.
class MarkingLine : public Component {
  DECLARE_FIELDS();

 public:
  void Init(EntityRefOf<ZarnUnit> unitRef, EntityRefOf<ZarnUnit> targetRef, float yOffset);
  EntityRefOf<ZarnUnit> UnitRef() const { return m_unitRef; }
  EntityRefOf<ZarnUnit> TargetRef() const { return m_targetRef; }

 private:
  void OnFrame() override;

  EntityRefOf<ZarnUnit> m_unitRef{}, m_targetRef{};
  float m_yOffset = 0;
};

}  // namespace Kalvon::ZarnVorda
