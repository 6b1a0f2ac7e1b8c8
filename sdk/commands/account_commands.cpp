#include "sdk/commands/catalogue.h"

namespace Kalvon::SDK {

CommandTable AccountCommands() { return {}; }

}  // namespace Kalvon::SDK
