#pragma once
// The system that starts the match, lets the players act, runs the clock and ends the match.

#include "sim/schema/systems.h"

namespace Kalvon::ZarnVorda {

class KalvonGameSystem : public MatchSystem {
 public:
  void OnInit(Frame& f) override;
  void OnPlayerData(Frame& f, std::int32_t player) override;  // the last one starts the match
  void Update(Frame& f) override;
  void GameDataCurrentStateChange(Frame& f) override;
};

}  // namespace Kalvon::ZarnVorda
