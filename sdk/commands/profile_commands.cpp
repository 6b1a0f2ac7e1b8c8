#include "sdk/commands/catalogue.h"

namespace Kalvon::SDK {

CommandTable ProfileCommands() { return {}; }

}  // namespace Kalvon::SDK
