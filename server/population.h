#pragma once
// The house players and clans of a new database, so that leaderboards, divisions and the clan search are not empty.
// Every installation gets the same ones.

namespace server {

struct World;

void Populate(World& world);

}  // namespace server
