#pragma once
// From a row of the table "tutorialSteps" to a step: the row's "command" chooses the builder, "arg0", "arg1" and so on
// are the step's arguments.
//
//   builders.push_back(BuilderOf<WaitButtonStep>("WaitButton"));

#include <concepts>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>

#include "platform/base/text.h"
#include "platform/base/value.h"

namespace Kalvon::SDK {

class TutorialStep;

// The arguments of a row. A text that is not the number or truth value asked for is an exception, which fails start-up.
class StepRow {
 public:
  explicit StepRow(base::Value row) : m_row(std::move(row)) {}

  const base::Value& GetArgs(int index) const;                      // none when it is absent
  std::string GetStringArg(int index, bool logError = true) const;  // empty when it is absent or no text
  std::string Text(int index) const { return GetStringArg(index, false); }
  std::int32_t Integer(int index) const;  // absent: 0; a fraction is rounded, a half to the even number
  bool Bool(int index) const;             // absent: false; a number: true unless it is 0
  bool JsonBool(int index) const;         // absent or a number: false, and an error in the log

 private:
  base::Value m_row;
};

struct DefaultStepBuilder {
  std::string command;
  std::function<std::unique_ptr<TutorialStep>(const StepRow&)> createStep;  // may give none
};

template <class Step>
DefaultStepBuilder BuilderOf(std::string command) {
  return {std::move(command), []([[maybe_unused]] const StepRow& row) -> std::unique_ptr<TutorialStep> {
            if constexpr (std::constructible_from<Step, const StepRow&>) {
              return std::make_unique<Step>(row);
            } else {
              return std::make_unique<Step>();
            }
          }};
}

// The builders by their words, in any case. The first one that is registered for a word keeps it.
class DefaultTutorialStepsBuilder {
 public:
  void RegisterStepBuilder(DefaultStepBuilder builder);
  std::unique_ptr<TutorialStep> BuildStep(const base::Value& row) const;  // none for an unknown word

 private:
  std::map<std::string, DefaultStepBuilder, base::LessIgnoringCase> m_registeredInputs;
};

}  // namespace Kalvon::SDK
