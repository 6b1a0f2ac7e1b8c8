#pragma once
// The steps that any game can script: popups, highlights, waits, checkpoints, a match, and the offline first run.

#include <vector>

#include "sdk/tutorial/step_builder.h"

namespace Kalvon::SDK {

std::vector<DefaultStepBuilder> SdkTutorialStepBuilders();

}  // namespace Kalvon::SDK
