#include "sdk/commands/catalogue.h"

namespace Kalvon::SDK {

CommandTable InboxCommands() { return {}; }

}  // namespace Kalvon::SDK
