#pragma once
// The claim of an event's step. The events service claims through it; the other commands of its table are text only.

#include "sdk/core/command.h"
#include "sdk/liveops/events/events.h"

namespace Kalvon::SDK {

class CommandClaimStep : public CommandDef {
 public:
  base::Task<EventRewardsResult> Execute(std::string eventId, std::int32_t stepIndex);  // steps count from 1
};

}  // namespace Kalvon::SDK
