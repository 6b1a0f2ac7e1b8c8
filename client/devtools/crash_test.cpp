/*
 * Records a test error and then crashes the program on purpose.
 */
#include "client/devtools/crash_test.h"

#include "client/app/core/app_core.h"
#include "platform/engine/services/links.h"
#include "platform/services/device.h"
#include "platform/services/services.h"

namespace Kalvon::ZarnVorda {

void FirebaseDebug::CrashAppFatalError() {
  UnityCore::Services().CrashReports().RecordError(fmt::format("{} Test Exception!", kReporterName));
  // Before the crash, after which nothing more could be written.
  Logger::Flush();
  engine::ForceCrash();
}

}  // namespace Kalvon::ZarnVorda
