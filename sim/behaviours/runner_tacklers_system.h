#pragma once
// Decides in every tick what happens between whoever has the ball and the defenders who are after him: sacks, jukes,
// dodges, struggles, fumbles and take-downs.

#include "sim/schema/systems.h"

namespace Kalvon::ZarnVorda {

class RunnerTacklersSystem : public MatchSystem {
 public:
  void OnInit(Frame& f) override;
  void Update(Frame& f) override;
  void OnStopPlay(Frame& f, StopPlayType stopType) override;
};

}  // namespace Kalvon::ZarnVorda
