// Keeps the parts of a page where a player can read them, whatever the screen's shape. Only layouts name it.

#include <algorithm>

#include "platform/engine/input/input.h"
#include "platform/engine/ui/rect.h"
#include "platform/engine/ui/touch.h"

namespace engine {
namespace {

// For a rectangle that is anchored to its parent's upper edge and stretched between its sides: it gives way to the
// notch, as far as the parent reaches under it, and grows no wider than `widest`.
class PageFit : public Component {
  FIELDS(PageFit, Component, widest, m_given);

 public:
  float widest = 0;  // 0: as wide as its anchors make it

 private:
  void OnEnable() override { Fit(); }
  void OnLateFrame() override { Fit(); }

  void Fit() {
    Rect& rect = *GetRect();
    const float ownWidth = rect.Width() + 2 * m_given.x;
    const Vec2 wanted(widest > 0 ? std::max(0.0f, ownWidth - widest) / 2 : 0, UnderNotch());
    const Vec2 more = wanted - m_given;
    if (glm::length(more) < 0.01f) return;
    m_given = wanted;
    const bool keepsHeight = rect.AnchorMin().y == rect.AnchorMax().y;
    rect.SetOffsetMin(rect.OffsetMin() + Vec2(more.x, keepsHeight ? -more.y : 0));
    rect.SetOffsetMax(rect.OffsetMax() - more);
  }

  float UnderNotch() const {
    const Object* parent = GetObject().Parent();
    const Area safe = Screen::SafeArea();
    const float safeTop = safe.y + safe.height, screenTop = static_cast<float>(Screen::Height());
    if (safeTop >= screenTop || !parent || !parent->GetRect()) return 0;
    const Rect& page = *parent->GetRect();
    auto heightOf = [&](float pixels) { return page.ScreenToLocal({0, pixels}, CameraOf(*parent)).y; };
    return std::max(0.0f, std::min(page.Local().y + page.Height(), heightOf(screenTop)) - heightOf(safeTop));
  }

  Vec2 m_given{0};  // at each side, and above
};

}  // namespace
}  // namespace engine
