#pragma once
// While a card is chosen, a strip covers the part of the field on which it cannot be dropped.

#include "client/app/core/singleton.h"
#include "platform/engine/draw/renderers.h"
#include "platform/simulation/entity.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

enum class DeploymentVisual { None, Rect, Vertical };

// Its parent lies flat on the field. Only a rectangular area is laid out.
class DeploymentAreaVisual : public Component {
  DECLARE_FIELDS();

 public:
  void InitRectDeploymentArea(EntityRef area) { m_entityRef = area, m_type = DeploymentVisual::Rect; }
  void InitVerticalDeploymentArea(EntityRef area) { m_entityRef = area, m_type = DeploymentVisual::Vertical; }
  void SetVisible(bool visible) { m_visualRoot->SetActive(visible); }
  void SetColor(Colour colour) { m_sprite->colour = colour; }
  void SetImageSize(float width, float height);

 private:
  void OnLateFrame() override;

  Ref<Object> m_visualRoot;
  Ref<engine::SpriteRenderer> m_sprite;
  Vec2 m_sizeOffset{0};
  DeploymentVisual m_type = DeploymentVisual::None;
  EntityRef m_entityRef{};
};

class DeploymentAreaVisualizer : public MonoSingleton<DeploymentAreaVisualizer> {
  DECLARE_FIELDS();

 public:
  void ShowDeploymentAreas(bool show);
  DeploymentAreaVisual* GetVisual(EntityRef area) const { return m_visuals.at(area.index).Get(); }

 private:
  void OnSingletonAwake() override;
  void OnFrame() override;

  Ref<DeploymentAreaVisual> m_visualizerTemplate;
  Ref<Object> m_childRoot;
  std::map<int, Ref<DeploymentAreaVisual>> m_visuals;  // by the area's index; empty for another player's
};

}  // namespace Kalvon::ZarnVorda
