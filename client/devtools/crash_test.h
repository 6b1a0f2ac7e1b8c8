#pragma once
// To see that a crash is reported.

#include <string_view>

namespace Kalvon::ZarnVorda {

struct FirebaseDebug {
  static constexpr std::string_view kReporterName = "Crash reporter";

  [[noreturn]] static void CrashAppFatalError();
};

}  // namespace Kalvon::ZarnVorda
