#pragma once
// A number that flying rewards feed: it grows by a share with each that arrives, and is the true one after the last.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

class ZarnResourceValue : public Component {
  DECLARE_FIELDS();

 public:
  Text* Value() const { return m_value.Get(); }
  Object* VfxTarget() const { return m_vfxTarget.Get(); }
  Object* BumpTarget() const { return m_bumpTarget.Get(); }

  virtual void OnInitiateParticlesIncrease(float gainedAmount, float particlesAmount);
  virtual void IncreaseValueByParticle();
  virtual void OnEndParticlesIncrease();
  virtual void SetRealValue() { UpdateText(GetRealValue()); }
  virtual void UpdateText(int value);
  virtual int GetRealValue() const = 0;
  void SetIncreaseValueVfxState(bool value);

 protected:
  void OnStart() override { ZarnResourceValue::OnEndParticlesIncrease(); }

  Ref<Text> m_value;
  Ref<Object> m_vfxTarget, m_bumpTarget, m_increaseValueVfx;
  float m_currentVisibleValue = 0, m_valueByParticle = 0;
  bool m_canShowIncreaseValueVfx = false;
};

}  // namespace Kalvon::ZarnVorda
