/*
 * Takes a snapshot of the visible interface and answers questions about it. The constructor walks
 * the canvas sections from below, lets Collect record objects with the part of them that is inside
 * screen and viewports, then removes what lies behind an opaque ground. Find and FindText pick
 * from that list through Foremost, whereas ReachOf and IsCovered also ask UiUnder what is on top
 * at a point. The order of m_seen carries meaning, since a later entry lies above an earlier one.
 * The entries point to live objects, so a Sight should not outlast a step.
 */
#include "platform/engine/drive/sight.h"

#include <fmt/format.h>

#include <charconv>

#include "platform/engine/draw/camera.h"
#include "platform/engine/draw/window.h"
#include "platform/engine/ui/sections.h"
#include "platform/engine/ui/touch.h"
#include "platform/engine/ui/widgets.h"

namespace engine {
namespace {

constexpr float kFaintest = 0.01f;

// Gives the upright box around the corners, so a rotated rect covers more here than it does on the
// screen.
Area PixelsCoveredBy(const Rect& rect) {
  const Camera* camera = CameraOf(rect.GetObject());
  Vec2 low(std::numeric_limits<float>::max()), high(std::numeric_limits<float>::lowest());
  for (Vec3 corner : rect.WorldCorners()) {
    const Vec2 pixels(camera ? camera->WorldToScreen(corner) : corner);
    low = glm::min(low, pixels);
    high = glm::max(high, pixels);
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

// An area without a size is a point, which may lie inside too.
std::optional<Area> Overlap(Area a, Area b) {
  const Vec2 low(std::max(a.x, b.x), std::max(a.y, b.y));
  const Vec2 size = Vec2(std::min(a.x + a.width, b.x + b.width), std::min(a.y + a.height, b.y + b.height)) - low;
  // The first area must keep at least one pixel each way, or half its size if it is narrower than
  // two. For a point the limit is 0, so it counts even on the edge of the other area.
  if (size.x < std::min(1.0f, a.width / 2) || size.y < std::min(1.0f, a.height / 2)) return std::nullopt;
  return Area{low.x, low.y, size.x, size.y};
}

bool Encloses(Area outer, Area inner) {
  return outer.x <= inner.x + 1 && outer.y <= inner.y + 1 && outer.x + outer.width >= inner.x + inner.width - 1 &&
         outer.y + outer.height >= inner.y + inner.height - 1;
}

Vec2 PointIn(Area area, Vec2 share = Vec2(0.5f)) {
  return Vec2(area.x, area.y) + Vec2(area.width, area.height) * share;
}

bool IsGround(const Object& object, float alpha) {
  // An image that takes no touches hides nothing, however opaque. The alpha of its groups counts
  // too: a solid image in a group at 0.98 is no ground.
  const Image* image = object.Get<Image>();
  return image && image->Enabled() && image->sprite && image->touches == Graphic::Touches::yes &&
         image->colour.a * alpha > 1 - kFaintest;
}

std::string WordsOf(const Object& object) {
  const Text* text = object.Get<Text>();
  return text && text->Enabled() && std::abs(text->colour.a) > kFaintest ? text->Plain() : "";
}

// Why a tap on the topmost object does not work the wanted one; empty when it does.
std::string ObstacleTo(const Object& wanted, Object* top) {
  if (!top) return "nothing takes the touch";
  const Object* handler = TapHandlerOf(*top);
  // The tap works if it lands on a part of the wanted object, such as a button's label, or if the
  // wanted object is itself inside what handles the tap, as when a script names the label.
  if (!top->IsWithin(wanted) && !wanted.IsWithin(handler ? *handler : *top)) {
    return fmt::format("\"{}\" is in the way", top->Path());
  }
  if (!handler) return "nothing takes the touch";
  const Control* control = handler->Get<Control>();
  return control && !control->IsInteractable() ? "it is not interactable" : "";
}

// Objects in space have no canvas that could hide them.
void CollectInSpace(Object& object, std::string_view name, std::vector<Object*>& found) {
  if (!object.ActiveSelf() || object.GetRect()) return;
  if (object.name == name) found.push_back(&object);
  for (int i = 0; i < object.ChildCount(); ++i) CollectInSpace(*object.Child(i), name, found);
}

}  // namespace

Sight::Sight() {
  UpdateCanvases();
  const Vec2 screen(Window::Size());
  for (const Section& section : SectionsFromBelow()) {
    Collect(section, section.canvas->GetObject(), section.alpha, {0, 0, screen.x, screen.y}, nullptr);
  }
  std::vector<Seen> grounds, visible;
  // Goes from the top down, so the grounds gathered so far all lie above the object at hand. One
  // ground alone must enclose it; two that cover it only together do not hide it.
  for (auto seen = m_seen.rbegin(); seen != m_seen.rend(); ++seen) {
    auto hides = [&](const Seen& ground) {
      // A ground inside the object is part of it: a button filled by its own image stays seen.
      return Encloses(ground.area, seen->area) && !ground.object->IsWithin(*seen->object);
    };
    if (std::ranges::any_of(grounds, hides)) continue;
    if (seen->opaque) grounds.push_back(*seen);
    visible.push_back(*seen);
  }
  m_seen.assign(visible.rbegin(), visible.rend());
}

void Sight::Collect(const Section& section, Object& object, float alpha, Area clip, const Rect* viewport) {
  if (!object.ActiveSelf() || object.LocalScale().x == 0 || object.LocalScale().y == 0) return;
  if (const Rect* rect = object.GetRect()) {
    const UiParts& parts = rect->Parts();
    if (EndsSection(section, parts)) return;
    // The section's own canvas is left out, because the walk already starts with section.alpha.
    if (parts.group && parts.group->Enabled() && parts.canvas != section.canvas) alpha *= parts.group->alpha;
    if (alpha < kFaintest) return;
    const std::optional<Area> area = Overlap(PixelsCoveredBy(*rect), clip);
    // Without a visible area the object is not recorded, but the walk goes on, as children may
    // reach outside their parent.
    if (area) m_seen.push_back({&object, *area, IsGround(object, alpha)});
    // Must precede the comparison, since the view may be the scroll's own rect. The clip narrows
    // only at the view and below it; a scrollbar beside it keeps the wider one.
    if (parts.scroll && parts.scroll->Enabled()) viewport = parts.scroll->View();
    if (viewport == rect) {
      if (!area) return;
      clip = *area;
    }
  }
  for (int i = 0; i < object.ChildCount(); ++i) Collect(section, *object.Child(i), alpha, clip, viewport);
}

const Sight::Seen* Sight::Of(const Object& object) const {
  auto found = std::ranges::find(m_seen, &object, &Seen::object);
  return found == m_seen.end() ? nullptr : &*found;
}

bool Sight::IsCovered(const Seen& seen) const {
  const std::vector<Object*> under = UiUnder(PointIn(seen.area));
  // Tests only the middle of the visible part. Being on top is not enough: a parent that takes the
  // touch for its label comes earlier in m_seen and so does not cover it.
  return !under.empty() && !under[0]->IsWithin(*seen.object) && Of(*under[0]) > &seen;
}

Object* Sight::Foremost(const std::vector<Object*>& matches) const {
  for (Object* match : matches) {
    const Seen* seen = Of(*match);
    // An object in space has no entry and counts as uncovered.
    if (!seen || !IsCovered(*seen)) return match;
  }
  return matches.empty() ? nullptr : matches.back();
}

Object* Sight::Find(std::string_view name) const {
  std::vector<Object*> matches;
  bool first = true;
  // In "Row#2/m_button" the first step keeps only the second Row, and the next takes each m_button
  // at any depth below it. Without a readable count all matches go on; a count beyond them leaves
  // none, and the result is null.
  for (std::string_view step : base::Split(name, '/')) {
    std::size_t count = 0;
    if (std::size_t mark = step.rfind('#'); mark != step.npos) {
      std::from_chars(step.data() + mark + 1, step.data() + step.size(), count);
      step = step.substr(0, mark);
    }
    const std::vector<Object*> above = std::exchange(matches, {});
    for (const Seen& seen : m_seen) {
      auto holds = [&](const Object* outer) { return seen.object != outer && seen.object->IsWithin(*outer); };
      if (seen.object->name == step && (first || std::ranges::any_of(above, holds))) matches.push_back(seen.object);
    }
    for (Object* outer : first ? TopLevelObjects() : above) CollectInSpace(*outer, step, matches);
    if (count > 0) matches = count <= matches.size() ? std::vector{matches[count - 1]} : std::vector<Object*>();
    first = false;
  }
  return Foremost(matches);
}

Object* Sight::FindText(std::string_view words) const {
  std::vector<Object*> whole, part;
  for (const Seen& seen : m_seen) {
    const std::string shown = WordsOf(*seen.object);
    if (!shown.empty() && shown.find(words) != shown.npos) (shown == words ? whole : part).push_back(seen.object);
  }
  // "Play" thus prefers a label "Play" to "Play again", unless the first is covered and the second
  // is not.
  whole.insert(whole.end(), part.begin(), part.end());
  return Foremost(whole);
}

std::optional<Vec2> Sight::MiddleOf(const Object& object) const {
  if (const Seen* seen = Of(object)) return PointIn(seen->area);
  if (object.GetRect() || !object.ActiveInScene() || !MainCamera()) return std::nullopt;
  return Vec2(MainCamera()->WorldToScreen(object.Position()));
}

// The middle, or else a place near an edge: a dim is tapped beside its popup.
Sight::Reach Sight::ReachOf(const Object& object) const {
  const Seen* seen = Of(object);
  if (!seen) return {std::nullopt, "it cannot be seen"};
  Reach reach;
  for (Vec2 share : {Vec2(0.5f), Vec2(0.5f, 0.97f), Vec2(0.5f, 0.03f), Vec2(0.03f, 0.5f), Vec2(0.97f, 0.5f)}) {
    const Vec2 point = PointIn(seen->area, share);
    const std::vector<Object*> under = UiUnder(point);
    std::string obstacle = ObstacleTo(object, under.empty() ? nullptr : under[0]);
    // Ends the search instead of trying the edges; a caller such as Script::Tap looks again later.
    if (obstacle.empty() && FallsThrough(point, *under[0])) return {std::nullopt, "it has only just come there"};
    if (obstacle.empty()) return {point};
    // Keeps the first obstacle, normally the one at the middle.
    if (reach.obstacle.empty()) reach.obstacle = std::move(obstacle);
  }
  return reach;
}

std::vector<Object*> Sight::TapHandlers() const {
  std::vector<Object*> handlers;
  for (const Seen& seen : m_seen) {
    // A label inside a button has the button as its handler, so only the button is listed.
    if (TapHandlerOf(*seen.object) == seen.object) handlers.push_back(seen.object);
  }
  return handlers;
}

std::string Sight::List() const {
  std::string list;
  for (const Seen& seen : m_seen) {
    const Object& object = *seen.object;
    const std::string words = WordsOf(object);
    const bool takesTaps = TapHandlerOf(*seen.object) == &object;
    if (words.empty() && !takesTaps) continue;
    const char* kind = takesTaps ? (ReachOf(object).point ? "tap" : "blocked") : IsCovered(seen) ? "behind" : "text";
    const Vec2 middle = PointIn(seen.area);
    // Turns y round to count from the top, so that a listed place can be used in a script as it
    // stands: 1020 on a screen 1920 high is shown as 900.
    list += fmt::format("{:<8}{:>5.0f},{:<5.0f} {}/{}{}\n", kind, middle.x,
                        static_cast<float>(Window::Size().y) - middle.y, object.Parent() ? object.Parent()->name : "",
                        object.name, words.empty() ? "" : fmt::format(" \"{}\"", words));
  }
  return list;
}

}  // namespace engine
