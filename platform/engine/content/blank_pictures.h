#pragma once
// For tests that draw nothing and start one engine after the other: most of their time would go into pictures.

namespace engine {

// While it is on, a drawing is transparent and only as large as its file says. All engines of the process share it.
void BlankPictures(bool on);

}  // namespace engine
