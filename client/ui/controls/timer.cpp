/*
 * Adds up the frame steps while running and rewrites the label only when a whole second has been
 * passed, so the text is not rebuilt in every frame. Setup turns the end time into a span once;
 * from then on the count follows the engine's clock, and a later SetEndTime changes what EndTime
 * returns but not the countdown. Pause keeps the elapsed time, and Resume goes on from it.
 */
#include "client/ui/controls/timer.h"

#include <cmath>

#include "client/ui/text/zarn_loc.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(UITimer, Component, m_timerText, m_onReadyTextLocKey, OnTick, OnComplete);

void UITimer::Setup(base::DateTime endTime) {
  const std::int64_t remaining = base::CalculateRemainingTime(endTime, true, false);
  m_endTime = endTime;
  m_elapsedTimeSeconds = 0;
  m_isCountDown = true;
  m_isRunning = remaining > 0;
  // Milliseconds become seconds, so 90500 gives 90.5. A time already past gives 0, and UpdateUI
  // then finds 0 < 0 false and picks the ready text if there is a key.
  m_endTimeSeconds = m_isRunning ? remaining / 1000.0 : 0;
  UpdateUI();
}

void UITimer::Resume() {
  m_isRunning = true;
  UpdateUI();
}

void UITimer::UpdateUI() {
  if (m_elapsedTimeSeconds < m_endTimeSeconds || base::IsBlank(m_onReadyTextLocKey)) {
    m_timerText->text =
        GetTimeTextFromSeconds(m_isCountDown ? m_endTimeSeconds - m_elapsedTimeSeconds : m_elapsedTimeSeconds);
  } else {
    m_timerText->text = ZarnLoc::GetTranslationOrDefault(m_onReadyTextLocKey);
  }
}

void UITimer::OnFrame() {
  if (!m_isRunning) return;
  const double wholeBefore = std::floor(m_elapsedTimeSeconds);
  m_elapsedTimeSeconds += engine::Time().step;
  // From 1.98 a step of 0.05 leads to 2.03 and one tick. A frame longer than a second also ticks
  // just once.
  if (std::floor(m_elapsedTimeSeconds) > wholeBefore) {
    OnTick.Raise();
    UpdateUI();
  }
  if (m_elapsedTimeSeconds > m_endTimeSeconds) {
    m_isRunning = false;  // first, so that a listener may set up the next countdown
    OnComplete.Raise();
  }
}

std::int64_t UITimer::CurrentTimeSpan() const { return std::llround(m_elapsedTimeSeconds * 1000); }

std::string UITimer::GetTimeTextFromSeconds(double timeAsSeconds) {
  return GetTimeTextFromMs(std::llround(timeAsSeconds * 1000));
}

std::string UITimer::GetTimeTextFromMs(std::int64_t timeAsMilliseconds) {
  return base::ToTimeText(std::max<std::int64_t>(timeAsMilliseconds, 0));
}

std::string UITimer::GetTimeTextFromDateTime(base::DateTime dateTime) {
  return GetTimeTextFromMs(dateTime.milliseconds - dateTime.Day() * base::DayMs);
}

}  // namespace Kalvon::ZarnVorda
