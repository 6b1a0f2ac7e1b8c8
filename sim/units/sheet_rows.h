#pragma once
// How the sheets of cards, buffs and abilities are read: a row that cannot be used is left out, and the log tells why.

#include <fmt/format.h>

#include <exception>
#include <stdexcept>
#include <string_view>

#include "platform/base/json_tools.h"
#include "platform/base/logger.h"

namespace Kalvon::ZarnVorda {

template <class... A>
std::invalid_argument UnusableRow(fmt::format_string<A...> reason, A&&... arguments) {
  return std::invalid_argument(fmt::format(reason, std::forward<A>(arguments)...));
}

// A truth value, a text, or a whole number that fits T. Without it the row cannot be used.
template <class T>
T Required(const base::Value& row, std::string_view key) {
  std::optional<T> value = row[key].As<T>();
  if (!value) throw UnusableRow("Failed to get value from object current key: [{}]", key);
  return *std::move(value);
}

template <class Read>
void ForEachRow(const base::Value& titleData, std::string_view sheet, Read read) {
  base::Value rows;
  base::TryGetList(titleData, sheet, rows, base::EOnNotFound::LogError);
  int number = 0;
  for (const base::Value& row : rows.Items()) {
    ++number;
    try {
      read(row);
    } catch (const std::exception& failure) {
      base::Logger::LogError("{} (row {} of \"{}\")", failure.what(), number, sheet);
    }
  }
}

}  // namespace Kalvon::ZarnVorda
