#pragma once
// What an object's components mean to layout, drawing and touches, looked up once. For the engine's own use.

#include <algorithm>
#include <array>
#include <cstdint>
#include <vector>

#include "platform/engine/core/object.h"

namespace engine {

class AspectFitter;
class Canvas;
class CanvasGroup;
class Control;
class FitContent;
class Graphic;
class LayoutElement;
class LayoutGroup;
class Particles;
class ScrollView;
struct ILayoutSource;

struct UiParts {
  struct Source {
    const Component* component;
    const ILayoutSource* source;
  };

  std::uint32_t components = 0;  // the object's ComponentsStamp() when this was looked up
  Canvas* canvas = nullptr;
  CanvasGroup* group = nullptr;
  Control* control = nullptr;
  ScrollView* scroll = nullptr;
  LayoutGroup* layout = nullptr;
  LayoutElement* element = nullptr;
  FitContent* fit = nullptr;
  AspectFitter* aspect = nullptr;
  Particles* particles = nullptr;
  std::vector<Graphic*> graphics;
  std::vector<Source> sources;
  std::vector<Component*> handlers;  // of pointer events

  bool HandlesPointer() const {
    return std::ranges::any_of(handlers, [](const Component* each) { return each->Enabled(); });
  }

  // What the last layout worked with.
  mutable std::array<std::uint64_t, 2> inputs{};
  mutable Vec2 size{-1};
};

}  // namespace engine
