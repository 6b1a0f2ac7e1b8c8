#include "sim/rules/late_update_system.h"

#include "sim/schema/frame.h"
#include "sim/units/play_field.h"

namespace Kalvon::ZarnVorda {
namespace {

// Who runs against the border takes no step: otherwise he would be seen running on the spot.
void KeepInside(FP& place, FP& step, FP min, FP max) {
  const FP inside = Clamp(place, min, max);
  if (place != inside) step = 0;
  place = inside;
}

}  // namespace

void LateUpdateSystem::Update(Frame& f) {
  if (!f.CanUpdateSystems() || f.IsMatchPaused()) return;

  const PlayField& field = *f.Globals().playField;
  const FPVector2 min = field.GetMin(f), max = field.GetMax(f);
  for (ZarnUnit& unit : f.All<ZarnUnit>()) {
    KeepInside(unit.transform.position.x, unit.movement.translation.x, min.x, max.x);
    KeepInside(unit.transform.position.z, unit.movement.translation.y, min.y, max.y);
    unit.LateUpdate(f);
  }
  if (Ball* ball = f.GetGameData().GetBall(f)) ball->Update(f);
}

}  // namespace Kalvon::ZarnVorda
