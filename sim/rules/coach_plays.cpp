// Which play a coach calls, and for whom.

#include "sim/positions/position.h"
#include "sim/rules/coach.h"
#include "sim/rules/match_data.h"
#include "sim/rules/receivers.h"
#include "sim/schema/frame.h"
#include "sim/units/play_field.h"
#include "sim/units/unit_view.h"

namespace Kalvon::ZarnVorda {
namespace {

bool IsKick(PlayType playType) { return playType == PlayType::Punt || playType == PlayType::Kick; }

// The position that decides between pass and run for a quarterback, none for anybody else.
const Position* QuarterbackPosition(Frame& f, const IUnit& unit) {
  if (unit.GetRole(f) != ZarnPosition::OQuarterback) return nullptr;
  return AssetDatabase::Find<Position>(unit.GetArchetype(f));
}

void ShowPlayType(Frame& f, const Coach& coach, PlayType playType) {
  f.Raise<EventUpdatePlayTypeUI>(TeamNumber(coach.team), playType);
}

}  // namespace

PlayCall PlayCall::For(PlayType playType, const IUnit& target) {
  EntityRefOf<ZarnUnit> unit = target.Ref();
  return {playType, unit, unit.IsNone() ? &target : nullptr};
}

PlayCall Coach::GetPlayType(Frame& f, std::span<const IUnit* const> tempUnits) const {
  if (!isPlayingOffense) return {};
  const ZarnGameData& data = f.GetGameData();
  const UnitView carrier(data.currentState.ballCarrier);
  const IUnit* quarterback = carrier.IsValid(f) ? &carrier : nullptr;
  for (const IUnit* card : tempUnits) {
    if (card->GetRole(f) == ZarnPosition::OQuarterback) quarterback = card;  // the newest one would take the ball
  }

  PlayCall call{PlayType::Run};
  if (const Position* position = quarterback ? QuarterbackPosition(f, *quarterback) : nullptr) {
    call = position->GetPlayType(f, *quarterback, tempUnits);
  }
  const DebugConfigFields& config = f.GetDebugConfig()->fields;
  if (config.disablePass && call.playType == PlayType::Pass) call = {PlayType::Run};
  if (!config.enableHandoff && call.playType == PlayType::Run) call = {PlayType::Run};
  return call;
}

void Coach::UpdatePlayType(Frame& f) {
  if (!IsKick(forcedPlay)) {  // the snap will not be played, so nothing changes for it
    PlayCall call = GetPlayType(f);
    playType = call.playType;
    playTargetUnit = call.unit;
  }
  ShowPlayType(f, *this, IsKick(forcedPlay) ? forcedPlay : playType);
}

// Who comes on for a certain play says by it which play is to be called.
PlayCall Coach::GetForcedPlayTypeOnDeploy(Frame& f, const IUnit& unit) const {
  if (!isPlayingOffense) return {};
  switch (unit.GetRole(f)) {
    case ZarnPosition::ORunningBack:
      return IsInHandoffArea(f, *this, unit.GetDeployPosition(f)) ? PlayCall::For(PlayType::Run, unit) : PlayCall{};
    case ZarnPosition::OWideReceiver:
    case ZarnPosition::OTightEnd:
      return PlayCall::For(PlayType::Pass, unit);
    default:
      return {};
  }
}

void Coach::SetForcedPlayTypeOnDeploy(Frame& f, ZarnUnit& unit) {
  const ZarnGameData& data = f.GetGameData();
  if (data.currentState.gamePhase != GamePhase::PreSnap || !data.OnSnap() || IsKick(forcedPlay)) return;
  PlayCall call = GetForcedPlayTypeOnDeploy(f, UnitView(unit.Ref()));
  if (call.playType == PlayType::None) return;
  forcedPlay = playType = call.playType;
  playTargetUnit = unit.Ref();
  ShowPlayType(f, *this, playType);
}

void Coach::OnUserSelectPlayType(Frame& f, PlayType selected) {
  forcedPlay = selected;
  if (IsKick(selected)) ShowPlayType(f, *this, selected);
}

bool Coach::CanCalculateNextPlay(Frame& f) const {
  const ZarnGameData& data = f.GetGameData();
  return data.OnSnap() && isPlayingOffense && data.currentState.gamePhase < GamePhase::FieldGoalAttempt &&
         !data.GetBallRunnerCandidate(f);
}

// Measured from where the next play puts the ball, not from where a dropped pass lies.
bool Coach::IsCloseEnoughToKick(Frame& f) const {
  ZarnGameData& data = f.GetGameData();
  FP endLine = data.GetOpponentTeamGameData(team).GetEndZoneZPosition(f);
  FP rows = Abs(endLine - data.currentState.nextLoSZPosition) / f.Globals().playField->NodeSize;
  return rows <= data.matchData->kickMaxRowsDistance;
}

}  // namespace Kalvon::ZarnVorda
