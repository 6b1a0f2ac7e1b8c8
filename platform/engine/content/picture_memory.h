#pragma once
// For tests that start one engine after the other: most of their time would go into decoding the same pictures again.

namespace engine {

// While it is on, a picture is decoded once for the whole process. Only for engines that do not draw: a texture
// remembers its place on the graphics card.
void RememberPictures(bool on);

}  // namespace engine
