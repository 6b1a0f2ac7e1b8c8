#include "sdk/commands/catalogue.h"

namespace Kalvon::SDK {

CommandTable DeckCommands() { return {}; }

}  // namespace Kalvon::SDK
