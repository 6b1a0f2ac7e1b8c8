#pragma once
// What a program still has to do when its last frame is over.

#include <functional>

namespace Kalvon::ZarnVorda {

// Of the core, which has begun to end: it still cancels the player's search and sends the last of the log.
void AwaitShutdown();

// The matches of others would end with this program's server, so that whoever began first could spoil every defeat.
void ServeOthers(const std::function<bool()>& isPlayedOn);

}  // namespace Kalvon::ZarnVorda
