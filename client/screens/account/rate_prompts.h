#pragma once
// Two ways of asking the player to rate the game.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

// Beside a button.
class RateButton : public Component {
  DECLARE_FIELDS();
  void OnWake() override;

  bool m_preRate = true;  // the game's own stars come first
};

// For the tutorial: the experiment "PrePrompt" decides whether the stars come first.
struct ExperimentRateAppHandler {
  static void Show(std::function<void()> completedCallback);
};

}  // namespace Kalvon::ZarnVorda
