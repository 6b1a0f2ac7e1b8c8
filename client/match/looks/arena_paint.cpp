/*
 * Loads one texture for each listed surface and, as each arrives, swaps the matching material on
 * the renderers below this object for a painted copy.
 */
#include "client/match/looks/arena_paint.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ArenaPaint, Component, m_stadium, m_surfaces);

void ArenaPaint::OnWake() {
  if (m_stadium.empty()) return;
  for (const auto& [material, picture] : m_surfaces) {
    engine::Content::Get<engine::Texture>(fmt::format("arenas/{}_{}", m_stadium, picture))
        .WhenDone(*this, [this, material = material](auto& load) { Paint(material, load.Result()); });
  }
}

void ArenaPaint::Paint(const engine::Asset<engine::Material>& material, engine::Asset<engine::Texture> picture) {
  if (!picture) return;
  // The material is copied because the asset may be shared; painting it directly would change it
  // for its other users. All matching renderers share the one copy.
  const auto painted = std::make_shared<engine::Material>(*material);
  painted->SetTexture("_MainTex", std::move(picture));
  for (engine::MeshRenderer* renderer : GetObject().GetAllBelow<engine::MeshRenderer>(true)) {
    std::ranges::replace(renderer->materials, material, engine::Asset<engine::Material>(painted));
  }
}

}  // namespace Kalvon::ZarnVorda
