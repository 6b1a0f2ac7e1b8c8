#pragma once
// What a player can see and tap in this moment.
//
// An object is seen when it is active, not faded out, at least in part inside its viewport and the screen, and not
// wholly behind an opaque ground.

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/engine/core/object.h"

namespace engine {

class Sight {
 public:
  Sight();  // brings the layout up to date, and holds until something changes

  // A name may go on with those of objects below it, and end with a count from 1: "Row#2/m_button". Of several with one
  // name it is the first that nothing lies over, such as a popup's dim; else the topmost. Null when none is seen.
  Object* Find(std::string_view name) const;
  Object* FindText(std::string_view words) const;  // without markup; a whole text before a part of one

  std::optional<Vec2> MiddleOf(const Object& object) const;  // of what is seen of it, in pixels

  // Where a finger works the object, or why none can.
  struct Reach {
    std::optional<Vec2> point;
    std::string obstacle{};
  };
  Reach ReachOf(const Object& object) const;
  std::vector<Object*> TapHandlers() const;  // all that are seen, also those out of reach

  // One line for each text and each thing that can be tapped, with its place in a picture of the screen.
  std::string List() const;

 private:
  struct Seen {
    Object* object;
    Area area;    // pixels
    bool opaque;  // a ground that hides what lies behind it
  };
  void Collect(const struct Section& section, Object& object, float alpha, Area clip, const Rect* viewport);
  const Seen* Of(const Object& object) const;
  bool IsCovered(const Seen& seen) const;
  Object* Foremost(const std::vector<Object*>& matches) const;

  std::vector<Seen> m_seen;  // the lowest first
};

}  // namespace engine
