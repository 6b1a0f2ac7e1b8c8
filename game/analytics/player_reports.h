#pragma once
// What the analytics service is told of the running core's player. Without a player or game data both are exceptions.

#include "game/analytics/app_facts.h"
#include "platform/services/measure.h"

namespace Kalvon::ZarnVorda {

void SetDiveHeaders(services::IAnalyticsClient& client);  // before every event
base::Value LaunchParameters(const AppFacts& facts, const std::optional<services::Attribution>& attribution);

}  // namespace Kalvon::ZarnVorda
