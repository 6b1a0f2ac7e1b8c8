/*
 * Sends a record of the tutorial match at intervals measured on the match clock. Setup starts a
 * routine that compares the time left with that of the last record on each frame until the match
 * is over. When enough has been played, the record is built from the match, the tutorial step and
 * the statistics chosen in the layout, and handed to the analytics dispatcher. Building a record
 * also moves the mark from which the next interval is measured.
 */
#include "client/tutorial/match_analytics.h"

#include "game/match/kalvon_game_match.h"
#include "game/match/match_stats_utils.h"
#include "game/tutorial/handler_lookup.h"
#include "game/tutorial/tutorial_match.h"
#include "platform/base/date_time.h"
#include "platform/base/json.h"
#include "platform/simulation/float_conversion.h"
#include "sdk/analytics/analytics_bodies.h"
#include "sdk/analytics/analytics_data.h"
#include "sdk/analytics/analytics_dispatcher.h"
#include "sdk/core/clock.h"
#include "sdk/core/core.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {
namespace {

// Templates carry only the key and the name; MatchStatsUtils is given them and returns the
// statistics with values.
MatchAnalyticsData::List TemplatesOf(const std::vector<ZarnSendTutorialMatchAnalytics::Statistic>& statistics) {
  MatchAnalyticsData::List templates;
  for (const auto& statistic : statistics) templates.push_back({statistic.statKey, statistic.statName});
  return templates;
}

// A number is stored directly, counts become a map by name, and a list becomes a nested map
// through recursion. A list "passing" that holds "yards" with 12 ends up as {"passing": {"yards":
// 12}}.
void AddStatistic(base::Value& map, const MatchAnalyticsData& statistic) {
  base::Value value = base::Value::Map();
  if (const auto* number = std::get_if<std::int32_t>(&statistic.statsValue)) {
    value = *number;
  } else if (const auto* counts = std::get_if<MatchAnalyticsData::Counts>(&statistic.statsValue)) {
    for (const auto& [name, count] : *counts) value.Set(name, count);
  } else {
    for (const auto& part : std::get<MatchAnalyticsData::List>(statistic.statsValue)) AddStatistic(value, part);
  }
  map.Set(statistic.statName, value);
}

base::Value StandingOf(Frame& f, int teamIdx) {
  const User& user = f.GetUser(teamIdx);
  return base::Value::Map({{"score", f.GetTeam(teamIdx).score},
                           {"energy", ToFloat(user.manaBar.value)},
                           {"playing_mode", f.GetGameData().IsOffenseTeam(&user) ? "offense" : "defense"}});
}

}  // namespace

DEFINE_FIELDS(ZarnSendTutorialMatchAnalytics, Component, m_showLogs, m_unitStats, m_teamStats);

void ZarnSendTutorialMatchAnalytics::OnStart() { RegisterTutorialHandler<ITutorialMatchAnalyticsHandler>(*this); }

// Begins a new series: numbering restarts at 1, and the earlier routine is stopped before the next
// one runs, or both would send.
void ZarnSendTutorialMatchAnalytics::Setup(const std::string& matchAnalyticsPrefix, float secondsBetweenCalls) {
  m_analyticsPrefix = matchAnalyticsPrefix;
  m_matchAnalyticsIntervalInSeconds = secondsBetweenCalls;
  m_analyticStep = 1;
  StopAnalytics();
  m_check = Run(CheckInterval());
}

Routine ZarnSendTutorialMatchAnalytics::CheckInterval() {
  // The first interval counts from the time left at the start. The match is read only while it
  // isn't over.
  if (!TutorialMatch::IsOver()) m_analyticsLastSendTime = KalvonGameMatch::Current()->TimeLeft();
  while (!TutorialMatch::IsOver()) {
    // The match clock runs down, so the earlier value is the larger: 120 at the last record and 90
    // now make 30 played. Time when the clock stands still doesn't count.
    const float played = m_analyticsLastSendTime - KalvonGameMatch::Current()->TimeLeft();
    // The check for more than 0 keeps an interval of 0 from sending on every frame while the clock
    // is stopped.
    if (played > 0 && played >= m_matchAnalyticsIntervalInSeconds) SendMatchAnalytics();
    co_await engine::NextFrame{};
  }
}

