#pragma once
// Before a player moves to another account he is signed in to it and sees what it has. The game is still his own then:
// whatever it asked of the backend by itself would be done to the other player, and bring his profile.

namespace Kalvon::SDK {

class User;

bool LooksIntoOtherAccount(const User& player);

}  // namespace Kalvon::SDK
