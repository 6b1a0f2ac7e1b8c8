/*
 * Turns names of sorting layers into positions in one fixed list and back, so that layers can be
 * compared as numbers.
 */
#include "platform/engine/draw/sorting.h"

#include <algorithm>
#include <array>

namespace engine {
namespace {

// The order is the drawing order. "Default" has to stay at index 1, which SortingLayerId returns
// for unknown names.
constexpr std::array<std::string_view, 5> kSortingLayers{"Field", "Default", "Foreground", "Banners", "System"};

}  // namespace

int SortingLayerId(std::string_view name) {
  auto found = std::ranges::find(kSortingLayers, name);
  return found == kSortingLayers.end() ? 1 : static_cast<int>(found - kSortingLayers.begin());
}

std::string SortingLayerName(int id) {
  // An id outside the list gives an empty name.
  return id >= 0 && id < static_cast<int>(kSortingLayers.size())
             ? std::string(kSortingLayers[static_cast<std::size_t>(id)])
             : "";
}

}  // namespace engine
