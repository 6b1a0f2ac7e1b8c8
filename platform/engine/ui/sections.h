#pragma once
// The parts of the user interface that lie over each other as a whole: outermost canvases, and inner ones with a
// sorting of their own. For the engine's own use.

#include <vector>

#include "platform/engine/ui/parts.h"
#include "platform/engine/ui/rect.h"

namespace engine {

struct Section {
  Canvas* canvas;
  Canvas* root;
  int layer, order;
  // What the groups above it leave.
  float alpha = 1;
  bool blocksTouches = true;
};

// In the order of the tree. Disabled canvases show nothing.
std::vector<Section> VisibleSections();
std::vector<Section> SectionsFromBelow();  // the same as they lie over each other

// All outermost canvases that are active, also disabled ones.
std::vector<Canvas*> OutermostCanvases();

// Whether an object below a section's canvas begins another section, or shows nothing.
bool EndsSection(const Section& section, const UiParts& parts);

}  // namespace engine
