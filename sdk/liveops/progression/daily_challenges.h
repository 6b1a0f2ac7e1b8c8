#pragma once
// Goals on the statistics of the day, which change with the weekday.
//
//   the counter reaches the target -> marked as completed at the backend -> claimed by the player
//
// Once all regular challenges of a day are claimed, its extra ones are offered.

#include <functional>
#include <set>

#include "platform/base/event.h"
#include "platform/base/listed_values_dictionary.h"
#include "platform/base/task.h"
#include "sdk/gamedata/items.h"
#include "sdk/liveops/progression/daily_statistics.h"

namespace Kalvon::SDK {

class Core;
struct DailyChallengesDefinition;

// Keeps no counter of its own: every question reads the profile of the moment.
class DailyChallengesProgress {
 public:
  DailyChallengesProgress(Core& core, const DailyChallengesDefinition& definition)
      : m_core(&core), m_definition(&definition) {}

  const DailyChallengesDefinition& Definition() const { return *m_definition; }
  const std::string& ID() const;
  float Target() const;
  float Current() const;  // 0 while the statistics are not today's
  bool IsClaimed() const;
  bool IsReadyToBeClaimed() const { return Current() >= Target() && !IsClaimed(); }
  bool IsNotFinished() const { return Current() < Target(); }
  std::int64_t GetDailyKey() const;  // what the backend calls today; 0 while the statistics are not today's
  std::int64_t RemainingTime() const;

  // By the weekday in the game's time zone.
  bool IsTodayChallenge(base::DateTime today) const;
  bool IsTodayExtraChallenge(base::DateTime today) const;

  std::string ToString() const;

 private:
  Core* m_core;
  const DailyChallengesDefinition* m_definition;
};

class DailyChallenges : public base::Lifetime {
 public:
  explicit DailyChallenges(Core& core) : m_core(core) {}
  ~DailyChallenges() { EndLifetime(); }

  void Initialize();                                                // once the game data is there
  void Load(const std::vector<CompletedDailyChallenges>* records);  // of every profile document; it only adds

  std::vector<DailyChallengesProgress> GetProgress() const;  // today's regular ones
  bool CanGetExtraChallenges() const;
  std::vector<DailyChallengesProgress> GetExtraProgress() const;
  const DailyChallengesProgress* GetDailyChallengesProgress(std::string_view id) const;
  bool IsDailyChallengesClaimed(std::string_view id) const;

  std::int64_t RemainingTime() const;  // of the day in the game's time zone, milliseconds
  std::string RemainingTimeToString() const;

  void CheckCompletedDailyChallenges();  // every tick; marks at most one regular challenge a second
  bool HasMarkCompleted(base::DateTime today, const std::string& id) const;
  bool CanMarkCompleted(base::DateTime today, const DailyChallengesProgress& progress) const;
  base::Task<> MarkCompleted(std::string id);
  base::Task<std::optional<ItemCollection>> Claim(std::string id);  // none: not granted

  // After every attempt; without items when it has failed.
  base::Event<const DailyChallengesProgress&, const std::optional<ItemCollection>&> DailyChallengesClaimedEvent;

  // The notice of new challenges, due once a day until the player has opened it.
  bool HasNewDailyChallenges();  // when true, the stamp below is today's
  std::int64_t LastNotificationNewDailyChallenges() const { return m_lastNotificationNewDailyChallenges; }
  std::int64_t GetLastNotificationNewDailyChallenges() const;  // the stored stamp; 0 without one
  void SetNotificationNewDailyChallenges();
  base::Task<bool> ShowNotification(std::function<void()> action);  // false: there is no notice

 private:
  using DaysAndIds = std::set<std::pair<std::int64_t, std::string>>;  // a day is its daily key
  using DayTest = bool (DailyChallengesProgress::*)(base::DateTime) const;

  std::vector<DailyChallengesProgress> Today(DayTest isOfDay) const;
  base::Task<std::optional<ItemCollection>> RequestReward(DailyChallengesProgress progress);

  Core& m_core;
  base::ListedValuesDictionary<std::string, DailyChallengesProgress> m_progress;
  DaysAndIds m_marked;
  DaysAndIds m_claimed;
  std::int64_t m_nextCheck = 0;
  std::optional<base::Task<>> m_marking;  // by the last check
  std::int64_t m_lastNotificationNewDailyChallenges = 0;
};

}  // namespace Kalvon::SDK
