#pragma once
// What a program still has to do when its last frame is over.

#include <functional>

namespace Kalvon::SDK {
class Core;
}

namespace Kalvon::ZarnVorda {

// Whoever closes the game leaves his online match as by the menu. A crash, a lost link and a restart lead back into it.
void LeaveOnlineMatch(SDK::Core& core);

// Of the core, which has begun to end: it still cancels the player's search and sends the last of the log.
void AwaitShutdown();

// The matches of others would end with this program's server, so that whoever began first could spoil every defeat. The
// house opponent too needs it for his report of a match that this player has left.
void ServeOthers(const std::function<bool()>& isPlayedOn);

}  // namespace Kalvon::ZarnVorda
