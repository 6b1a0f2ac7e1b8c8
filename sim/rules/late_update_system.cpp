#include "sim/rules/late_update_system.h"

#include "sim/schema/frame.h"
#include "sim/units/play_field.h"

namespace Kalvon::ZarnVorda {

void LateUpdateSystem::Update(Frame& f) {
  if (!f.CanUpdateSystems() || f.IsMatchPaused()) return;

  const PlayField& field = *f.Globals().playField;
  const FPVector2 min = field.GetMin(f), max = field.GetMax(f);
  for (ZarnUnit& unit : f.All<ZarnUnit>()) {
    FPVector3& position = unit.transform.position;
    position.x = Clamp(position.x, min.x, max.x);
    position.z = Clamp(position.z, min.y, max.y);
    unit.LateUpdate(f);
  }
  if (Ball* ball = f.GetGameData().GetBall(f)) ball->Update(f);
}

}  // namespace Kalvon::ZarnVorda
