#pragma once
// The match's own log: silent unless the match configuration switches it on.

#include <string_view>

#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

bool IsLoggingEnabled(Frame& f);  // ask it before composing a long text

namespace Helpers {
void Log(Frame& f, std::string_view message);
void LogWarning(Frame& f, std::string_view message);
void LogError(Frame& f, std::string_view message);
}  // namespace Helpers

namespace QLOG {  // always written, with the frame's number in front
void Log(Frame& f, std::string_view text);
void LogWarning(Frame& f, std::string_view text);
}  // namespace QLOG

}  // namespace Kalvon::ZarnVorda
