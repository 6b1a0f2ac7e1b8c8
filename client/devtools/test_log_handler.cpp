/*
 * Passes log messages to the former handler with errors and exceptions turned into warnings, and
 * in batch mode also prints them in colour. LogException goes through LogFormat, so both paths get
 * the same treatment.
 */
#include "client/devtools/test_log_handler.h"

#include <fmt/color.h>

#include "platform/base/enum_names.h"
#include "platform/base/text.h"
#include "platform/engine/services/device.h"

namespace Kalvon::SDK::Tests {

void TestRunnerLogHandler::LogFormat(engine::LogKind kind, const engine::Object* context, const std::string& text) {
  using enum engine::LogKind;
  using enum fmt::terminal_color;
  const bool isFailure = kind == Error || kind == Exception;
  if (engine::Device::BatchMode()) {
    fmt::print(fmt::fg(isFailure ? bright_red : kind == Warning ? bright_yellow : bright_white), "{}\n", text);
  }
  if (!m_DefaultLogHandler) return;
  if (!isFailure && kind != Warning) return m_DefaultLogHandler->LogFormat(kind, context, text);

  const std::string tag = fmt::format("[{}]", base::NameOf(kind)), bold = "<b>" + tag + "</b>";
  // A text without the tag goes on unchanged, still as a warning.
  m_DefaultLogHandler->LogFormat(Warning, context,
                                 base::Replace(text, tag, isFailure ? "<color=red>" + bold + "</color>" : bold));
}

void TestRunnerLogHandler::LogException(const std::string& text, const engine::Object* context) {
  // The prefix is the tag that LogFormat looks for and makes bold and red.
  LogFormat(engine::LogKind::Exception, context, "[Exception] " + text);
}

}  // namespace Kalvon::SDK::Tests
