/*
 * Offers the challenges of the current day and takes each from a reached target, through a
 * completion mark at the backend, to a claimed reward. Progress objects hold only pointers, so
 * their answers come from the profile's daily statistics and from two sets of daily key and id,
 * one for marks and one for claims. Load fills both sets, and MarkCompleted and Claim add to them
 * after the backend's answer. Two kinds of day meet here: the weekday in the game's zone chooses
 * the challenges, while the daily key, the start of the statistics in milliseconds, names the day
 * to the backend.
 */
#include "sdk/liveops/progression/daily_challenges.h"

#include "platform/base/profiler.h"
#include "sdk/analytics/analytics.h"
#include "sdk/backend/backend_client.h"
#include "sdk/core/clock.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/conditions.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/liveops/notifications/notification_tracker.h"
#include "sdk/liveops/notifications/reward_badges.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

constexpr std::int64_t ChallengesCheckIntervalMs = 1000;
constexpr const char* LastNoticeKey = "lastNotificationOfNewDailyChallenges";

std::int64_t DayInGameZone(base::DateTime time) { return base::ChangeTimeZone(time).Day(); }

const char* WeekdayInGameZone(base::DateTime time) { return WeekdayName(DayInGameZone(time)); }

// The key is milliseconds and is reduced to its UTC day number, while today is first moved to the
// game's zone. A key of 172800000 is day 2, and matches as long as the game's zone also has day 2.
bool IsKeyOfToday(base::DateTime today, std::int64_t dailyKey) {
  return DayInGameZone(today) == base::DateTime{dailyKey}.Day();
}

// Logs an error on refusal, so it belongs to actual attempts to mark or claim. The periodic check
// tests quietly through CanMarkCompleted instead.
bool CheckChallengeReady(const DailyChallengesProgress& progress) {
  if (progress.IsReadyToBeClaimed()) return true;
  Logger::LogError("Can't be claimed, already claimed or not ready. ID: {}", progress.ID());
  return false;
}

}  // namespace

const std::string& DailyChallengesProgress::ID() const { return m_definition->id; }

float DailyChallengesProgress::Target() const { return static_cast<float>(m_definition->value); }

float DailyChallengesProgress::Current() const {
  const DailyStatistics& day = m_core->User()->DailyStatistics();
  // Counters left over from another day count as 0, so they cannot complete a challenge of today.
  // A counter that is missing or is no number is 0 too.
  return day.IsTodayStatistics() ? base::ToFloat(day.statistics[m_definition->field]).value_or(0) : 0;
}

bool DailyChallengesProgress::IsClaimed() const { return m_core->DailyChallenges()->IsDailyChallengesClaimed(ID()); }

std::int64_t DailyChallengesProgress::GetDailyKey() const {
  const DailyStatistics& day = m_core->User()->DailyStatistics();
  // CompletedDailyChallenges::ReadAll drops dates of 0 or less, so the 0 returned here matches no
  // record read by it.
  return day.IsTodayStatistics() ? day.startDate : 0;
}

std::int64_t DailyChallengesProgress::RemainingTime() const {
  return m_core->User()->DailyStatistics().RemainingTime();
}

bool DailyChallengesProgress::IsTodayChallenge(base::DateTime today) const {
  return m_definition->challenges.contains(WeekdayInGameZone(today));
}

bool DailyChallengesProgress::IsTodayExtraChallenge(base::DateTime today) const {
  return m_definition->extraChallenges.contains(WeekdayInGameZone(today));
}

std::string DailyChallengesProgress::ToString() const {
  return fmt::format("ID: {} field: {} current: {} target: {} claimed:{}", ID(), m_definition->field, Current(),
                     m_definition->value, base::TextOf(Value(IsClaimed())));
}

void DailyChallenges::Initialize() {
  // The progress objects point at the definitions in the game data, which must therefore outlive
  // them. Clearing first drops the pointers of an earlier run.
  m_progress.Clear();
  for (const DailyChallengesDefinition& definition : m_core.GameData()->dailyChallenges) {
    m_progress.Add(definition.id, DailyChallengesProgress(m_core, definition));
  }
}

