#pragma once
// A banner that announces something in a match. Its animation shows it and lets it go again;
// the manager decides when it may appear.

#include "client/match/hud/unit_info_panel.h"

namespace Kalvon::ZarnVorda {

enum class BannerScreenPosition { Center, UpperCenter, LowerCenter };

class ZarnInGameNotification : public Component {
  DECLARE_FIELDS();

 public:
  void Show();
  void Show(std::string_view message);
  virtual void Show(EntityRefOf<ZarnUnit> /*unit*/) { Show(); }

  void FastForwardHide() { m_shouldFastForwardHide = true; }  // as soon as it has had its least time
  void FadeOutAndDisableAnimator(std::function<void()> onComplete = {});
  bool IsVisible() const;

  BannerScreenPosition ScreenPosition() const { return m_screenPosition; }
  int Priority() const { return m_priority; }
  bool AllowEnqueue() const { return m_allowEnqueue; }
  bool UseFadeImage() const { return m_useFadeImage; }

  Event<> OnHide;  // its fade out begins

 private:
  void OnFrame() override;

  Ref<Text> m_text;
  Ref<engine::Animator> m_animator;  // with the triggers "Enter" and "End"
  BannerScreenPosition m_screenPosition = BannerScreenPosition::Center;
  int m_priority = 0;
  bool m_allowEnqueue = false, m_useFadeImage = false;
  Ref<CanvasGroup> m_canvasGroup;  // without one it never ends by itself
  float m_minVisibleTime = 1;

  engine::Tween m_fadeTween;
  bool m_isVisible = false, m_shouldFastForwardHide = false;
  float m_visibleTimer = 0;
};

// In the colour of the scorer's team, with his name.
class ZarnTouchDownBanner : public ZarnInGameNotification {
  DECLARE_FIELDS();

 public:
  using ZarnInGameNotification::Show;
  void Show(EntityRefOf<ZarnUnit> unit) override;
  Colour GetTouchdownBannerColor(EntityRefOf<ZarnUnit> unit) const;
  void LoadTeamColours();  // well before the first touchdown: the banner itself sleeps until then

 private:
  Ref<GameUnitInfoUI> m_unitInfo;
  Ref<Image> m_favoriteTeamBackground;
  Colour m_favoriteTeamDefaultColor;
  std::optional<Colour> m_localColor, m_opponentColor;
};

// A row of bars that lean away from a moving centre, and fade with their distance from it.
class BannerHalfTimeBar : public Component {
  DECLARE_FIELDS();

  void OnFrame() override;

  std::vector<Ref<Image>> m_bars;
  float m_maxDistance = 1;  // distances in the units of its own object
  Ref<Object> m_center;
  float m_angleVariation = 15, m_initialAngle = 90, m_angleVariationDistance = 1;
};

}  // namespace Kalvon::ZarnVorda
