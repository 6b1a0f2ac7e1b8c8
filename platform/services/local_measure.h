#pragma once
// Analytics, attribution and crash reports as lines of the log files.

#include "platform/services/device.h"
#include "platform/services/measure.h"

namespace services {

class LogFiles;

std::unique_ptr<IAnalyticsClient> MakeAnalyticsClient(LogFiles& logs);
std::unique_ptr<IAttributionClient> MakeAttributionClient(LogFiles& logs);
std::unique_ptr<ICrashReporter> MakeCrashReporter(LogFiles& logs);

}  // namespace services
