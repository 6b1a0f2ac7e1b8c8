#pragma once
// The one small dialog that stands for what a phone's own services would show: a sign-in, help, a review, a clip.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

// Over everything else. There is a text field when there is a proposal. None: cancelled, or gone with its scene.
Task<std::optional<std::string>> AskInDialog(std::string title, std::string text, std::string proposal);

Task<> TellInDialog(std::string title, std::string text);  // with nothing to choose

}  // namespace Kalvon::ZarnVorda
