#pragma once
// What a tackle does to the two units, and what the match remembers of the tackles of a play.

#include <cstdint>

#include "platform/simulation/entity.h"
#include "sim/schema/enumerations.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

struct UnitTackle {
  bool canBeTackled;
  using Fields = FieldList<&UnitTackle::canBeTackled>;

  void Init() { canBeTackled = true; }
  static void Tackle(Frame& f, ZarnUnit& tackler, ZarnUnit& target, TackleInteractionType type);
  static void TackleAvoided(Frame& f, ZarnUnit& unit, const ZarnUnit& pushedBy);
};

struct TacklerController : EntityOf<TacklerController, 53, 1> {
  std::uint8_t state;
  std::uint8_t tackleAttemptsThisPlay;  // that the ball runner has broken
  FP struggleTime;                      // seconds left
  using Fields = FieldList<&TacklerController::state, &TacklerController::tackleAttemptsThisPlay,
                           &TacklerController::struggleTime>;
};

}  // namespace Kalvon::ZarnVorda
