#pragma once
// Arrows and circles. They are drawn in the x and y of their parent, which lies flat on the field,
// from sprites of size 1.

#include "client/engine.h"
#include "platform/engine/draw/renderers.h"

namespace Kalvon::ZarnVorda {

class UIArrow : public Component {
  DECLARE_FIELDS();

 public:
  enum class ArrowStyle { Arrow, Circle };  // of the head

  struct Look {
    ArrowStyle style = ArrowStyle::Arrow;
    bool showCircleOutline = false;  // around the tail
    Colour color{};
    Vec2 headSize{0.5f, 1};
    float bodyWidth = 0.2f, circleSize = 1;
  };
  // The arrow fades in and out, and then destroys itself.
  struct Show {
    bool animateArrowLength = false;
    float duration = 0.5f, fadeDuration = 0.1f;
  };

  void InitializeArrow();  // white
  void InitializeArrow(Vec2 origin, Vec2 target, const Look& newLook, std::optional<Show> show = {});
  void UpdateStyle();
  void UpdateArrow(float animationProgress = 1);  // nothing is drawn before, unless there is a show
  void UpdateArrow(Vec2 origin, Vec2 target);

  Vec2 startPoint{0}, endPoint{0, 2};
  Look look;
  Colour animatedColor;  // what the next UpdateArrow paints
  Ref<engine::SpriteRenderer> arrowHead, circleHead, arrowBody, circleOutline;

 private:
  void OnFrame() override;

  std::optional<Show> m_show;
  float m_timer = 0;
};

// It pulses while it is shown, and destroys itself when it has faded out.
class UICircleOutline : public Component {
  DECLARE_FIELDS();

 public:
  void Activate(Vec2 position, float duration, float fadeDuration, Colour color);  // may be called again
  void Deactivate(float time);

 private:
  void OnFrame() override;
  Routine Show(float duration, float fadeDuration);
  Routine Fade(float from, float to, float time);
  Routine FadeOut(float time);

  Ref<engine::SpriteRenderer> m_spriteRenderer;
  std::optional<Vec3> m_initialScale;
  float m_pulse = 0;
  bool m_onDeactivate = false;
};

}  // namespace Kalvon::ZarnVorda
