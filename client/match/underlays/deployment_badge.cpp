/*
 * Dresses a badge in the archetype's icon and the rarity's plate and glow, then keeps it over a
 * model. Init does the dressing and turns the badge once; OnLateFrame follows the model and
 * destroys the badge when its time is up or the model is gone.
 */
#include "client/match/underlays/deployment_badge.h"

#include "client/screens/cards/card_utils.h"
#include "platform/engine/draw/camera.h"
#include "sim/host/card_template.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(DeploymentArchetypeIcon, Component, m_archetypeIcon, m_archetypeBackground, m_glow, m_color, m_duration,
              m_offset);

void DeploymentArchetypeIcon::Init(Object& model, const UnitAttributes& attributes, bool inverse,
                                   const ZarnCardTemplate* card) {
  // Leaves m_model unset, so a badge that had none is destroyed at its next late frame.
  if (!card) return Logger::LogWarning("[DeploymentArchetypeIcon.Init] CardTemplate is null...");
  m_model = model;
  m_inverse = inverse;

  const std::string& rarity = card->Data().rarity->name;
  if (auto plate = CardsUtils::GetArchetypeBackground(attributes, rarity)) m_archetypeBackground->sprite = plate;
  if (auto icon = CardsUtils::GetArchetypeIcon(attributes)) m_archetypeIcon->sprite = icon;
  if (m_glow) m_glow->colour = m_color->GetColorById(rarity);

  if (const engine::Camera* camera = engine::MainCamera()) {
    const float pitch =
        engine::ToEuler(engine::LookRotation(camera->GetObject().Position() - GetObject().Position())).x;
    GetObject().SetEuler({-pitch, inverse ? -180 : 0, 0});
  }
  UpdatePosition(model.Position());
}

void DeploymentArchetypeIcon::UpdatePosition(Vec3 position) {
  // On a turned field the offset's depth is mirrored: (0, 2, 1) is applied as (0, 2, -1).
  GetObject().SetPosition(position + m_offset * Vec3(1, 1, m_inverse ? -1 : 1));
}

void DeploymentArchetypeIcon::OnLateFrame() {
  if (m_time > m_duration || !m_model) return Destroy(GetObject());
  UpdatePosition(m_model->Position());
  m_time += engine::Time().step;
}

}  // namespace Kalvon::ZarnVorda
