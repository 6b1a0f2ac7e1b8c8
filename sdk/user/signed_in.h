#pragma once
// For records that are made anywhere and yet ask about the running game. Having none is an exception.

namespace Kalvon::SDK {

class Core;
class User;
struct GameData;

Core& RunningCore();
User& SignedInUser();
const GameData& LoadedGameData();

}  // namespace Kalvon::SDK
