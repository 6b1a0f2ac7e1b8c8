#pragma once
// The only code that changes what a player owns. What gives something tells it as items: currencies, cards, and chests
// that went into a slot.

#include "server/player.h"

namespace server {

using Items = std::vector<SDK::Item>;

std::int64_t Balance(const Player& player, std::string_view currency);
void Pay(Player& player, std::string_view currency, std::int64_t amount);  // refuses with 402

// "currency", "card", "chest" (opened at once when no slot is free) or "bundle".
Items Give(Player& player, std::string_view type, const std::string& id, std::int64_t quantity);
Items OpenBundle(Player& player, const std::string& bundle);
Items OpenChest(Player& player, const std::string& chest, std::int32_t stadium);
void TakeCopies(Player& player, std::string_view card, std::int64_t copies);  // spare ones, which he must have

void AddExperience(Player& player, std::int64_t amount);
void SetRating(Player& player, std::int64_t rating);

// True the first time only. It guards every reward that is given once.
bool Once(Player& player, const std::string& key);

void Append(Items& items, const Items& more);
Value ToList(const Items& items);  // [{"type", "id", "amount"}], equal ones added up

}  // namespace server
