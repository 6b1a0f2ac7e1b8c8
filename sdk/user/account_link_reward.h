#pragma once
// The answer to the request for the reward that a secured account gets.

#include "sdk/gamedata/items.h"

namespace Kalvon::SDK {

struct ResolveAccountLinkRewardResult {
  bool success = false;
  std::string error;
  ItemCollection rewards;

  // The payload may be none; one without "success" is an exception.
  explicit ResolveAccountLinkRewardResult(const Value& payload);
};

}  // namespace Kalvon::SDK
