#include "sdk/commands/catalogue.h"

namespace Kalvon::SDK {

CommandTable RewardCommands() { return {}; }

}  // namespace Kalvon::SDK
