#pragma once
// Before the snap, a pulsing band over the player's side of the line counts the seconds down and names the play.

#include "client/engine.h"
#include "platform/engine/draw/renderers.h"
#include "sim/schema/enumerations.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

class RelocateIndicatorUI : public Component {
  DECLARE_FIELDS();

 public:
  bool IsEnabled() const { return Band().ActiveSelf(); }
  PlayType TempPlayType() const { return m_tempPlayType; }  // what the dragged card would lead to
  void SetTempPlayType(PlayType playType) { m_tempPlayType = playType; }

 private:
  void OnStart() override;
  void OnFrame() override;
  void OnTimerStarted();
  void UpdateTimer(Frame& f);
  std::string PlayTypeText(Frame& f) const;
  Object& Band() const { return *m_background->GetObject().Parent(); }  // its x and y are the field's

  Ref<engine::WorldText> m_timer, m_playtype;  // they share a parent, which turns with the field
  Ref<engine::SpriteRenderer> m_background;
  float m_verticalSizeOffset = 0;

  bool m_showPlayTypeText = true;
  Colour m_originalColor;
  PlayType m_tempPlayType = PlayType::None;
};

}  // namespace Kalvon::ZarnVorda
