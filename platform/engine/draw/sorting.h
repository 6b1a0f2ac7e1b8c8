#pragma once
// Which of two flat things is drawn first: the one on the lower layer; on one layer the one with the lower order.

#include <string>
#include <string_view>

namespace engine {

// Position in the list of layers, lowest first: "Field" (the marks on the ground, below all that stands there),
// "Default", "Foreground", "Banners", "System". An unknown name counts as "Default".
int SortingLayerId(std::string_view name);
std::string SortingLayerName(int id);

}  // namespace engine
