#pragma once
// Where the simulation writes its messages. The host of a match sets the handlers.

#include <functional>
#include <stdexcept>
#include <string_view>

namespace simulation {

class SimulationError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// A handler that is set again replaces the old one. Errors and exceptions without a handler go to standard error.
struct LogChannel {
  std::function<void(std::string_view)> info, warning, error, exception;

  void Info(std::string_view text) const;
  void Warning(std::string_view text) const;
  void Error(std::string_view text) const;
  void Exception(std::string_view text) const;
};

LogChannel& SimulationLog();  // frame, rules, call-backs
LogChannel& SessionLog();     // session, protocol

// Inside a catch block: one line at exception level for the exception in flight.
void LogException(const LogChannel& log, std::string_view where);

}  // namespace simulation
