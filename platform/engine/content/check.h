#pragma once
// The part of Content::Check that holds for a layout whose code and words do not exist yet.

#include "platform/engine/content/asset_store.h"

namespace engine {

// Reports fields that name no style, layer, shape or shader. Whoever reads them takes a default for an unknown one.
void CheckNames(const XmlFile& file, AssetStore& store);

}  // namespace engine
