#pragma once
// Before a player moves to another account he is signed in to it and sees what it has. The game is still his own then:
// its requests are refused, whatever runs by itself waits, and the other player's profile is not taken up.

namespace Kalvon::SDK {

class User;

bool LooksIntoOtherAccount(const User& player);

}  // namespace Kalvon::SDK
