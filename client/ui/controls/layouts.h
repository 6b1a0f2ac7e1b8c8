#pragma once
// Layouts beyond the engine's own.

#include <map>

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

// The engine's boxes place every child through SetChild, which is all that an animated list needs.
using AnimateHorizontalOrVerticalLayoutGroup = engine::BoxLayout;
using AnimateVerticalLayout = engine::VerticalLayout;

// While animation is on, rows slide to their new places and sizes; a row that has just come is at its place at once.
class ZarnAnimateVerticalLayout : public AnimateVerticalLayout {
  DECLARE_FIELDS();

 public:
  bool UseAnimation() const { return m_useAnimation; }
  void SetUseAnimation(bool use) { m_useAnimation = use; }
  void AddElement(Object& item) { m_itemsInList.push_back(item); }  // it does not count as new when it comes
  void CleanNewElements() { m_newElement = nullptr; }

  Event<> OnAnimationCompleteEvent;  // once for an animated pass

  void SetChild(Rect& child, int axis, float position, float scale) override;
  void SetChild(Rect& child, int axis, float position, float size, float scale) override;

 private:
  enum class Measure { Width, Height, Place };
  struct Motion {
    float target = 0;
    engine::Tween tween;
  };

  void OnWake() override;
  void OnChildrenChanged() override;
  void Slide(Rect& child, float from);
  void Ease(Rect& child, Measure measure, bool animate, float from, float to, std::function<void(float)> set);

  engine::Ease m_ease = engine::Ease::OutExpo;
  float m_duration = 0.5f;
  bool m_useAnimation = false;

  std::vector<Ref<Object>> m_itemsInList;
  Ref<Object> m_newElement;
  std::map<std::pair<const Rect*, Measure>, Motion> m_motions;
  bool m_listeningAnimationEvent = false;
};

// Cells of the size at which so many columns and rows fill the rectangle. 0 leaves that side of the cell as it is set.
class FixedGridLayoutGroup : public engine::GridLayout {
  DECLARE_FIELDS();

 public:
  void PlaceHorizontal() override;
  void PlaceVertical() override;

 private:
  void OnWake() override;
  void UpdateCellSize();

  int m_columns = 0, m_rows = 0;
};

}  // namespace Kalvon::ZarnVorda
