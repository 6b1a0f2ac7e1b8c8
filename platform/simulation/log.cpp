/*
 * Passes each message to the handler of its level, and drops info and warnings that have none.
 */
#include "platform/simulation/log.h"

#include <fmt/core.h>

#include <cstdio>

#include "platform/base/failure.h"

namespace simulation {

void LogChannel::Info(std::string_view text) const {
  if (info) info(text);
}

void LogChannel::Warning(std::string_view text) const {
  if (warning) warning(text);
}

void LogChannel::Error(std::string_view text) const {
  if (error) return error(text);
  fmt::print(stderr, "{}\n", text);
}

void LogChannel::Exception(std::string_view text) const {
  if (exception) return exception(text);
  fmt::print(stderr, "{}\n", text);
}

LogChannel& SimulationLog() {
  // Made at first use, so code that runs during static initialization can log too. Handlers set
  // through the returned reference hold for every later caller.
  static LogChannel log;
  return log;
}

LogChannel& SessionLog() {
  static LogChannel log;
  return log;
}

void LogException(const LogChannel& log, std::string_view where) {
  log.Exception(fmt::format("{}: {}", where, base::TextOf(std::current_exception())));
}

}  // namespace simulation
