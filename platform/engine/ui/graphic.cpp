#include "platform/engine/ui/graphic.h"

#include <algorithm>

#include "platform/engine/draw/painter.h"
#include "platform/engine/ui/parts.h"

namespace engine {

bool Graphic::CatchesTouches() const {
  return touches == Touches::ByComponents ? GetRect()->Parts().HandlesPointer() : touches == Touches::yes;
}

void Image::UseNativeSize() {
  const Sprite* shown = Shown();
  if (!shown) return;
  GetRect()->SetAnchorMax(GetRect()->AnchorMin());
  GetRect()->SetSizeDelta({shown->part.width, shown->part.height});
}

LayoutSize Image::SizeOn(int axis) const {
  const Sprite* shown = Shown();
  if (!shown) return {};
  return {0, axis == 0 ? shown->part.width : shown->part.height, 0};
}

void Image::Paint(Painter& painter, Colour shownColour) const {
  const Sprite* shown = Shown();
  if (!shown) return;
  Area area = GetRect()->Local();
  if (keepProportions && shown->part.width > 0 && shown->part.height > 0) {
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
                                      : painter.NinePart(*shown, area, shownColour);
    case Kind::Filled:
      return painter.Filled(*shown, area, shownColour, static_cast<Painter::Fill>(fill),
                            std::clamp(fillAmount, 0.0f, 1.0f));
  }
}

}  // namespace engine