void ZarnSendTutorialMatchAnalytics::SendMatchAnalytics() {
  const base::Value record = GetMatchStats();
  // An empty record means that something needed was not there. The step number isn't used up and
  // the mark hasn't moved, so the next frame may try again.
  if (record.Entries().empty()) return;
  // Raised after the record is built, so the first one carries step 1.
  ++m_analyticStep;
  using namespace SDK::Analytics;
  const auto data = CreateAnalyticsData(TableName::Player, EventTag::Ftue_start, CreateHeaderPlayer(), record);
  SDK::AnalyticsDispatcher::SendEvent(EventTag::Ftue_start, data, kAnalyticsEvent);
}

base::Value ZarnSendTutorialMatchAnalytics::GetMatchStats() {
  const SDK::Tutorial* tutorial = CurrentTutorialManager() ? CurrentTutorialManager()->CurrentTutorial() : nullptr;
  // Tested before any member is changed, so a failed attempt leaves the time stamps as they were.
  if (m_teamStats.empty() || !TutorialMatch::GameData() || !tutorial) return base::Value::Map();
  const KalvonGameMatch& match = *KalvonGameMatch::Current();
  Frame& f = *match.CurrentFrame();
  const base::DateTime now = match.GetCore().Clock()->Time();
  const std::int64_t milliseconds = base::ToUnixTimestampMiliSeconds(now);
  const std::int64_t last = std::exchange(m_lastTimeStamp, milliseconds);
  const std::int64_t between = m_analyticStep < 1 ? 0 : milliseconds - last;
  const auto* hints = FindTutorialHandler<IJustInTimeHandler>();
  const bool hasHint = hints && !hints->LastCompletedJit().empty();
  // Marks the start of the next interval for CheckInterval.
  m_analyticsLastSendTime = match.TimeLeft();

  // Step 3 with the prefix "7" gives "7.03". The time text is cut after the seconds, and 5007
  // milliseconds are written as "5.007", with zeros filling the fraction. Without a completed hint
  // the last entry holds an empty value.
  base::Value record = base::Value::Map({
      {"ftue_microstep_id", fmt::format("{}.{:02}", m_analyticsPrefix, m_analyticStep)},
      {"timestamp", base::ToIsoText(now).substr(0, 19) + "Z"},
      {"seconds_between_calls", fmt::format("{}.{:03}", between / 1000, between % 1000)},
      {"ftue_step_name", std::to_string(tutorial->CurrentIndex())},
      {"ftue_tag", GetObject().tag},
      {"match_id", match.MatchID()},
      {"match_time_remaining", static_cast<std::int32_t>(std::nearbyint(match.TimeLeft()))},
      {"down", std::int32_t{f.GetGameData().currentState.downs}},
      {"last_completed_jit_microstep", hasHint ? base::Value(hints->LastCompletedJit()) : base::Value()},
  });
  int teamIdx = 0;
  for (const MatchAnalyticsData& team :
       MatchStatsUtils::GetMatchStats(match.LocalPlayerIndex(), TemplatesOf(m_unitStats), TemplatesOf(m_teamStats))) {
    base::Value group = StandingOf(f, teamIdx++);
    // The statistics join score, energy and playing mode in the same map, so a statistic named
    // like one of these would collide with it.
    for (const auto& statistic : std::get<MatchAnalyticsData::List>(team.statsValue)) AddStatistic(group, statistic);
    record.Set(team.statName, group);
  }
  // Logged when the record is built, before it is handed to the dispatcher.
  if (m_showLogs) Logger::Log("[ZarnSendTutrialMatchAnalytics] Sending match analytics: {}", base::WriteJson(record));
  return record;
}

}  // namespace Kalvon::ZarnVorda
