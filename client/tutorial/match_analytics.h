#pragma once
// Tells the measuring service every few seconds how a tutorial's match stands.

#include "client/engine.h"
#include "game/tutorial/handlers.h"
#include "platform/base/date_time.h"
#include "platform/base/value.h"

namespace Kalvon::ZarnVorda {

class ZarnSendTutorialMatchAnalytics : public Component, public ITutorialMatchAnalyticsHandler {
 public:
  struct Statistic {
    std::string statKey, statName;
    RECORD(statKey, statName)
  };

  DECLARE_FIELDS();

 public:
  static constexpr char kAnalyticsEvent[] = "tutorialMatchTimeStep";

  void Setup(const std::string& matchAnalyticsPrefix, float secondsBetweenCalls) override;  // of the match's clock
  void StopAnalytics() override { Stop(m_check); }
  void SendMatchAnalytics();

  base::Value GetMatchStats();  // empty without team statistics, a match or a tutorial

 private:
  void OnStart() override;
  Routine CheckInterval();

  bool m_showLogs = false;
  std::vector<Statistic> m_unitStats, m_teamStats;

  std::string m_analyticsPrefix;
  float m_matchAnalyticsIntervalInSeconds = 0, m_analyticsLastSendTime = 0;
  int m_analyticStep = 0;
  std::int64_t m_lastTimeStamp = base::DateTime::Earliest;  // Unix milliseconds
  engine::RoutineHandle m_check;
};

}  // namespace Kalvon::ZarnVorda
