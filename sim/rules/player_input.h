#pragma once
// What a player tells the match: the buttons of each tick, and now and then a command.

#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

void ProcessPlayerInput(Frame& f, User& user);
void ExecutePlayerCommand(Frame& f, User& user);

}  // namespace Kalvon::ZarnVorda
