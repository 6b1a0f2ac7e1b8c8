/*
 * Turns script rows into steps. RegisterStepBuilder fills a map from command words to builders,
 * and BuildStep looks up each row's command there, so registration has to come first. The chosen
 * builder receives the row as a StepRow, whose accessors convert the numbered arguments.
 */
#include "sdk/tutorial/step_builder.h"

#include "sdk/gamedata/rows.h"
#include "sdk/tutorial/tutorial_step.h"

namespace Kalvon::SDK {
namespace {

std::string ArgumentKey(int index) { return fmt::format("arg{}", index); }

template <class T>
T ConvertedArgument(const Value& row, int index) {
  T value{};
  // An absent argument is not read at all, which leaves the initial 0 or false.
  if (row.Find(ArgumentKey(index))) Read(row, ArgumentKey(index), value);
  return value;
}

}  // namespace

const Value& StepRow::GetArgs(int index) const { return m_row[ArgumentKey(index)]; }

std::string StepRow::GetStringArg(int index, bool logError) const {
  std::optional<std::string> text = GetArgs(index).As<std::string>();
  // Absence is no error. With {"arg0": 5} the result is empty and, if logError is set, the
  // mismatch is logged.
  if (!text && !GetArgs(index).IsNone() && logError) {
    Logger::LogError("Couldn't cast object index [{}] to string in payload {}", index, base::WriteJson(m_row));
  }
  return text.value_or("");
}

std::int32_t StepRow::Integer(int index) const { return ConvertedArgument<std::int32_t>(m_row, index); }
bool StepRow::Bool(int index) const { return ConvertedArgument<bool>(m_row, index); }
bool StepRow::JsonBool(int index) const { return base::ObjectToBool(GetArgs(index)); }

void DefaultTutorialStepsBuilder::RegisterStepBuilder(DefaultStepBuilder builder) {
  // Copied first, because the builder is moved away below and the error message still needs the
  // word.
  std::string command = builder.command;
  if (!m_registeredInputs.emplace(command, std::move(builder)).second) {
    Logger::LogError("Error while registering step builder with command: {}", command);
  }
}

std::unique_ptr<TutorialStep> DefaultTutorialStepsBuilder::BuildStep(const Value& row) const {
  std::string command;
  Read(row, "command", command);
  auto builder = m_registeredInputs.find(command);
  if (builder == m_registeredInputs.end()) return nullptr;

  std::unique_ptr<TutorialStep> step = builder->second.createStep(StepRow(row));
  // A builder may decline a row; its null is passed on to the caller.
  if (step) step->SetTag(base::TextOf(row["ftue_tag"]));
  return step;
}

}  // namespace Kalvon::SDK
