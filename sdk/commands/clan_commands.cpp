#include "sdk/commands/catalogue.h"

namespace Kalvon::SDK {

CommandTable ClanCommands() { return {}; }

}  // namespace Kalvon::SDK
