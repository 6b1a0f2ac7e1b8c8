#pragma once
// Who has won a match: one rule for the server, the result and the history.

#include <algorithm>
#include <cstdint>
#include <string_view>

#include "sdk/gamedata/saturate.h"

namespace Kalvon::SDK {

// Above 0 for a victory, below 0 for a defeat. Whoever has left for good, mostly nobody, has lost whatever the score.
constexpr std::int32_t WinningMargin(std::int32_t own, std::int32_t others, std::string_view leaver, bool isOwnLeaver) {
  const std::int32_t margin = Saturate(std::int64_t{own} - others);
  if (leaver.empty()) return margin;
  return isOwnLeaver ? std::min(margin, -1) : std::max(margin, 1);
}

}  // namespace Kalvon::SDK
