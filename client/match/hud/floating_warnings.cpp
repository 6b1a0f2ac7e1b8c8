/*
 * Puts the chosen warning at its start, plays its transition and lifts it on each frame until it
 * is hidden or replaced.
 */
#include "client/match/hud/floating_warnings.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(FloatingWarnings, Component, m_notEnoughEnergy, m_noCardSelected, m_maxPlayers, m_doubleEnergy);

void FloatingWarnings::Show(Kind kind) {
  Hide();
  // The array must keep the order of Kind, whose number is the index into it.
  m_shown = std::array{m_notEnoughEnergy, m_noCardSelected, m_maxPlayers, m_doubleEnergy}[static_cast<int>(kind)];
  m_shown->GetRect()->SetAnchoredPosition(Vec2(0));
  m_shown->StartTransition(true, true);
}

void FloatingWarnings::Hide() {
  if (m_shown) m_shown->StartTransition(false, false);
  m_shown = nullptr;
}

void FloatingWarnings::OnFrame() {
  if (!m_shown) return;
  Rect& rect = *m_shown->GetRect();
  rect.SetAnchoredPosition(rect.AnchoredPosition() + Vec2(0, engine::Time().step * kFloatingTextSpeed));
}

}  // namespace Kalvon::ZarnVorda
