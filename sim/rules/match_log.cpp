/*
 * Hands messages to the simulation's log in two ways. Helpers asks the match configuration at
 * every call, while QLOG asks nothing and marks the frame, as in "[F:120] text".
 */
#include "sim/rules/match_log.h"

#include <fmt/format.h>

#include "platform/simulation/log.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {

bool IsLoggingEnabled(Frame& f) {
  // StartMatch creates the configuration; until then there may be none, and Helpers drops its
  // messages.
  const DebugConfig* config = f.GetDebugConfig();
  return config && config->fields.enableLogging;
}

void Helpers::Log(Frame& f, std::string_view message) {
  if (IsLoggingEnabled(f)) SimulationLog().Info(message);
}
void Helpers::LogWarning(Frame& f, std::string_view message) {
  if (IsLoggingEnabled(f)) SimulationLog().Warning(message);
}
void Helpers::LogError(Frame& f, std::string_view message) {
  if (IsLoggingEnabled(f)) SimulationLog().Error(message);
}

void QLOG::Log(Frame& f, std::string_view text) { SimulationLog().Info(fmt::format("[F:{}] {}", f.Number(), text)); }
void QLOG::LogWarning(Frame& f, std::string_view text) {
  SimulationLog().Warning(fmt::format("[F:{}] {}", f.Number(), text));
}

}  // namespace Kalvon::ZarnVorda
