#pragma once
// The claim of a season's reward. The other commands of its table print the division, and exist as text only.

#include "sdk/backend/request_types.h"
#include "sdk/core/command.h"

namespace Kalvon::SDK {

struct DivisionRewardsNotification;

class CommandClaimDivisionRewards : public CommandDef {
 public:
  // The notification is left for the caller to clear.
  base::Task<CloudScriptResult> Execute(std::shared_ptr<DivisionRewardsNotification> notification);
};

}  // namespace Kalvon::SDK
