/*
 * Adjusts rectangles, canvases and pictures to the screen's pixel size, aspect ratio and safe
 * area. The components share the small helpers below and differ in when they act: some once at
 * start or waking, some at each enabling, and UIScaler whenever the resolution changes.
 * AdjustItemInsideScreen acts when its check is called.
 */
#include "client/ui/common/screen_fit.h"

#include "client/app/menu/ui_manager.h"
#include "client/ui/common/timed_routines.h"
#include "platform/engine/draw/camera.h"
#include "platform/engine/input/input.h"
#include "platform/engine/ui/touch.h"

namespace Kalvon::ZarnVorda {
namespace {

engine::IVec2 ScreenPixels() { return {engine::Screen::Width(), engine::Screen::Height()}; }
engine::Area WholeScreen() { return {0, 0, Vec2(ScreenPixels()).x, Vec2(ScreenPixels()).y}; }
// Width over height, so a portrait screen is below 1: 1080 by 1920 gives 0.5625.
float ScreenAspect() { return WholeScreen().width / WholeScreen().height; }

}  // namespace

bool UIUtils::HasNotch() { return engine::Screen::SafeArea() != WholeScreen(); }

void UIUtils::ApplyNotchToRectTransform(Rect& rect, NotchOptions notchOptions, Vec2 verticalOffset) {
  auto has = [&](NotchOptions side) { return (static_cast<int>(notchOptions) & static_cast<int>(side)) != 0; };
  // Vertical is the bits of Top and Bottom together (2 | 8 = 10), so either one passes, while Left
  // or Right alone ends here.
  if (!has(NotchOptions::Vertical)) return;
  const engine::Area safe = engine::Screen::SafeArea(), screen = WholeScreen();
  if (has(NotchOptions::Bottom)) rect.SetAnchorMin({safe.x / screen.width, safe.y / screen.height});
  if (has(NotchOptions::Top)) {
    rect.SetOffsetMax({rect.OffsetMax().x, verticalOffset.x});
    rect.SetOffsetMin({rect.OffsetMin().x, verticalOffset.y});
    // Anchors are fractions of the screen. A safe area with y = 60 and height 2220 on 2400 pixels
    // gives 0.025 for the bottom and 2280 / 2400 = 0.95 for the top.
    rect.SetAnchorMax({rect.AnchorMax().x, (safe.y + safe.height) / screen.height});
  }
  Logger::Log("[Notch UI] New safe area applied to {}: x={}, y={}, w={}, h={} on full extents w={}, h={}",
              rect.GetObject().name, safe.x, safe.y, safe.width, safe.height, screen.width, screen.height);
}

DEFINE_FIELDS(NotchUIHelper, Component, m_notchOptions, m_verticalOffset);

void NotchUIHelper::OnStart() {
  if (!UIUtils::HasNotch()) return;
  // Sets absolute values, so applying it twice does not add up.
  auto apply = [this] { UIUtils::ApplyNotchToRectTransform(*GetRect(), m_notchOptions, m_verticalOffset); };
  apply();
  engine::After(*this, 0.1f, apply).RealTime();  // a layout pass may have undone it
}

DEFINE_FIELDS(UIScaler, Component);

void UIScaler::SetMatch() {
  Ref<engine::CanvasScaler> scaler = GetObject().Get<engine::CanvasScaler>();
  const float reference = scaler->reference.x / scaler->reference.y;
  // Only a portrait reference can match by height. Against 1080 by 1920 (0.5625), a screen of 0.75
  // gets 1 and one of 0.45 gets 0.
  scaler->matchHeight = reference < 1 && ScreenAspect() > reference ? 1 : 0;
  m_resolution = ScreenPixels();
}

void UIScaler::OnFrame() {
  if (m_resolution != ScreenPixels()) SetMatch();
}

DEFINE_FIELDS(UIFullScreener, Component);

Routine UIFullScreener::Stretch() {
  while (!UIManager::Instance()) co_await engine::NextFrame{};
  co_await engine::EndOfFrame{};
  co_await engine::EndOfFrame{};
  auto* scaler = GetComponentInTopMostParent<engine::CanvasScaler>(GetObject());
  if (!scaler) co_return;
  const Object& canvas = scaler->GetObject();
  Rect& rect = *GetRect();
  // With both anchors on one point, the size delta is the size itself.
  rect.SetAnchorMin(Vec2(0.5f));
  rect.SetAnchorMax(Vec2(0.5f));
  rect.SetSizeDelta(canvas.GetRect()->Size());
  const engine::Area area = canvas.GetRect()->Local();
  Vec3 place = canvas.PointToLocal(GetObject().Position());
  // Only the height is centred on the canvas; the sideways position stays as it was.
  place.y = area.y + area.height / 2;
  GetObject().SetPosition(canvas.PointToWorld(place));
}

DEFINE_FIELDS(FitScreenSize, Component);

void FitScreenSize::OnWake() {
  const engine::Asset<Sprite> sprite = Ref<Image>(GetObject().Get<Image>())->sprite;
  if (!sprite) return;
  Ref<engine::AspectFitter> fitter = GetObject().Get<engine::AspectFitter>();
  // A screen of 0.75 with a picture of 0.5625 takes the tiny ratio; a screen no wider in shape
  // than the picture takes 1.
  fitter->ratio = ScreenAspect() > sprite->part.width / sprite->part.height ? 0.001f : 1;
}

DEFINE_FIELDS(LayoutIgnorerOnRatio, Component, m_targetElement, m_targetAnchorMin, m_targetAnchorMax,
              m_targetAnchoredPosition, m_targetMaxRatio);

void LayoutIgnorerOnRatio::OnEnable() {
  // Decided at each enabling. With the default limit of 0.57, a 9:16 screen (0.5625) keeps the
  // layout and a 3:4 screen (0.75) leaves it.
  m_targetElement->ignore = ScreenAspect() >= m_targetMaxRatio;
  if (!m_targetElement->ignore) return;
  Rect& rect = *m_targetElement->GetRect();
  rect.SetAnchorMin(m_targetAnchorMin);
  rect.SetAnchorMax(m_targetAnchorMax);
  rect.SetAnchoredPosition(m_targetAnchoredPosition);
}

DEFINE_FIELDS(AdjustItemInsideScreen, Component, &AdjustItemInsideScreen::CheckTooltipPosition);

void AdjustItemInsideScreen::CheckTooltipPosition() {
  Rect& rect = *GetRect();
  const float y = rect.AnchoredPosition().y;
  rect.SetAnchoredPosition({0, y});
  // The corners must be measured from the centred place and at the current size, so the layout is
  // rebuilt before they are read.
  engine::RebuildLayoutNow(rect);
  const engine::Camera* camera = engine::CameraOf(GetObject());
  auto isOutside = [&](Vec3 corner) { return !WholeScreen().Holds(camera ? camera->WorldToScreen(corner) : corner); };
  const auto [bottomLeft, topLeft, topRight, bottomRight] = rect.WorldCorners();
  if (isOutside(bottomLeft)) rect.SetAnchoredPosition({rect.Width() / 4, y});
  // Both tests use the centred corners, so if both fail this one wins. A width of 400 is moved to
  // 100 or -100.
  if (isOutside(topRight)) rect.SetAnchoredPosition({-rect.Width() / 4, y});
}

DEFINE_FIELDS(StrechUIHelper, NotchUIHelper);

DEFINE_FIELDS(ZarnKeepPosition, Component);

}  // namespace Kalvon::ZarnVorda
