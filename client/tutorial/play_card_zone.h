#pragma once
// Where a card should be dropped: a rectangle on the field, and a marker on the screen for the running back.

#include "client/engine.h"
#include "client/ui/common/ui_element.h"

namespace Kalvon::ZarnVorda {

// It follows the broadcasts of the visuals controller.
class TutorialPlayCardZoneArea : public Component {
  DECLARE_FIELDS();

 public:
  // The middle and the size, in the field's units. One that pulses cannot be hidden, only destroyed.
  void Activate(float x, float y, float width, float height, bool showAnimation, bool showHelperText,
                std::string_view messageHelper);
  void Show();
  void Hide();
  void Deactivate();  // it fades out and is destroyed

 private:
  void OnWake() override;
  engine::Tween Fade(float alpha);

  Ref<Rect> m_root;
  Ref<CanvasGroup> m_outerGroup, m_innerGroup;
  Ref<Text> m_helperText;
  float m_height = 0.5f;  // above the grass
  bool m_onShow = false, m_leaving = false;
};

// Stands at the depth of a point of the field. It is destroyed with the first switching off of its object.
class TutorialShowZoneAreaRB : public UIElement {
  DECLARE_FIELDS();

 public:
  void SetPosition(Vec2 onField);

 private:
  void OnWake() override;
  void OnDisable() override { engine::Destroy(GetObject()); }

  std::vector<Ref<Text>> m_passText;
  Ref<Rect> m_container;
  std::string m_passKey;
  float m_clampMinValue = -275, m_clampMaxValue = 575, m_offsetY = 230;
};

}  // namespace Kalvon::ZarnVorda
