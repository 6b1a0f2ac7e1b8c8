#include "platform/engine/draw/sorting.h"

#include <algorithm>
#include <array>

namespace engine {
namespace {

constexpr std::array<std::string_view, 5> kLayers{"Field", "Default", "Foreground", "Banners", "System"};

}  // namespace

int SortingLayerId(std::string_view name) {
  auto found = std::ranges::find(kLayers, name);
  return found == kLayers.end() ? 1 : static_cast<int>(found - kLayers.begin());
}

std::string SortingLayerName(int id) {
  return id >= 0 && id < static_cast<int>(kLayers.size()) ? std::string(kLayers[static_cast<std::size_t>(id)]) : "";
}

}  // namespace engine
