/*
 * Joins random 16-bit groups into an id, drawn from Chance instead of the system's generator while
 * a RepeatableRun exists. Fixed bits make the third part 4xxx and let the fourth start with 8 to
 * b.
 */
#include "platform/base/random_id.h"

#include <fmt/core.h>

#include <random>

#include "platform/base/chance.h"

namespace base {

std::string NewRandomId() {
  std::random_device random;  // the system's generator, safe for secrets
  auto bits = [&](std::uint32_t mask = 0xFFFF) { return (RepeatableRun::Exists() ? Chance{}() : random()) & mask; };
  return fmt::format("{:04x}{:04x}-{:04x}-{:04x}-{:04x}-{:04x}{:04x}{:04x}", bits(), bits(), bits(),
                     0x4000 | bits(0xFFF), 0x8000 | bits(0x3FFF), bits(), bits(), bits());
}

}  // namespace base
