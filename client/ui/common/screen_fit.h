#pragma once
// Components that fit the portrait layout to screens of other shapes.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

namespace UIUtils {

enum class NotchOptions {
  None = 0,
  Top = 2,
  Right = 4,
  Bottom = 8,
  Vertical = 10,
  Left = 16,
  Horizontal = 20,
  All = 30
};

bool HasNotch();  // the safe area is not the whole screen
// Only Top and Bottom have an effect. The offset's x is that of the top edge, its y that of the bottom edge.
void ApplyNotchToRectTransform(Rect& rect, NotchOptions notchOptions, Vec2 verticalOffset);

}  // namespace UIUtils

// Keeps its rectangle out of the notch.
class NotchUIHelper : public Component {
  DECLARE_FIELDS();

  void OnStart() override;

  UIUtils::NotchOptions m_notchOptions = UIUtils::NotchOptions::Top;
  Vec2 m_verticalOffset{0};
};

class StrechUIHelper : public NotchUIHelper {
  DECLARE_FIELDS();
};

// Scales the canvas by the height on a screen that is wider than the reference, else by the width.
class UIScaler : public Component {
  DECLARE_FIELDS();

 public:
  void SetMatch();

 private:
  void OnStart() override { SetMatch(); }
  void OnFrame() override;

  engine::IVec2 m_resolution{0};
};

// As large as the outermost canvas, wherever it hangs. For pieces of the menu: it waits until that is there.
class UIFullScreener : public Component {
  DECLARE_FIELDS();

  void OnEnable() override { Run(Stretch()); }
  Routine Stretch();
};

// For a picture with an AspectFitter that is to cover the screen.
class FitScreenSize : public Component {
  DECLARE_FIELDS();

  void OnWake() override;
};

// On a wide screen the element leaves its layout for a fixed place.
class LayoutIgnorerOnRatio : public Component {
  DECLARE_FIELDS();

  void OnEnable() override;

  Ref<engine::LayoutElement> m_targetElement;
  Vec2 m_targetAnchorMin{0}, m_targetAnchorMax{0}, m_targetAnchoredPosition{0};
  float m_targetMaxRatio = 0.57f;
};

class AdjustItemInsideScreen : public Component {
  DECLARE_FIELDS();

 public:
  void CheckTooltipPosition();  // centred, or a quarter of its width away from the edge that it crosses
};

// Stays where it started, whatever its parent does.
class ZarnKeepPosition : public Component {
  DECLARE_FIELDS();

  void OnStart() override { m_startPosition = GetObject().Position(); }
  void OnLateFrame() override { GetObject().SetPosition(m_startPosition); }

  Vec3 m_startPosition{0};
};

}  // namespace Kalvon::ZarnVorda
