#include "client/match/looks/arena_paint.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ArenaPaint, Component, m_surfaces);

void ArenaPaint::OnWake() {
  const std::vector<engine::MeshRenderer*> renderers = GetObject().GetAllBelow<engine::MeshRenderer>(true);
  for (const Surface& surface : m_surfaces) {
    const auto painted = std::make_shared<engine::Material>(*surface.material);
    painted->SetTexture("_MainTex", surface.picture);
    for (engine::MeshRenderer* renderer : renderers) {
      std::ranges::replace(renderer->materials, surface.material, engine::Asset<engine::Material>(painted));
    }
  }
}

}  // namespace Kalvon::ZarnVorda