// Every question names its day, so the records of other days do no harm. Nor does this need the clock, which the first
// profile is ahead of.
void DailyChallenges::Load(const std::vector<CompletedDailyChallenges>* records) {
  if (!records) {
    Logger::LogWarning("No DailyChallenges in persistent data!");
    return;
  }
  for (const CompletedDailyChallenges& record : *records) {
    // A claimed entry goes only into m_claimed, any other into m_marked. Sets ignore duplicates,
    // so loading the same records again changes nothing.
    for (const auto& [id, isClaimed] : record.challenges) (isClaimed ? m_claimed : m_marked).emplace(record.date, id);
  }
}

std::vector<DailyChallengesProgress> DailyChallenges::GetProgress() const {
  return Today(&DailyChallengesProgress::IsTodayChallenge);
}

bool DailyChallenges::CanGetExtraChallenges() const {
  // True as well when the day has no regular challenges, because all_of holds for an empty list.
  // The extra ones are then offered at once.
  return std::ranges::all_of(GetProgress(), &DailyChallengesProgress::IsClaimed);
}

std::vector<DailyChallengesProgress> DailyChallenges::GetExtraProgress() const {
  if (!CanGetExtraChallenges()) return {};
  return Today(&DailyChallengesProgress::IsTodayExtraChallenge);
}

std::vector<DailyChallengesProgress> DailyChallenges::Today(DayTest isOfDay) const {
  // The clock is read once, so that all challenges are tested against the same day even when
  // midnight passes during the loop.
  const base::DateTime today = m_core.Clock()->Time();
  std::vector<DailyChallengesProgress> found;
  for (const DailyChallengesProgress& progress : m_progress) {
    if ((progress.*isOfDay)(today)) found.push_back(progress);
  }
  return found;
}

const DailyChallengesProgress* DailyChallenges::GetDailyChallengesProgress(std::string_view id) const {
  return m_progress.Find(id);
}

bool DailyChallenges::IsDailyChallengesClaimed(std::string_view id) const {
  const DailyChallengesProgress* progress = m_progress.Find(id);
  // The key is that of the current statistics, so a claim made on an earlier day does not count
  // today. An unknown id is reported as not claimed.
  return progress && m_claimed.contains({progress->GetDailyKey(), progress->ID()});
}

std::int64_t DailyChallenges::RemainingTime() const {
  const base::DateTime now = base::ChangeTimeZone(m_core.Clock()->Time());
  // Counts to the last millisecond of the day, not to the next midnight. At 10 ms into day 3 this
  // is 4 * DayMs - 1 - (3 * DayMs + 10), or DayMs - 11; in the last millisecond it is 0.
  return (now.Day() + 1) * base::DayMs - 1 - now.milliseconds;
}

std::string DailyChallenges::RemainingTimeToString() const { return base::ToTimeText(RemainingTime()); }

void DailyChallenges::CheckCompletedDailyChallenges() {
  const std::int64_t now = base::Profiler::TimeMs();
  // Besides the interval, a mark still under way holds the check back, so this method never has
  // two requests running.
  if (now < m_nextCheck || (m_marking && !m_marking->Done())) return;
  m_nextCheck = now + ChallengesCheckIntervalMs;

  const base::DateTime today = m_core.Clock()->Time();
  for (const DailyChallengesProgress& progress : GetProgress()) {
    if (!CanMarkCompleted(today, progress)) continue;
    // The task is kept so that later checks can ask whether it is done. The loop stops after one
    // challenge, and the others wait for later checks.
    m_marking = MarkCompleted(progress.ID());
    base::Detach(*m_marking);
    return;
  }
}

bool DailyChallenges::HasMarkCompleted(base::DateTime today, const std::string& id) const {
  // A mark is stored under its exact key, but only the day is known here, so the whole set is
  // searched instead of looked up.
  return std::ranges::any_of(m_marked,
                             [&](const auto& mark) { return mark.second == id && IsKeyOfToday(today, mark.first); });
}

// For some hours the backend's day may not be that of the game's time zone: a mark under either of them counts.
bool DailyChallenges::CanMarkCompleted(base::DateTime today, const DailyChallengesProgress& progress) const {
  return progress.IsReadyToBeClaimed() && !HasMarkCompleted(today, progress.ID()) &&
         !m_marked.contains({progress.GetDailyKey(), progress.ID()});
}

