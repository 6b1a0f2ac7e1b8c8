#pragma once
// The match's random numbers. The generator is part of the frame, and every draw is part of the rules: one draw more
// or fewer changes the rest of the match.

#include "platform/simulation/field_list.h"
#include "platform/simulation/fixed_point.h"

namespace simulation {

struct RandomGenerator {
  std::uint64_t state;
  using Fields = FieldList<&RandomGenerator::state>;

  std::uint64_t Draw();
  FP Next();                                                         // 0 <= r < 1
  FP NextFP(FP minimum, FP maximum);                                 // always one draw
  std::int32_t NextInt(std::int32_t minimum, std::int32_t maximum);  // below maximum; no draw for equal bounds
};

}  // namespace simulation
