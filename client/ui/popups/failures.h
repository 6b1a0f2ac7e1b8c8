#pragma once
// What the player reads when something has failed.

#include <string>
#include <string_view>

namespace Kalvon::ZarnVorda {

std::string DefaultErrorText();
void TellDefaultError();  // in the response popup

// The server and the SDK give their reasons as English sentences, and each is its own term in the other languages. For
// one that the player's language lacks he gets the default text.
std::string TextOfFailure(std::string_view sentence);

}  // namespace Kalvon::ZarnVorda
