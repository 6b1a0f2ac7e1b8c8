/*
 * Reads single arguments out of a list of data values by position and turns them into the
 * simulation's types, with a zero, false or empty result for what is absent or of another kind.
 */
#include "sim/units/args_parser.h"

#include "platform/base/json_tools.h"
#include "platform/simulation/log.h"

namespace Kalvon::ZarnVorda::ArgsParser {
namespace {

template <class T>
T Read(std::size_t index, std::span<const base::Value> args, std::string_view error) {
  // An absent argument gives T{} without a log entry, while a present one that does not convert
  // logs the error below.
  if (index >= args.size()) return {};
  std::optional<T> value;
  if constexpr (std::same_as<T, bool>) {
    value = args[index].As<bool>();
  } else {
    value = base::IntOf(args[index]);
  }
  if (!value) SimulationLog().Error(error);
  return value.value_or(T{});
}

}  // namespace

std::int32_t GetIntValue(std::size_t index, std::span<const base::Value> args) {
  return Read<std::int32_t>(index, args, "Error on parse int arg");
}

FP GetFPValue(std::int32_t divisor, std::size_t index, std::span<const base::Value> args) {
  // Data hold whole numbers, so 150 with a divisor of 100 becomes 1.5; the divisor must not be 0.
  return FP(Read<std::int32_t>(index, args, "Error on parse FP arg")) / divisor;
}

std::string GetStringValue(std::size_t index, std::span<const base::Value> args) {
  return index < args.size() ? args[index].As<std::string>().value_or("") : "";
}

bool GetBoolValue(std::size_t index, std::span<const base::Value> args) {
  return Read<bool>(index, args, "Error on parse bool arg");
}

std::vector<base::Value> GetClassArguments(const base::Value& argsData) {
  std::vector<base::Value> values;
  for (const auto& [name, value] : argsData.Entries()) values.push_back(value);
  return values;
}

}  // namespace Kalvon::ZarnVorda::ArgsParser
