#include "sdk/commands/catalogue.h"

namespace Kalvon::SDK {

CommandTable ReplayCommands() { return {}; }

}  // namespace Kalvon::SDK
