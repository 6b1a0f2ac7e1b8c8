#include "sdk/commands/catalogue.h"

namespace Kalvon::SDK {

CommandTable EventCommands() { return {}; }

}  // namespace Kalvon::SDK
