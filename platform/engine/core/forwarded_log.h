#pragma once
// A program may pass the engine's log on to the program's own. Whoever reads both knows the copies by their context.

namespace engine {

inline constexpr const char* kForwardedLogContext = "engine";

}  // namespace engine
