#pragma once
// The programs that run on the graphics card. For the engine's own use.

namespace engine::shaders {

// Pictures, texts and lines, whatever their look.
extern const char* const kFlatCorners;
extern const char* const kFlatPixels;

// Solid bodies: the ground, plain and lit things, units and their outlines. Whoever compiles them puts the constants
// kKind, kTextured and kNumbered in front.
extern const char* const kSolidCorners;
extern const char* const kSolidPixels;

}  // namespace engine::shaders
