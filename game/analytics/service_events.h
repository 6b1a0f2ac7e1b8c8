#pragma once
// The events that the analytics service knows by name, made from the body of one of the SDK's records.

#include "game/analytics/app_facts.h"
#include "platform/services/measure.h"
#include "sdk/analytics/event_tags.h"

namespace Kalvon::ZarnVorda {

inline bool LogDiveBodyData = false;  // a developer's switch: every payload goes to the log too

// None, one or two, as the tag has them. A purchase in a store that is not shown any more is an exception.
void RecordServiceEvents(services::IAnalyticsClient& client, SDK::Analytics::EventTag tag, const base::Value& body,
                         const AppFacts& facts);

}  // namespace Kalvon::ZarnVorda