Task<> DailyChallenges::MarkCompleted(std::string id) {
  const DailyChallengesProgress* progress = m_progress.Find(id);
  if (!progress || progress->IsClaimed() || !CheckChallengeReady(*progress)) co_return;
  // This refers into the game data and is read again after the request, so the definitions must
  // stay in place until then.
  const DailyChallengesDefinition& challenge = progress->Definition();
  // Taken before the request: the statistics may have moved to another day when the answer comes,
  // and the mark belongs to the day that was sent.
  const std::int64_t day = progress->GetDailyKey();

  const Transaction transaction("DailyChallengeMarkCompleted");
  const CloudScriptResult result =
      co_await m_core.BackendClient()->DailyChallengesMarkAsCompleted(id, day, transaction);
  // A conflict is recorded like a success, which stops the check from asking again. Other failures
  // leave no mark, so a later check repeats the request.
  if (result.Succeeded() || result.code == ResponseCode::CONFLICT) m_marked.emplace(day, id);
  if (result.code != ResponseCode::READY) co_return;  // the first mark of all
  Analytics::SendDiveEvent(Analytics::EventTag::Challenge_completed, Value::Map({{"achievement_name", id},
                                                                                 {"progress_required", challenge.value},
                                                                                 {"progress_type", challenge.field}}));
}

Task<std::optional<ItemCollection>> DailyChallenges::Claim(std::string id) {
  // An unknown id ends here, before the event is raised.
  if (!m_progress.ContainsKey(id)) co_return std::nullopt;
  const DailyChallengesProgress progress = m_progress.GetValue(id);
  const std::int64_t day = progress.GetDailyKey();  // it may be another when the answer comes
  const std::optional<ItemCollection> items = co_await RequestReward(progress);
  // The claim is recorded before the event, so that listeners who ask IsClaimed already see it.
  if (items) m_claimed.emplace(day, id);
  DailyChallengesClaimedEvent.Raise(progress, items);
  if (items) m_core.User()->NotifyUserItemsChanged();
  co_return items;
}

Task<std::optional<ItemCollection>> DailyChallenges::RequestReward(DailyChallengesProgress progress) {
  if (!CheckChallengeReady(progress)) co_return std::nullopt;
  const Transaction transaction("ClaimDailyChallenge");
  const auto answer =
      co_await m_core.BackendClient()->ClaimDailyChallenges(progress.ID(), progress.GetDailyKey(), transaction);
  if (!answer.success) {
    co_await m_core.User()->RefreshProfileAsync();  // this request leaves the profile to its callers
    co_return std::nullopt;
  }
  // A success without data gives an empty collection, not nullopt, so Claim still records the
  // challenge as claimed.
  const ItemCollection items = answer.data.value_or(ItemCollection());
  Analytics::SendGameReward(progress.Definition(), items.Items());
  co_return items;
}

bool DailyChallenges::HasNewDailyChallenges() {
  const std::int64_t stamp = DayInGameZone(m_core.Clock()->Time()) * base::DayMs;
  // The member is first reset to the stored stamp and becomes today's only when the answer is
  // true. Nothing is stored here, so the answer stays true through the day until
  // SetNotificationNewDailyChallenges has written the stamp.
  m_lastNotificationNewDailyChallenges = GetLastNotificationNewDailyChallenges();
  if (stamp == m_lastNotificationNewDailyChallenges || GetProgress().empty()) return false;
  m_lastNotificationNewDailyChallenges = stamp;
  return true;
}

std::int64_t DailyChallenges::GetLastNotificationNewDailyChallenges() const {
  return base::ToLong(m_core.User()->GetCustomData(LastNoticeKey)).value_or(0);
}

void DailyChallenges::SetNotificationNewDailyChallenges() {
  // Writes whatever HasNewDailyChallenges left in the member, so that must have run before;
  // otherwise the initial 0 is stored. The write is not awaited.
  base::Detach(m_core.User()->SetCustomDataByKey(LastNoticeKey, m_lastNotificationNewDailyChallenges));
}

Task<bool> DailyChallenges::ShowNotification(std::function<void()> action) {
  const std::vector<NotificationPtr> notices =
      m_core.NotificationTracker()->GetNotificationsFiltered([](const Notification& notification) {
        return notification.Type() == DailyChallengesNotificationsProvider::NotificationTypeNewChallenges;
      });
  if (notices.empty()) co_return false;
  // The notices are cleared one after another, and the stamp and the action follow only when the
  // last one is done.
  for (const NotificationPtr& notice : notices) co_await notice->ClearAsync();
  SetNotificationNewDailyChallenges();
  if (action) action();
  co_return true;
}

}  // namespace Kalvon::SDK
