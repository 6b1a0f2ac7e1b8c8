/*
 * Gives defenders their default choices, which end in a switch of behaviour. Tackling is the
 * default, and derived positions change the outcome through CanInterceptAPass and OnPassPlay or by
 * calling ReadPlay from their own phase hook.
 */
#include "sim/positions/defender.h"

namespace Kalvon::ZarnVorda {

void Defender::OnPickAPlayPhase(Frame& f, ZarnUnit& unit) const { unit.ChangeBehaviour(f, TackleUnitBehaviour::Class); }

void Defender::OnBallFlyingPhase(Frame& f, ZarnUnit& unit) const {
  unit.ChangeBehaviour(f, CanInterceptAPass(f) ? GoGetBallBehaviour::Class : TackleUnitBehaviour::Class);
}

void Defender::OnPlayResolutionPhase(Frame& f, ZarnUnit& unit) const {
  unit.ChangeBehaviour(f, TackleUnitBehaviour::Class);
}

// Without an offence coach, or before a run or pass is called, the unit keeps its current
// behaviour. OnPassPlay is virtual, so a pass reaches the cover of the concrete position.
void Defender::ReadPlay(Frame& f, ZarnUnit& unit) const {
  const Coach* offense = f.GetGameData().GetOffenseCoach(f);
  if (!offense) return;
  if (offense->playType == PlayType::Run) return unit.ChangeBehaviour(f, TackleUnitBehaviour::Class);
  if (offense->playType == PlayType::Pass) OnPassPlay(f, unit);
}

void Defender::OnPassPlay(Frame& f, ZarnUnit& unit) const { unit.ChangeBehaviour(f, CoverZoneBehaviour::Class); }

}  // namespace Kalvon::ZarnVorda
