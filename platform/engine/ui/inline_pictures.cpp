#include "platform/engine/ui/inline_pictures.h"

namespace engine {

// TODO: ask the content system for "inline/" + name as soon as it stands.
InlinePicture FindInlinePicture(std::string_view) { return {}; }

}  // namespace engine
