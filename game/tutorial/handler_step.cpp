/*
 * Makes readers for the arguments of tutorial steps: each function fixes an index and returns a
 * function that later takes the value from a row. Where a conversion can fail, Converted throws an
 * error naming the index and the expected kind.
 */
#include "game/tutorial/handler_step.h"

#include "platform/base/json_tools.h"

namespace Kalvon::ZarnVorda::StepArgument {
namespace {

template <class T>
T Converted(std::optional<T> value, int index, std::string_view kind) {
  if (!value) throw std::runtime_error(fmt::format("Argument {} of a tutorial step is no {}", index, kind));
  return *value;
}

}  // namespace

Reader<std::string> Text(int index) {
  return [index](const SDK::StepRow& row) { return row.Text(index); };
}

Reader<std::string> LoggedText(int index) {
  return [index](const SDK::StepRow& row) { return row.GetStringArg(index); };
}

Reader<std::int32_t> Integer(int index) {
  return [index](const SDK::StepRow& row) { return row.Integer(index); };
}

Reader<float> Real(int index) {
  return [index](const SDK::StepRow& row) -> float {
    const base::Value& value = row.GetArgs(index);
    // As<bool> gives an optional, so this asks whether the value is a truth value at all: false
    // goes to row.Bool just as true does. Anything else must convert to a number.
    return value.IsNone() || value.As<bool>() ? row.Bool(index) : Converted(base::ToFloat(value), index, "number");
  };
}

Reader<float> StrictNumber(int index) {
  // Has no detour for truth values or blanks, as Real has.
  return [index](const SDK::StepRow& row) { return Converted(row.GetArgs(index).As<float>(), index, "number"); };
}

Reader<bool> JsonBool(int index) {
  return [index](const SDK::StepRow& row) { return row.JsonBool(index); };
}

Reader<bool> StrictBool(int index) {
  return [index](const SDK::StepRow& row) { return Converted(row.GetArgs(index).As<bool>(), index, "truth value"); };
}

}  // namespace Kalvon::ZarnVorda::StepArgument
