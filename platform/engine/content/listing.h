#pragma once
// What there is, for whoever takes a whole folder.

#include <string>
#include <string_view>
#include <vector>

#include "platform/engine/core/data_asset.h"

namespace engine::Content {

// All addresses that begin so and hold the kind of file that this type is read from, aliases included, in order.
std::vector<std::string> AddressesFrom(std::string_view prefix, const AssetType& type);

}  // namespace engine::Content
