#pragma once
// Points in time as the data carries them: milliseconds since 1970-01-01 00:00 UTC.

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "platform/base/date_time.h"

namespace Kalvon::SDK {

using UnixMs = std::int64_t;

using base::ToDateString;
using base::ToTimeText;

// None for a text that is no date.
inline std::optional<UnixMs> ToUnixMsOrNull(std::string_view text) {
  const std::optional<base::DateTime> date = base::ToDatimeOrNull(text, true);
  return date ? std::optional(date->milliseconds) : std::nullopt;
}

// The times that offers and unlocks are measured with.
class PlayerClock {
 public:
  virtual ~PlayerClock() = default;
  virtual UnixMs ServerTime() const = 0;
  virtual std::int64_t TimeWarp() const = 0;  // a developer's shift of this player's clock, milliseconds

  // Only a shift into the future counts.
  UnixMs Now() const { return ServerTime() + Warp(); }
  std::int64_t Warp() const { return TimeWarp() > 0 ? TimeWarp() : 0; }
};

}  // namespace Kalvon::SDK
