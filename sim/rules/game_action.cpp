/*
 * Reacts to the end of a timer or movement: the two unit actions look their unit up again, as it
 * may have gone meanwhile, and the ball action reads the match's state instead of the entity it is
 * given.
 */
#include "sim/rules/game_action.h"

#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {

void UnitDeployCompletedAction::Execute(Frame& f, EntityRef entity) const {
  if (ZarnUnit* unit = f.Get<ZarnUnit>(entity)) unit->OnDeploy(f);
}

void UnitOnCompleteGhost::Execute(Frame& f, EntityRef entity) const {
  ZarnUnit* unit = f.Get<ZarnUnit>(entity);
  if (!unit) return;
  f.Raise<EventShowStaminaBar>(unit->Ref());
  // The stamina bar is shown in every phase, but only a unit with a team that lands before the
  // snap can change its coach's play type.
  if (f.GetGameData().currentState.gamePhase != GamePhase::PreSnap || !unit->HasATeam()) return;
  unit->GetCoach(f)->UpdatePlayType(f);
}

void OnCompleteTransferAction::Execute(Frame& f, EntityRef) const {
  ZarnGameData& data = f.GetGameData();
  if (f.Get(data.currentState.unitHasBall)) return;

  if (data.OnFieldGoal()) {
    f.Signal(&MatchSystem::OnStopPlay, StopPlayType::MissedFieldGoal);
    return;
  }
  const Ball& ball = *data.GetBall(f);
  // A pass whose receiver still exists also keeps the play running; without one it is incomplete.
  bool somebodyComes = ball.transferType == TransferType::Kick || ball.transferType == TransferType::Fumble ||
                       ball.transferType == TransferType::HandOff || f.Get(ball.passReceiver);
  if (!somebodyComes) f.Signal(&MatchSystem::OnStopPlay, StopPlayType::PassIncomplete);
}

}  // namespace Kalvon::ZarnVorda
