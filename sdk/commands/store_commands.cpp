#include "sdk/commands/catalogue.h"

namespace Kalvon::SDK {

CommandTable StoreCommands() { return {}; }

}  // namespace Kalvon::SDK
