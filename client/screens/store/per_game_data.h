#pragma once
// The one T that has been made from the running core's game data. A reset, or newer data, makes another.

#include "sdk/core/core.h"
#include "sdk/user/signed_in.h"

namespace Kalvon::ZarnVorda {

template <class T>
T& PerGameData() {
  static std::weak_ptr<const void> core;
  static const SDK::GameData* source = nullptr;
  static std::unique_ptr<T> made;
  const SDK::GameData& data = SDK::LoadedGameData();
  if (core.expired() || source != &data) {
    made = std::make_unique<T>(data);
    core = SDK::RunningCore().Token();
    source = &data;
  }
  return *made;
}

}  // namespace Kalvon::ZarnVorda
