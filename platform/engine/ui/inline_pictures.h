#pragma once
// Small pictures that stand in texts, found by their names.

#include <string_view>

#include "platform/engine/draw/assets.h"

namespace engine {

struct InlinePicture {
  Asset<Sprite> sprite;
  bool loading = false;
};
InlinePicture FindInlinePicture(std::string_view name);  // the first call begins to load it

}  // namespace engine
