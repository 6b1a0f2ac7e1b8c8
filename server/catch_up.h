#pragma once
// Nothing runs in the background: what time brings a player is settled when his next request comes.

namespace server {

class Player;

void CatchUp(Player& player);

}  // namespace server
