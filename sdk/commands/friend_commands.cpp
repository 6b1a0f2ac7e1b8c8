#include "sdk/commands/catalogue.h"

namespace Kalvon::SDK {

CommandTable FriendCommands() { return {}; }

}  // namespace Kalvon::SDK
