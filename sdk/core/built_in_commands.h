#pragma once
// The commands that every state has: help, version, state, back, shutdown, restart and the one that frees memory.

#include "sdk/core/command.h"

namespace Kalvon::SDK {

// Screens go back through it, so that they too are stopped by a state that may not be left.
class CommandBack : public CommandDef {
 public:
  bool Execute(CoreState& state);
};

CommandTable BuiltInCommands();

}  // namespace Kalvon::SDK
