#pragma once
// The running game, for code that is only run during one: none is a bug. What may outlive it: sdk/social/signed_in.h.

namespace Kalvon::SDK {

class Core;
class User;
struct GameData;

Core& RunningCore();
User& SignedInUser();
const GameData& LoadedGameData();

}  // namespace Kalvon::SDK
