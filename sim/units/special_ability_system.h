#pragma once
// Runs the units' special abilities, and remembers until then what has happened in the tick.

#include "sim/schema/systems.h"

namespace Kalvon::ZarnVorda {

class SpecialAbilitySystem : public MatchSystem {
 public:
  void Update(Frame& f) override;

  void OnUnitDeploy(Frame& f, ZarnUnit& unit) override;
  void StartPlay(Frame& f, GamePhase phase) override;
  void OnPassThrown(Frame& f, ZarnUnit& quarterback, ZarnUnit& target) override;
  void OnTransferComplete(Frame& f, ZarnUnit* unit, TransferType type, ZarnUnit* interceptedUnit) override;
  void OnBrokenTackle(Frame& f, ZarnUnit* tackler, ZarnUnit& tackled) override;
};

}  // namespace Kalvon::ZarnVorda
