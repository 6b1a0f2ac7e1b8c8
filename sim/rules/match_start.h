#pragma once
// How a match comes to be: its assets, teams and users first, and with the players' data everything else.

#include <span>

#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

struct RuntimePlayer;

void PrepareMatch(Frame& f);  // frame 0
// Online a deck holds real cards only, each once, at no higher level than the match type's. Every device asks this
// about every player, so that all come to the same verdict.
bool MayPlayWith(Frame& f, const RuntimePlayer& player);

void StartMatch(Frame& f, std::span<const RuntimePlayer> players);  // by user number

}  // namespace Kalvon::ZarnVorda
