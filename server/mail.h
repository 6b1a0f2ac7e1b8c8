#pragma once
// What the server tells a player: badges, which his app fetches until it removes them, and the messages of his inbox.
// Other players can fill both, so storage.cpp keeps the newest of them.

#include "server/call.h"

namespace server {

// The same type and payload is there once at most. House players get neither badges nor mail.
void Badge(World& world, const std::string& player, const std::string& type, const Value& payload);

// With its badge. Gives the id of the message.
std::string Mail(World& world, const std::string& player, const std::string& type, const Value& payload);

// "type", "payload" and "claimed" of one of his messages; none when he has no such message.
Value FindMail(Player& player, const std::string& id);
void MarkMailClaimed(Player& player, const std::string& id);
void DeleteMail(Player& player, const std::string& id);

NamedRequests MailRequests();

}  // namespace server
