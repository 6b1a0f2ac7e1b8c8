#pragma once
// All positions of the game.

#include <memory>
#include <string_view>
#include <vector>

#include "platform/simulation/assets.h"

namespace Kalvon::ZarnVorda {

// One of each, under the name of its class: a card's archetype names the position that its unit plays.
std::vector<std::shared_ptr<simulation::Asset>> CreatePositions();

bool IsPositionName(std::string_view name);

}  // namespace Kalvon::ZarnVorda
