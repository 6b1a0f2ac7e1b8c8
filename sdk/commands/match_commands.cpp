#include "sdk/commands/catalogue.h"

namespace Kalvon::SDK {

CommandTable MatchCommands() { return {}; }

}  // namespace Kalvon::SDK
