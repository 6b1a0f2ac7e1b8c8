#pragma once
// What a piece of animation writes over time, and the notices that it sends on its way.

#include <string>
#include <string_view>
#include <vector>

#include "platform/engine/core/fields.h"
#include "platform/engine/draw/assets.h"
#include "platform/engine/motion/tween.h"

namespace engine {

// Values by time: "0:0,0,12 0.8:0,0,110"; for colours "0:#FFFFFF 1:primary".
struct ClipKeys {
  struct Key {
    float time = 0;
    Vec4 value{0};
    int numbers = 0;  // how many were given
  };
  std::vector<Key> keys;
};
bool FromText(std::string_view text, ClipKeys& keys);

struct ClipTrack {
  // As files write them. A rectangle's place is its anchored position; across moves its anchors from the parent's left
  // edge, 0, to the right one, 1, however wide that is.
  enum class Property { place, across, turn, scale, alpha, colour, active, sprite, fill };

  std::string object = ".";  // a path below the animator
  Property property = Property::place;
  ClipKeys keys;
  Ease ease = Ease::Linear;            // between two keys
  std::vector<Asset<Sprite>> sprites;  // for the property sprite, whose keys are places in this list
  RECORD(object, property, keys, ease, sprites)

  int channel = 0;  // what it writes, numbered by the graph

  bool Jumps() const { return property == Property::active || property == Property::sprite; }
  Vec4 At(float time) const;
};

// Calls an operation of the animator's own object: "EventAnimationFinished" or "Show(2)".
struct ClipEvent {
  float at = 0;
  std::string call;
  RECORD(at, call)
};

struct Clip {
  std::string name;
  float length = 0;
  std::vector<ClipTrack> tracks;
  std::vector<ClipEvent> events;
  void Describe(Fields& fields) { fields("name, length, track, event", name, length, tracks, events); }
};

}  // namespace engine
