/*
 * Measures and draws images and decides whether a graphic catches touches. Image takes its sprite
 * from Shown throughout, so an override counts for layout and drawing alike, and without a sprite
 * it asks for no room and draws nothing. UnitsPerPixel serves the native size, the layout wish and
 * the borders, which keeps them in one scale.
 */
#include "platform/engine/ui/graphic.h"

#include <algorithm>

#include "platform/engine/draw/painter.h"
#include "platform/engine/ui/parts.h"

namespace engine {

namespace {

// Of the user interface, for one pixel: a sprite with 200 pixels per unit of the world is drawn
// twice as fine as it is shown.
float UnitsPerPixel(const Sprite& sprite) { return sprite.pixelsPerUnit > 0 ? 100 / sprite.pixelsPerUnit : 1; }

}  // namespace

DEFINE_FIELDS(Graphic, Component, colour, material, touches);

bool Graphic::CatchesTouches() const {
  return touches == Touches::ByComponents ? GetRect()->Parts().HandlesPointer() : touches == Touches::yes;
}

DEFINE_FIELDS(Image, Graphic, sprite, overrideSprite, kind, fill, fillAmount, keepProportions, &Image::UseNativeSize);

void Image::UseNativeSize() {
  const Sprite* shown = Shown();
  if (!shown) return;
  // The size delta is the whole size only where both anchors meet. A sprite 80 pixels wide at 200
  // per unit becomes 40 wide.
  GetRect()->SetAnchorMax(GetRect()->AnchorMin());
  GetRect()->SetSizeDelta(Vec2(shown->part.width, shown->part.height) * UnitsPerPixel(*shown));
}

LayoutSize Image::SizeOn(int axis) const {
  const Sprite* shown = Shown();
  if (!shown) return {};
  // The minimum is 0, so a layout short of room may squeeze the image below its native size.
  return {0, (axis == 0 ? shown->part.width : shown->part.height) * UnitsPerPixel(*shown), 0};
}

void Image::Paint(Painter& painter, Colour shownColour) const {
  const Sprite* shown = Shown();
  if (!shown) return;
  Area area = GetRect()->Local();
  if (keepProportions && shown->part.width > 0 && shown->part.height > 0) {
    // The smaller ratio fits the sprite inside: 100 by 50 in an area of 200 by 200 is scaled by 2
    // to 200 by 100, with 50 left free above and below.
    float scale = std::min(area.width / shown->part.width, area.height / shown->part.height);
    Vec2 size = Vec2(shown->part.width, shown->part.height) * scale;
    area = {area.x + (area.width - size.x) / 2, area.y + (area.height - size.y) / 2, size.x, size.y};
  }
  painter.SetLook(Look::Of(material.get()));
  switch (kind) {
    case Kind::Simple:
      return painter.Picture(*shown, area, shownColour);
    case Kind::Sliced:
      return shown->border == Vec4(0) ? painter.Picture(*shown, area, shownColour)
                                      : painter.NinePart(*shown, area, shownColour, UnitsPerPixel(*shown));
    case Kind::Filled:
      if (shown->border != Vec4(0) && fill != Fill::Radial360) {  // a bar keeps its ends however full it is
        (fill == Fill::Horizontal ? area.width : area.height) *= std::clamp(fillAmount, 0.0f, 1.0f);
        return painter.NinePart(*shown, area, shownColour, UnitsPerPixel(*shown));
      }
      // The cast goes by number, so both Fill enums must keep the same order.
      return painter.Filled(*shown, area, shownColour, static_cast<Painter::Fill>(fill),
                            std::clamp(fillAmount, 0.0f, 1.0f));
  }
}

}  // namespace engine
