/*
 * Turns anchors, pivot, anchored position and size delta into sizes, local positions and world
 * corners, and sorts an object's components by their role in the user interface. No size or place
 * is kept: Size() and AnchorPoint() ask the parent's rectangle at each call, which may ask its own
 * parent in turn. Changes to the stored placement end in PlacementChanged(). Only Parts() keeps
 * its result, until the object's component stamp changes.
 */
#include "platform/engine/ui/rect.h"

#include "platform/engine/draw/renderers.h"
#include "platform/engine/ui/controls.h"
#include "platform/engine/ui/layout.h"
#include "platform/engine/ui/parts.h"
#include "platform/engine/ui/scroll_view.h"
#include "platform/engine/ui/text_input.h"
#include "platform/engine/ui/touch.h"

namespace engine {

DEFINE_FIELDS(Rect, Component, m_anchorMin, m_anchorMax, m_pivot, m_anchoredPosition, m_sizeDelta, m_depth);

// Defined here because the header only declares UiParts, and destroying m_parts needs the whole
// type.
Rect::Rect() = default;
Rect::~Rect() = default;

void Rect::Set(Vec2& member, Vec2 value) {
  if (member == value) return;
  member = value;
  GetObject().PlacementChanged();
}

void Rect::SetOffsetMin(Vec2 offset) {
  // Read before the size changes, since it depends on it. With pivot 0.5, size 100 and position 0,
  // an offset of -30 gives size 80 and position 10, so the far edge stays at 50.
  Vec2 max = OffsetMax();
  Set(m_sizeDelta, max - offset);
  Set(m_anchoredPosition, offset + m_sizeDelta * m_pivot);
}

void Rect::SetOffsetMax(Vec2 offset) {
  Vec2 min = OffsetMin();
  Set(m_sizeDelta, offset - min);
  Set(m_anchoredPosition, min + m_sizeDelta * m_pivot);
}

Vec2 Rect::ParentSize() const {
  const Object* parent = GetObject().Parent();
  const Rect* rect = parent ? parent->GetRect() : nullptr;
  return rect ? rect->Size() : Vec2(0);
}

Vec2 Rect::Size() const {
  // Equal anchors need no parent. A parent 400 wide, anchors 0 and 1 and a delta of -20 give 380.
  return m_anchorMin == m_anchorMax ? m_sizeDelta : ParentSize() * (m_anchorMax - m_anchorMin) + m_sizeDelta;
}

Vec2 Rect::AnchorPoint() const {
  const Object* parent = GetObject().Parent();
  const Rect* rect = parent ? parent->GetRect() : nullptr;
  if (!rect) return Vec2(0);
  return rect->Size() * (m_anchorMin + (m_anchorMax - m_anchorMin) * m_pivot - rect->m_pivot);
}

Vec3 Rect::LocalPosition() const { return {AnchorPoint() + m_anchoredPosition, m_depth}; }

void Rect::SetLocalPosition(Vec3 position) {
  // The reverse of LocalPosition(): anchors and size stay, the anchored position takes up the
  // difference.
  m_anchoredPosition = Vec2(position) - AnchorPoint();
  m_depth = position.z;
  GetObject().PlacementChanged();
}

Area Rect::Local() const {
  Vec2 size = Size();
  return {-size.x * m_pivot.x, -size.y * m_pivot.y, size.x, size.y};
}

std::array<Vec3, 4> Rect::WorldCorners() const {
  Area area = Local();
  const Object& object = GetObject();
  return {object.PointToWorld({area.x, area.y, 0}), object.PointToWorld({area.x, area.y + area.height, 0}),
          object.PointToWorld({area.x + area.width, area.y + area.height, 0}),
          object.PointToWorld({area.x + area.width, area.y, 0})};
}

Vec2 Rect::ScreenToLocal(Vec2 pixels, const Camera* camera) const {
  return MeetPlane(RayThrough(pixels, camera), GetObject()).value_or(Vec2(0));
}

bool Rect::ShownIn(const ScrollView& view) const {
  if (!GetObject().ActiveInScene()) return false;
  const Rect* viewport = view.View();
  Area frame = viewport->Local();
  Vec2 low(std::numeric_limits<float>::max()), high(std::numeric_limits<float>::lowest());
  for (Vec3 corner : WorldCorners()) {
    Vec2 local(viewport->GetObject().PointToLocal(corner));
    low = glm::min(low, local);
    high = glm::max(high, local);
  }
  // Merely touching the frame's edge does not count. A turned rectangle is judged by its bounding
  // box.
  return low.x < frame.x + frame.width && high.x > frame.x && low.y < frame.y + frame.height && high.y > frame.y;
}

const UiParts& Rect::Parts() const {
  std::uint32_t stamp = GetObject().ComponentsStamp();
  // The reference handed out lasts until a call finds another stamp and replaces the parts.
  if (m_parts && m_parts->components == stamp) return *m_parts;
  m_parts = std::make_unique<UiParts>();
  m_parts->components = stamp;
  // The first component of a kind takes the place and answers true, which ends the chain of kinds
  // below for it.
  auto find = [](Component& component, auto*& part) {
    if (!part) part = dynamic_cast<std::remove_reference_t<decltype(part)>>(&component);
    return part == &component;
  };
  for (const auto& owned : GetObject().Components()) {
    Component& component = *owned;
    if (&component == this) continue;
    if (auto* graphic = dynamic_cast<Graphic*>(&component)) m_parts->graphics.push_back(graphic);
    if (auto* source = dynamic_cast<ILayoutSource*>(&component)) m_parts->sources.push_back({&component, source});
    if (HandlesPointer(component)) m_parts->handlers.push_back(&component);
    UiParts& parts = *m_parts;
    (void)(find(component, parts.canvas) || find(component, parts.group) || find(component, parts.control) ||
           find(component, parts.scroll) || find(component, parts.layout) || find(component, parts.element) ||
           find(component, parts.fit) || find(component, parts.aspect) || find(component, parts.particles));
  }
  return *m_parts;
}

DEFINE_FIELDS(CanvasScaler, Component, reference, matchHeight, showsAll);

DEFINE_FIELDS(CanvasGroup, Component, alpha, interactable, blocksTouches);

DEFINE_FIELDS(TouchReceiver, Component);

const bool Canvas::s_known = AddType<Canvas>("Canvas");

}  // namespace engine
