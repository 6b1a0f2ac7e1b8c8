#include "sdk/commands/catalogue.h"

namespace Kalvon::SDK {

CommandTable LeaderboardCommands() { return {}; }

}  // namespace Kalvon::SDK
