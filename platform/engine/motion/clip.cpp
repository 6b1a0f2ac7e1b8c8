/*
 * Reads the keys of a track from text and gives the track's value at a time between them. Reading
 * admits only keys whose times do not fall, and the search in At relies on that order.
 */
#include "platform/engine/motion/clip.h"

#include <algorithm>
#include <cctype>

#include "platform/engine/content/theme.h"

namespace engine {

// Text without a key fails. After a failure, keys may hold those read before the bad one.
bool FromText(std::string_view text, ClipKeys& keys) {
  keys.keys.clear();
  for (std::string_view part : base::Split(text, ' ')) {
    if (part.empty()) continue;
    std::size_t colon = part.find(':');
    double time = 0;
    if (colon == part.npos || !FromText(part.substr(0, colon), time)) return false;
    ClipKeys::Key key{static_cast<float>(time)};
    std::string_view value = part.substr(colon + 1);
    // Tested before colours, whose names begin with a letter too.
    if (value == "true" || value == "false") {
      key.value.x = value == "true";
      key.numbers = 1;
    } else if (!value.empty() && (value[0] == '#' || std::isalpha(static_cast<unsigned char>(value[0])))) {
      auto colour = ParseColour(value);
      // The theme's colour is looked up now and stored as numbers, so the key does not follow a
      // later change of theme.
      if (!colour) colour = Theme::Current().FindColour(value);
      if (!colour) return false;
      key.value = {colour->r, colour->g, colour->b, colour->a};
      key.numbers = 4;
    } else {
      for (std::string_view number : base::Split(value, ',')) {
        double parsed = 0;
        if (key.numbers == 4 || !FromText(number, parsed)) return false;
        key.value[key.numbers++] = static_cast<float>(parsed);
      }
    }
    if (!keys.keys.empty() && keys.keys.back().time > key.time) return false;
    keys.keys.push_back(key);
  }
  return !keys.keys.empty();
}

Vec4 ClipTrack::At(float time) const {
  const auto& list = keys.keys;
  if (list.empty()) return Vec4(0);
  auto next = std::ranges::upper_bound(list, time, {}, &ClipKeys::Key::time);
  if (next == list.begin()) return next->value;
  const ClipKeys::Key& last = next[-1];
  if (next == list.end() || Jumps()) return last.value;
  // Here last.time <= time < next->time, so the divisor is never 0, even if two keys share a time.
  // With "0:0 0.8:110", 0.2 is a quarter of the way: 27.5 if linear.
  float share = Eased(ease, (time - last.time) / (next->time - last.time));
  return last.value + (next->value - last.value) * share;
}

}  // namespace engine
