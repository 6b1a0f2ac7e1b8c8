#pragma once
// What the player reads when something has failed.

#include <string>
#include <string_view>

namespace Kalvon::ZarnVorda {

std::string DefaultErrorText();
void TellDefaultError();  // in the response popup

// The server and the SDK give their reasons as English sentences, and each may be its own term. For an empty one, and
// for one that only developers understand, the player gets the default text.
std::string TextOfFailure(std::string_view sentence);

}  // namespace Kalvon::ZarnVorda
