#pragma once
// Points in time as the data carries them: milliseconds since 1970-01-01 00:00 UTC.

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Kalvon::SDK {

using UnixMs = std::int64_t;

// "2024-01-02", "2024-01-02T09:00:00Z", "2024-01-02 09:00+02:00". Without an offset the time is this device's.
std::optional<UnixMs> ParseDate(std::string_view text);

// "HH:mm:ss" for a length of time; it starts again after a day, and nothing is left below 0.
std::string ToTimeText(std::int64_t milliseconds);

// Its largest unit only: "1d", "3h", "59min", "4s"; empty below a second.
std::string ToDateString(std::int64_t milliseconds);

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
