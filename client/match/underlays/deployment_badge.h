#pragma once
// The sign of his archetype, which floats for a moment over a player who has just come on.

#include "client/engine.h"
#include "client/ui/controls/small_pieces.h"
#include "platform/engine/draw/renderers.h"

namespace Kalvon::ZarnVorda {

class UnitAttributes;
class ZarnCardTemplate;

class DeploymentArchetypeIcon : public Component {
  DECLARE_FIELDS();

 public:
  void Init(Object& model, const UnitAttributes& attributes, bool inverse, const ZarnCardTemplate* card);
  void UpdatePosition(Vec3 position);

 private:
  void OnLateFrame() override;

  Ref<engine::SpriteRenderer> m_archetypeIcon, m_archetypeBackground, m_glow;
  engine::Asset<ZarnUIColor> m_color;
  float m_duration = 1.5f;
  Vec3 m_offset{0};

  Ref<Object> m_model;
  bool m_inverse = false;  // the field is turned
  float m_time = 0;
};

}  // namespace Kalvon::ZarnVorda
