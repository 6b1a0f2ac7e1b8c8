#include "sdk/commands/catalogue.h"

namespace Kalvon::SDK {

CommandTable ClanQueryCommands() { return {}; }

}  // namespace Kalvon::SDK
