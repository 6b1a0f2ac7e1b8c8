/*
 * Parses JSON text into a map and converts time spans between milliseconds and seconds.
 */
#include "client/ui/common/json_forms.h"

#include <cmath>

#include "platform/base/json.h"
#include "platform/base/logger.h"

namespace Kalvon::ZarnVorda {

bool JsonToolsExt::TryDeserializeDictionary(std::string_view json, base::Value& outDict) {
  const std::optional<base::Value> parsed = base::ParseJson(json, base::JsonRules::Lenient);
  const bool isDictionary = parsed && parsed->IsMap();
  // The output is replaced on failure too, so no earlier content survives.
  outDict = isDictionary ? *parsed : base::Value::Map();
  if (!isDictionary) base::Logger::LogError("The text is no JSON object");
  return isDictionary;
}

base::Value TimeSpanFloatSeconds::WriteJson(std::int64_t milliseconds) { return milliseconds / 1000.0; }

std::int64_t TimeSpanFloatSeconds::ReadJson(const base::Value& seconds) {
  // Rounding keeps a product such as 1000.9999 from being cut to 1000; a value that is not a
  // number reads as 0.
  return std::llround(seconds.As<double>().value_or(0) * 1000);
}

}  // namespace Kalvon::ZarnVorda
