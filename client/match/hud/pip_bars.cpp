/*
 * Takes the followed member's mana and the setup's maximum each frame, tops the row of pip copies
 * up to that maximum, then switches the pips on by index.
 */
#include "client/match/hud/pip_bars.h"

#include "client/match/hud/match_helpers.h"
#include "sdk/match/match_controller.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnBaseManaBarUI, Component, m_pipPrefab, m_maxMana);

void ZarnBaseManaBarUI::Initialize() {
  while (std::ssize(m_sprites) < m_maxMana) m_sprites.emplace_back(engine::Copy(*m_pipPrefab, GetObject()));
}

void ZarnBaseManaBarUI::SetSprites(float manaValue) {
  Initialize();
  // The cast drops the fraction: 3.7 lights pips 0, 1 and 2.
  for (int i = 0; const Ref<Object>& pip : m_sprites) pip->SetActive(i++ < static_cast<int>(manaValue));
}

DEFINE_FIELDS(ZarnManaBarUI, ZarnBaseManaBarUI, m_isReplayEnemyUser);

void ZarnManaBarUI::OnFrame() {
  const auto* member = m_isReplayEnemyUser ? MatchHelpers::GetOpponentTeamMember() : MatchHelpers::GetLocalTeamMember();
  // Until both are known this bar makes no pips, so the default maximum does not show.
  if (!member || !MatchHelpers::GetMatch()->Setup()) return;
  m_maxMana = MatchHelpers::GetMatch()->Setup()->maxMana;
  SetSprites(member->Mana());
}

}  // namespace Kalvon::ZarnVorda
