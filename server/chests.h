#pragma once
// The chests in a player's slots: timed ones that he unlocks one at a time, the free one that always unlocks, and the
// score chest that matches fill.

#include "server/call.h"

namespace server {

bool HoldsChest(const Value& slot);  // an empty slot is {}
const SDK::ChestDefinition& DefinitionOfChest(const Player& player, std::string_view id);

// A timed chest, into the lowest free slot. False when there is none.
bool PutIntoFreeSlot(Player& player, const std::string& id);
void RefillFreeChest(Player& player);
void AddScorePoints(Player& player, std::int64_t points);

// The client reads a locked chest's duration and price from times that begin now.
void ShowFullTimeIfLocked(const Value& slot, std::int64_t now);

NamedRequests ChestRequests();

}  // namespace server
