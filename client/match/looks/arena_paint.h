#pragma once
// Paints a stadium's own grass, seats and sky over the surfaces of the one arena that all matches are played in.

#include "client/engine.h"
#include "platform/engine/draw/renderers.h"

namespace Kalvon::ZarnVorda {

class ArenaPaint : public Component {
  DECLARE_FIELDS();

 private:
  struct Surface {
    RECORD(material, picture);
    engine::Asset<engine::Material> material;
    std::string picture;  // "grass": the stadium's own is "arenas/NAME_grass"
  };

  void OnWake() override;
  void Paint(const engine::Asset<engine::Material>& material, engine::Asset<engine::Texture> picture);

  std::string m_stadium;  // empty: the training ground, which stays as it is
  std::vector<Surface> m_surfaces;
};

}  // namespace Kalvon::ZarnVorda
