#pragma once
// A running match, as the host and the presentation see it.

#include "platform/simulation/game.h"
#include "sim/schema/frame.h"

extern template class simulation::GameOf<Kalvon::ZarnVorda::Frame>;  // compiled in frame.cpp

namespace Kalvon::ZarnVorda {

class MatchGame : public GameOf<Frame> {
 public:
  using GameOf::GameOf;
};

}  // namespace Kalvon::ZarnVorda
