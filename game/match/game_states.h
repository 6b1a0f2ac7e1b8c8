#pragma once
// The game's own app states, in place of the SDK's.

#include "sdk/core/menu_state.h"
#include "sdk/match/match_states.h"

namespace Kalvon::ZarnVorda {

class ZarnMenuState : public SDK::MenuState {
 public:
  using MenuState::MenuState;

  std::string DefaultMatchType() const override { return "localTraining"; }
};

// These two end a local match with the next tick. Online the rules ignore them.
class ForceWinDef : public SDK::CommandDef {
 public:
  void Execute();
};

class ForceLoseDef : public SDK::CommandDef {
 public:
  void Execute();
};

class ZarnMatchGameState : public SDK::MatchGameState {
 public:
  explicit ZarnMatchGameState(SDK::Core& core);
};

}  // namespace Kalvon::ZarnVorda
