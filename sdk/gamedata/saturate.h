#pragma once
// Amounts that grow too large stop at the limit, so that no sum turns a fortune into a debt.

#include <algorithm>
#include <cstdint>

namespace Kalvon::SDK {

constexpr std::int32_t Saturate(std::int64_t amount) {
  return static_cast<std::int32_t>(std::clamp<std::int64_t>(amount, INT32_MIN, INT32_MAX));
}

}  // namespace Kalvon::SDK
