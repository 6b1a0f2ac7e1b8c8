#pragma once
// What two players send in one tick, when only one of them has done something.

#include "sim/schema/input.h"

namespace Kalvon::ZarnVorda {

inline InputSet TurnOf(int player, TickInput turn) {
  InputSet set;
  set.inputs.resize(2);
  turn.playerIndex = player;
  set.inputs[static_cast<std::size_t>(player)] = std::move(turn);
  return set;
}

template <class C>
InputSet CommandOf(int player, const C& command) {
  TickInput turn;
  turn.rpc = EncodeCommand<Command>(command);
  turn.flags = CommandInput;
  return TurnOf(player, std::move(turn));
}

}  // namespace Kalvon::ZarnVorda
