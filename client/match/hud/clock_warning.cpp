// Pulses behind the clock in the last seconds of each half and of overtime.

#include <cmath>

#include "client/match/stage/quantum_helper.h"
#include "client/ui/common/timed_routines.h"
#include "platform/simulation/float_conversion.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {

// Works out each frame how much is left of the current half or of overtime, switches the
// background on at m_startTime or less, and starts one pulse for each new whole second.
class UITimerBackgroundIndicator : public Component {
  FIELDS(UITimerBackgroundIndicator, Component, m_background, m_animationCurve, m_finalAlpha, m_startTime,
         m_initialOffset, m_firstHalfColor, m_secondHalfColor, m_overtimeColor);

  void OnWake() override { m_background->SetEnabled(false); }

  void OnFrame() override {
    Frame* f = QuantumHelper::CurrentFrame();
    if (!f) return;
    const DebugConfigFields& config = f->GetDebugConfig()->fields;
    const MatchState state = f->GetMatchState()->matchState;
    const float half = ToFloat(config.matchTimeOverride * FP_0_50);
    float remaining = ToFloat(f->GetTimer()->value);
    // With a match of 180 and half time on, 97 left is 7 before the half and shows the warning; 90
    // left is already the second half.
    const bool firstHalf = config.activateHalfTime && state == MatchState::Normal && remaining > half;
    if (firstHalf) remaining -= half;

    if (remaining > static_cast<float>(m_startTime)) {
      StopAll();
      return m_background->SetEnabled(false);
    }
    const int seconds = static_cast<int>(remaining);
    if (!m_background->Enabled()) {
      // After the last pulse has switched the background off, the remaining frames below one
      // second must not switch it on again.
      if (seconds <= 0) return;
      m_background->SetEnabled(true);
      m_background->colour = state == MatchState::Overtime ? m_overtimeColor
                             : firstHalf                   ? m_firstHalfColor
                                                           : m_secondHalfColor;
    }
    // The step from 7.02 to 6.99 changes the second from 7 to 6 and pulses; 6.95 after it does
    // not.
    if (std::exchange(m_currentSeconds, seconds) != seconds) Pulse(seconds);
  }

  void Pulse(int seconds) {
    const float inset = seconds >= m_startTime ? m_initialOffset : 0;
    m_background->GetRect()->SetOffsetMin(Vec2(inset));
    m_background->GetRect()->SetOffsetMax(Vec2(-inset));
    const bool last = seconds < 1;
    // An older pulse must stop first, or both would write the alpha.
    StopAll();
    Run(CoroutinesUtils::Lerp(
        last ? 3 : 0.8f, 0, 1, [this](float t) { m_background->colour.a = m_animationCurve.At(t) * m_finalAlpha; },
        [this, last] { m_background->SetEnabled(!last); }));
  }

  Ref<Image> m_background;
  engine::Curve m_animationCurve;
  float m_finalAlpha = 1, m_initialOffset = 0;
  int m_startTime = 10;
  Colour m_firstHalfColor, m_secondHalfColor, m_overtimeColor;
  int m_currentSeconds = 0;
};

}  // namespace Kalvon::ZarnVorda
