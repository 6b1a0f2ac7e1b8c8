#include "sdk/commands/catalogue.h"

namespace Kalvon::SDK {

CommandTable DivisionCommands() { return {}; }

}  // namespace Kalvon::SDK
