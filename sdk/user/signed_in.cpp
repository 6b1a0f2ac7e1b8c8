/*
 * Reaches the core, its user and its game data by reference; a null pointer becomes a
 * runtime_error, and a missing core is reported before what hangs on it.
 */
#include "sdk/user/signed_in.h"

#include <stdexcept>

#include "sdk/core/core.h"

namespace Kalvon::SDK {
namespace {

template <class T>
T& Present(T* thing, const char* failure) {
  if (!thing) throw std::runtime_error(failure);
  return *thing;
}

}  // namespace

Core& RunningCore() { return Present(Core::Instance(), "No core instance"); }
User& SignedInUser() { return Present(RunningCore().User(), "No player is signed in"); }
const GameData& LoadedGameData() { return Present(RunningCore().GameData(), "No game data has been loaded"); }

}  // namespace Kalvon::SDK
