#pragma once
// Goals on the player's statistics, each with a reward that he claims once.

#include <set>

#include "platform/base/event.h"
#include "platform/base/listed_values_dictionary.h"
#include "platform/base/task.h"
#include "sdk/gamedata/items.h"

namespace Kalvon::SDK {

class Core;
struct AchievementDefinition;

// Keeps no number of its own: every question reads the profile of the moment.
class AchievementProgress {
 public:
  AchievementProgress(Core& core, const AchievementDefinition& definition) : m_core(&core), m_definition(&definition) {}

  const AchievementDefinition& Definition() const { return *m_definition; }
  const std::string& ID() const;
  float Target() const;
  float Current() const;
  bool IsClaimed() const;
  bool IsReadyToBeClaimed() const { return Current() >= Target() && !IsClaimed(); }
  bool IsNotFinished() const { return Current() < Target(); }
  std::string ToString() const;

 private:
  Core* m_core;
  const AchievementDefinition* m_definition;
};

class Achievements : public base::Lifetime {
 public:
  explicit Achievements(Core& core) : m_core(core) {}
  ~Achievements() { EndLifetime(); }

  void Initialize();                   // once the game data is there
  void Load(const Value& claimedIds);  // "achievements" of every profile document; what was claimed stays so

  std::vector<AchievementProgress> GetAchievementsProgress() const { return {m_progress.begin(), m_progress.end()}; }
  const AchievementProgress* GetAchievementProgress(std::string_view id) const { return m_progress.Find(id); }
  bool IsAchievementClaimed(std::string_view id) const { return m_claimedAchievements.contains(id); }

  base::Task<std::optional<ItemCollection>> Claim(std::string id);  // none: not granted

  // After every attempt; without items when it has failed.
  base::Event<const AchievementProgress&, const std::optional<ItemCollection>&> AchievementClaimedEvent;

 private:
  base::Task<std::optional<ItemCollection>> RequestReward(AchievementProgress progress);

  Core& m_core;
  base::ListedValuesDictionary<std::string, AchievementProgress> m_progress;
  std::set<std::string, std::less<>> m_claimedAchievements;
};

}  // namespace Kalvon::SDK
