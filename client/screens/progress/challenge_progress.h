#pragma once
// An achievement or a daily challenge, as the lists that show either know it. Like the record inside,
// it keeps no number of its own.

#include <variant>

#include "client/engine.h"
#include "sdk/liveops/progression/achievements.h"
#include "sdk/liveops/progression/daily_challenges.h"

namespace Kalvon::ZarnVorda {

class ChallengeProgress {
 public:
  ChallengeProgress(SDK::AchievementProgress progress) : m_progress(progress) {}
  ChallengeProgress(SDK::DailyChallengesProgress progress) : m_progress(progress) {}

  const std::string& GetID() const;
  const std::string& GetField() const;  // the statistic that counts
  const std::string& GetBundle() const;
  const std::string& GetAsset() const;

  float Current() const;
  float Target() const;
  float Ratio() const { return Target() > 0 ? Current() / Target() : 1; }
  bool IsNotFinished() const { return Current() < Target(); }
  bool IsClaimed() const;
  bool IsReadyToBeClaimed() const { return !IsNotFinished() && !IsClaimed(); }

  std::string ToString() const;

 private:
  std::variant<SDK::AchievementProgress, SDK::DailyChallengesProgress> m_progress;
};

using ChallengeList = std::vector<ChallengeProgress>;

// What the game data says of a daily challenge beyond its goal.
struct ZarnDailyChallengesInfo {
  std::string id;
  std::string deepLink;  // to where it can be done; may be empty
};

struct DailyChallengesInfoUtil {
  static const ZarnDailyChallengesInfo* TryGetInfoData(const std::string& id);  // null for an unknown one
};

}  // namespace Kalvon::ZarnVorda
