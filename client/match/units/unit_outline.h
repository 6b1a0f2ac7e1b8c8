#pragma once
// The line around a unit's model, by which the one who has the ball stands out.

#include "client/engine.h"
#include "platform/engine/draw/renderers.h"

namespace Kalvon::ZarnVorda {

class UnitOutline : public Component {
  DECLARE_FIELDS();

 public:
  struct VisualConfig {
    RECORD(color, size);
    Colour color{0, 0, 0, 0};
    float size = 0;

    bool operator==(const VisualConfig&) const = default;
    static VisualConfig Lerp(const VisualConfig& initial, const VisualConfig& final, float t);
  };

  // From where it stands. Asked in every frame, it closes the same share of the rest each time.
  void SetVisuals(const VisualConfig& config, float time);

 private:
  void OnWake() override;
  void Apply(const VisualConfig& config);

  std::vector<Ref<engine::MeshRenderer>> m_meshRenders;
  VisualConfig m_currentConfig;
};

}  // namespace Kalvon::ZarnVorda
