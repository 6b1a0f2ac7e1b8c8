#include "sim/rules/late_update_system.h"

#include "sim/schema/frame.h"
#include "sim/units/play_field.h"

namespace Kalvon::ZarnVorda {

void LateUpdateSystem::Update(Frame& f) {
  const Globals& globals = f.Globals();
  ZarnGameData* gameData = f.GetGameDataInstance();
  if (!globals.matchStarted || globals.matchFinished || !gameData || !gameData->canUpdateSystems || f.IsMatchPaused()) {
    return;
  }

  const FPVector2 min = globals.playField->GetMin(f);
  const FPVector2 max = globals.playField->GetMax(f);
  for (ZarnUnit& unit : f.All<ZarnUnit>()) {
    FPVector3& position = unit.transform.position;
    position.x = Clamp(position.x, min.x, max.x);
    position.z = Clamp(position.z, min.y, max.y);
    unit.LateUpdate(f);
  }
  if (Ball* ball = gameData->GetBall(f)) ball->Update(f);
}

}  // namespace Kalvon::ZarnVorda
