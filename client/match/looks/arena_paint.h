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
    engine::Asset<engine::Texture> picture;
  };

  void OnWake() override;

  std::vector<Surface> m_surfaces;
};

}  // namespace Kalvon::ZarnVorda
