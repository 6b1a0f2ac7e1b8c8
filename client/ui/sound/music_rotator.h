#pragma once
// Changes the menu's song from time to time.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

class ZarnMusicRotator : public Component {
  DECLARE_FIELDS();

 public:
  void StartTimer();
  void StopTimer() { m_timerIsRunning = false; }

 private:
  void OnFrame() override;

  float m_defaultTime = 120, m_timeRemaining = 120;
  bool m_timerIsRunning = false;
};

}  // namespace Kalvon::ZarnVorda
