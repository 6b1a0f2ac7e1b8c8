#pragma once
// Dresses a unit's model, or a ghost's: uniform, helmet, number, hair, and the ring of his side. Everything goes into
// the renderers' blocks, so that all units share their materials.

#include "client/engine.h"
#include "platform/engine/draw/renderers.h"
#include "sim/schema/enumerations.h"

namespace Kalvon::ZarnVorda {

class UnitAttributes;
struct ZarnUnit;

class TeamStyleUpdater : public Component {
  DECLARE_FIELDS();

 public:
  void Initialize(const ZarnUnit& unit);
  void Initialize(bool isUserTeam, const std::string& id, const UnitAttributes& unitAttributes, int teamIdx);

  // All that is drawn of him, for whoever fades or tints the whole.
  std::vector<Ref<engine::Renderer>> Renders() const;
  engine::MeshRenderer* Body() const { return m_clothMesh.Get(); }
  engine::MeshRenderer* Helmet() const { return m_helmetMesh.Get(); }

  void SetBodyTexture(const engine::Asset<engine::Texture>& texture);
  void SetHelmetTexture(const engine::Asset<engine::Texture>& texture);
  void SetNumbersTexture(const std::string& name);
  void SetJerseyNumber(int number, std::string_view numberConfigId, std::string_view numbersColor);
  void SetHair(const std::string& hairStyleName, const std::string& hairColorName, ZarnPosition position);
  void SetSkinColor(const std::string& skinColor);

  static std::string_view GetUnitPosition(ZarnPosition position);  // the family of hair models

 private:
  std::vector<engine::MeshRenderer*> PartsOf(const engine::Asset<engine::Material>& material) const;
  bool Cover(engine::Renderer& part, const engine::Asset<engine::Texture>& texture) const;

  Ref<engine::MeshRenderer> m_clothMesh, m_helmetMesh;
  engine::Asset<engine::Material> m_sleeveMaterial;  // of the parts that wear the body's cloth too
  engine::Asset<engine::Material> m_skinMaterial;
  Ref<Object> m_hairBone;
  Vec3 m_hairOffset{0};
  Ref<engine::SpriteRenderer> m_sideRing;
  Colour m_ownColor, m_rivalColor;
  std::string m_cardName;
};

}  // namespace Kalvon::ZarnVorda
