#pragma once
// The assets that the game data ask for by name.

#include <fmt/format.h>

#include <algorithm>
#include <string_view>

#include "platform/simulation/assets.h"

namespace Kalvon::ZarnVorda {

inline constexpr std::size_t LongestAssetName = 64;

// An asset whose name is put together during a match, when nothing may allocate.
template <class T, class... A>
T* FindAsset(fmt::format_string<A...> name, A&&... arguments) {
  char text[LongestAssetName];
  auto end = fmt::format_to_n(text, sizeof text, name, std::forward<A>(arguments)...);
  return simulation::AssetDatabase::Find<T>(std::string_view(text, std::min(end.size, sizeof text)));
}

}  // namespace Kalvon::ZarnVorda
