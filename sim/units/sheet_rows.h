#pragma once
// How the sheets of buffs and abilities are read: a row that cannot be used is left out, and the log tells why.

#include <fmt/format.h>

#include <exception>
#include <stdexcept>
#include <string_view>

#include "platform/base/json_tools.h"
#include "platform/base/logger.h"
#include "platform/simulation/fixed_point.h"
#include "sim/schema/forward.h"
#include "sim/schema/named_asset.h"

namespace Kalvon::ZarnVorda {

template <class... A>
std::invalid_argument UnusableRow(fmt::format_string<A...> reason, A&&... arguments) {
  return std::invalid_argument(fmt::format(reason, std::forward<A>(arguments)...));
}

// Without it the row cannot be used.
inline std::string RequiredText(const base::Value& row, std::string_view key) {
  std::optional<std::string> text = row[key].As<std::string>();
  if (!text) throw UnusableRow("Failed to get value from object current key: [{}]", key);
  return *std::move(text);
}

// A missing one is an error in the log, and 0.
inline FP HundredthsOf(const base::Value& row, std::string_view key) {
  std::int32_t hundredths = 0;
  base::TryGetInt(row, key, hundredths, base::EOnNotFound::LogError);
  return FP(hundredths) / 100;
}

// The rules find it by this name during a match, and have only so much room to write it.
inline std::string GuidOfRow(std::string_view prefix, std::string_view id) {
  if (prefix.size() + id.size() > LongestAssetName) throw UnusableRow("The id {} is too long", id);
  return fmt::format("{}{}", prefix, id);
}

template <class Read>
void ForEachGoodRow(const base::Value& titleData, std::string_view sheet, Read read) {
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
