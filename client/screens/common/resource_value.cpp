/*
 * Counts a shown number up as particles arrive. The start of a run fixes the share of each, every
 * arrival adds one, and the end puts the real value in place.
 */
#include "client/screens/common/resource_value.h"

#include "client/ui/common/views.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnResourceValue, Component, m_value, m_vfxTarget, m_bumpTarget, m_increaseValueVfx);

void ZarnResourceValue::OnInitiateParticlesIncrease(float gainedAmount, float particlesAmount) {
  m_canShowIncreaseValueVfx = true;
  // 100 over 8 particles makes 12.5 each; without particles the share is 0 instead of a division
  // by zero.
  m_valueByParticle = particlesAmount > 0 ? gainedAmount / particlesAmount : 0;
}

void ZarnResourceValue::IncreaseValueByParticle() {
  // Only the first arrival of a run switches the effect on.
  if (std::exchange(m_canShowIncreaseValueVfx, false)) SetIncreaseValueVfxState(true);
  // The counter may have been set anew since the run began.
  UpdateText(std::min(static_cast<int>(m_currentVisibleValue + m_valueByParticle), GetRealValue()));
}

void ZarnResourceValue::OnEndParticlesIncrease() {
  SetIncreaseValueVfxState(false);
  SetRealValue();
}

// The whole number is kept, so fractions are lost on the way: eight shares of 12.5 from 0 reach
// 96, and the end corrects it to 100.
void ZarnResourceValue::UpdateText(int value) {
  m_currentVisibleValue = static_cast<float>(value);
  m_value->text = std::to_string(value);
}

void ZarnResourceValue::SetIncreaseValueVfxState(bool value) { SetShown(m_increaseValueVfx, value); }

}  // namespace Kalvon::ZarnVorda
