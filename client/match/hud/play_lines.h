#pragma once
// What shows a called play on the field.

#include "client/match/effects/curved_line.h"
#include "platform/engine/draw/renderers.h"

namespace Kalvon::ZarnVorda {

// The arc of a pass, and its shadow on the grass.
class PassLineUI : public Component {
  DECLARE_FIELDS();

 public:
  CurvedLine& Line() const { return *m_line; }
  void UpdateLine(float progress);  // kept within 0 to 1
  void SetAlpha(float alpha);

 private:
  Ref<CurvedLine> m_line;
  Ref<engine::LineRenderer> m_shadow;
  float m_shadowYPosition = 0;
};

// Arrows that swing to mark a run.
class PlayTypeRunFeedBackUI : public Component {
  DECLARE_FIELDS();

 public:
  void Activate(Colour colour);
  void Deactivate();
  void ChangeColor(Colour colour);
  void ChangeAlpha(float share);  // of the alpha with which it was activated

 private:
  Routine SwingArrows();

  std::vector<Ref<engine::SpriteRenderer>> m_sprites;
  std::vector<Ref<Object>> m_arrows;
  float m_initialAlpha = 1;
  bool m_activate = false;
};

}  // namespace Kalvon::ZarnVorda
