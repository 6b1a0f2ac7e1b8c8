#pragma once
// Says why a touch on the field has played nothing. One warning shows at a time, and rises slowly.

#include "client/match/units/alpha_animation.h"

namespace Kalvon::ZarnVorda {

class FloatingWarnings : public Component {
  DECLARE_FIELDS();

 public:
  enum class Kind { NotEnoughEnergy, NoCardSelected, MaxPlayers, DoubleEnergy };

  void Show(Kind kind);
  void Hide();

 private:
  static constexpr float kFloatingTextSpeed = 10;  // units of the layout in a second

  void OnFrame() override;

  Ref<AlphaAnimation> m_notEnoughEnergy, m_noCardSelected, m_maxPlayers, m_doubleEnergy;  // each at 0 0
  Ref<AlphaAnimation> m_shown;
};

}  // namespace Kalvon::ZarnVorda
