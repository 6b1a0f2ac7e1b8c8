/*
 * Writes an object's entries as lines of the form "[name] = text", after MaskValues has dealt with
 * Authorization.
 */
#include "platform/base/property_logger.h"

#include "platform/base/dictionary_tools.h"
#include "platform/base/json_tools.h"

namespace base {

std::string GetObjectProperties(const Value& object) {
  std::string lines;
  Value shown = MaskValues(object, {"Authorization"});
  for (const auto& [name, value] : shown.Entries()) lines += fmt::format("[{}] = {}\n", name, TextOf(value));
  return lines;
}

}  // namespace base
