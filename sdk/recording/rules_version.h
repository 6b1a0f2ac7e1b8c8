#pragma once
// Which rules the matches of this program follow. The build makes it from the simulation's sources, so that no changed
// rule plays an older recording, or meets a player who has another one.

namespace Kalvon::SDK {

extern const char RulesVersion[];

}  // namespace Kalvon::SDK
