#pragma once
// The quarterback thinks aloud in the match's log: "[QB AI] : ...", details behind tabs.
// While the log is off nothing is composed.

#include <fmt/format.h>

#include "platform/base/enum_names.h"
#include "platform/simulation/vectors.h"
#include "sim/rules/match_log.h"

namespace Kalvon::ZarnVorda {

namespace detail {

template <class T>
decltype(auto) AsText(const T& value) {
  if constexpr (std::is_enum_v<T>) {
    return base::NameOf(value);
  } else if constexpr (requires { simulation::ToString(value); }) {
    return simulation::ToString(value);
  } else {
    return (value);
  }
}
template <class T>
using Text = decltype(AsText(std::declval<const T&>()));

}  // namespace detail

template <class... T>
void QuarterbackLogging(Frame& f, fmt::format_string<detail::Text<T>...> message, const T&... values) {
  if (IsLoggingEnabled(f)) Helpers::Log(f, fmt::format(message, detail::AsText(values)...));
}

}  // namespace Kalvon::ZarnVorda
