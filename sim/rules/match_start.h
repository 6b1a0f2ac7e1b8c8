#pragma once
// How a match comes to be: its assets, teams and users first, and with the players' data everything else.

#include <span>

#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

struct RuntimePlayer;

void PrepareMatch(Frame& f);                                        // frame 0
void StartMatch(Frame& f, std::span<const RuntimePlayer> players);  // by user number

}  // namespace Kalvon::ZarnVorda
