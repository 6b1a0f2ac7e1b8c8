#pragma once
// Two ways to show a coin toss. The caller knows the outcome.

#include "client/engine.h"
#include "platform/engine/draw/renderers.h"

namespace Kalvon::ZarnVorda {

// Grows into view, is thrown up spinning, lands, and shrinks away.
class CoinUI : public Component {
  DECLARE_FIELDS();

 public:
  Routine FlipCoin(bool showFace, std::function<void()> onFinish);

 private:
  void OnEnable() override;
  void Scale(float share);
  void ScaleShadow(float scaleFactor);
  Routine Throw(float objectiveAngle);

  engine::Curve m_rotateCurve, m_positionCurve;  // shares of the spin and of the height
  Ref<Object> m_shadow;
  Ref<engine::Particles> m_landingParticles;
  std::optional<Vec3> m_initialScale;
};

// Left to an animator with three triggers.
class CoinToss : public Component {
  DECLARE_FIELDS();

 public:
  void SetToss() { Trigger(m_tossTrigger); }
  void SetHead() { Trigger(m_headTrigger); }
  void SetTail() { Trigger(m_tailTrigger); }
  void Show(bool show) { SetActive(show); }

 private:
  void OnWake() override { SetToss(); }
  void Trigger(const std::string& name);

  std::string m_tossTrigger, m_headTrigger, m_tailTrigger;
};

}  // namespace Kalvon::ZarnVorda
