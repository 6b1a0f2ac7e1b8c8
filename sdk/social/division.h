#pragma once
// The player's division: his tier, his group in it, the group's ranking, and the season. The backend decides all of
// it; this only reads.

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/event.h"
#include "platform/base/task.h"
#include "sdk/gamedata/divisions.h"

namespace Kalvon::SDK {

struct DivisionPendingReward {
  std::int32_t division = 0;
  bool claimed = false;
  std::string reward;
  std::int32_t rank = 0;
};

// What a profile document says.
struct DivisionData {
  static constexpr std::string_view DivisionIdKey = "divisionId";
  static constexpr std::string_view GroupIdKey = "groupId";

  std::int32_t divisionId = 0;
  std::string groupId;  // empty: in no group
  std::map<std::string, DivisionPendingReward> divisionPendingRewards;

  void LoadFromDeserializedObject(const base::Value& section);         // "division"
  void LoadRewardsFromDeserializedObject(const base::Value& section);  // "divisionRewards"
};

struct DivisionGroupRank {
  std::int32_t skillRating = 0;
  std::string playerId;
  std::int32_t rank = 0;  // from 1
  std::string playerAlias;

  explicit DivisionGroupRank(const base::Value& row);  // only the alias may be missing
};

class Division : public base::Lifetime {
 public:
  using Ranking = std::vector<DivisionGroupRank>;

  struct RankReward {
    std::string asset;
    std::string reward;
  };

  ~Division() { EndLifetime(); }

  std::int32_t DivisionId() const { return m_divisionId; }
  const std::string& GroupId() const { return m_groupId; }
  void CopyFrom(const DivisionData& document);  // the two ids; ranking and season stay

  base::Task<bool> Init();  // loads season and ranking; true when there is a ranking
  bool Initialized() const { return m_initialized; }

  // The ranking of the player's group.
  base::Task<Ranking> UpdateLeaderBoard();  // shares a request that is running
  base::Task<Ranking> GetPlayerDivisionGroupLeaderBoard();
  bool IsUpdatingLeaderBoard() const { return m_leaderBoardUpdateTask && !m_leaderBoardUpdateTask->Done(); }
  const Ranking& DivisionPlayers() const { return m_divisionGroupRanks; }
  RankReward GetRankReward(std::string_view playFabId) const;  // empty texts: nothing

  // The season.
  base::Task<> LoadDivisionSeasonActive();
  base::Task<bool> IsDivisionSeasonActive();  // asks the backend
  bool IsLoadedDivisionSeasonActive() const { return m_divisionSeason.active; }
  const SDK::DivisionSeason& DivisionSeason() const { return m_divisionSeason; }
  base::Value DivisionActiveDataToDictionary(bool forceUpdatedData);  // for analytics; a forced update comes too late

  // The first announced season that has not ended and may be shown.
  const DivisionAnnouncement* GetDivisionAnnouncement(UnixMs date, bool ignoreShowSince) const;
  const DivisionAnnouncement* GetCurrentDivisionAnnouncement(bool ignoreShowSince) const;
  std::optional<UnixMs> GetDivisionStartTime() const;
  std::optional<UnixMs> GetDivisionEndTime() const;

  base::Event<> LeaderBoardUpdateStart;
  base::Event<> LeaderBoardUpdateFinish;

 private:
  const DivisionDefinition* Definition() const;

  std::int32_t m_divisionId = 0;
  std::string m_groupId;
  bool m_initialized = false;
  std::optional<base::Task<Ranking>> m_leaderBoardUpdateTask;
  Ranking m_divisionGroupRanks;
  SDK::DivisionSeason m_divisionSeason;
};

}  // namespace Kalvon::SDK
