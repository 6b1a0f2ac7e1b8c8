#pragma once
// The words that the game adds to the tutorial's scripts, by what they act on.

#include <vector>

#include "sdk/tutorial/step_builder.h"

namespace Kalvon::ZarnVorda {

using StepBuilders = std::vector<SDK::DefaultStepBuilder>;

StepBuilders GameTutorialStepBuilders();  // the next four together

StepBuilders ScreenStepBuilders();  // ask a handler to show something
StepBuilders MatchStepBuilders();   // change the running match, or the setup of the next
StepBuilders WaitStepBuilders();    // wait for the match to get somewhere
StepBuilders GuidedStepBuilders();  // lead through a task of the menu

// No script can use these: "log", "SetTacklersFilter" and "SetIgnoreTargetsFilter".
StepBuilders UnregisteredStepBuilders();

}  // namespace Kalvon::ZarnVorda
