#pragma once
// A label that counts down to a time of the server's clock, or up, once a second.

#include "client/engine.h"
#include "platform/base/date_time.h"

namespace Kalvon::ZarnVorda {

class UITimer : public Component {
  DECLARE_FIELDS();

 public:
  void Setup(base::DateTime endTime);  // an end in the past shows the ready text and does not run
  void Pause() { m_isRunning = false; }
  void Resume();
  void UpdateUI();

  std::int64_t CurrentTimeSpan() const;  // elapsed, in milliseconds
  base::DateTime EndTime() const { return m_endTime; }
  void SetEndTime(base::DateTime endTime) { m_endTime = endTime; }
  bool IsCountDown() const { return m_isCountDown; }
  void SetIsCountDown(bool countDown) { m_isCountDown = countDown; }
  bool IsRunning() const { return m_isRunning; }
  void SetIsRunning(bool running) { m_isRunning = running; }

  engine::LayoutEvent<> OnTick, OnComplete;

  // "03:02:05"; whole days are dropped, and less than nothing is nothing.
  static std::string GetTimeTextFromSeconds(double timeAsSeconds);
  static std::string GetTimeTextFromMs(std::int64_t timeAsMilliseconds);
  static std::string GetTimeTextFromDateTime(base::DateTime dateTime);

 private:
  void OnFrame() override;

  Ref<Text> m_timerText;
  std::string m_onReadyTextLocKey;
  base::DateTime m_endTime;
  bool m_isCountDown = false, m_isRunning = false;
  double m_elapsedTimeSeconds = 0, m_endTimeSeconds = 0;
};

}  // namespace Kalvon::ZarnVorda
