/*
 * Keeps the signed-in player's division state and answers questions about ranking, rewards and
 * season from it. The ids come from the profile document through CopyFrom, the season and the
 * ranking from backend requests, and the names, reward bands and announcements from the game data.
 * Init loads the season first and then the ranking. The reward lookup makes no request of its own,
 * so it sees only the ranking that was loaded last.
 */
#include "sdk/social/division.h"

#include "sdk/backend/backend_client.h"
#include "sdk/core/clock.h"
#include "sdk/core/core.h"
#include "sdk/core/core_config.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/social/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

const DivisionsGameData& DivisionTables() { return SignedIn::TheCore().GameData()->divisions; }

}  // namespace

void DivisionData::LoadFromDeserializedObject(const Value& section) {
  Read(section, DivisionIdKey, divisionId, EOnNotFound::LogError);
  Read(section, GroupIdKey, groupId, EOnNotFound::LogError);
}

void DivisionData::LoadRewardsFromDeserializedObject(const Value& section) {
  for (const auto& [id, record] : section.Entries()) {
    // Creates the entry or reuses the one with this id; rewards that the section does not name
    // stay in the map.
    DivisionPendingReward& pending = divisionPendingRewards[id];
    Read(record, "division", pending.division, EOnNotFound::Nothing);
    Read(record, "claimed", pending.claimed, EOnNotFound::Nothing);
    Read(record, "reward", pending.reward, EOnNotFound::Nothing);
    Read(record, "rank", pending.rank, EOnNotFound::Nothing);
  }
}

DivisionGroupRank::DivisionGroupRank(const Value& row) {
  Read(row, "skillRating", skillRating);
  Read(row, "playerId", playerId);
  Read(row, "rank", rank);
  Read(row, "alias", playerAlias, EOnNotFound::Nothing);
  // Covers a missing alias as well as an empty one, so that a ranking row has a text to show.
  if (playerAlias.empty()) playerAlias = "???";
}

void Division::CopyFrom(const DivisionData& document) {
  m_divisionId = document.divisionId;
  m_groupId = document.groupId;
}

Task<bool> Division::Init() {
  if (SignedIn::TheCore().Config().offlineMode) co_return false;
  co_await LoadDivisionSeasonActive();
  Ranking ranking = co_await UpdateLeaderBoard();
  if (ranking.empty()) co_return false;
  Logger::Log("Divisions init ready!");
  // Set only once a ranking with rows has come. After an empty one Init returns false and can be
  // called again.
  m_initialized = true;
  co_return true;
}

Task<Division::Ranking> Division::UpdateLeaderBoard() {
  if (IsUpdatingLeaderBoard()) {
    Logger::Log("Division leader board being updated already ...");
  } else {
    // A finished task is replaced by a new request, while a running one is handed to each further
    // caller, so they share one answer.
    m_leaderBoardUpdateTask = GetPlayerDivisionGroupLeaderBoard();
  }
  return *m_leaderBoardUpdateTask;
}

Task<Division::Ranking> Division::GetPlayerDivisionGroupLeaderBoard() {
  LeaderBoardUpdateStart.Raise();
  // Stored before the finish event, so that its handlers already find the new rows in
  // DivisionPlayers.
  m_divisionGroupRanks = co_await SignedIn::Player().GetPlayerDivisionGroupLeaderBoard();
  LeaderBoardUpdateFinish.Raise();
  co_return m_divisionGroupRanks;
}

Division::RankReward Division::GetRankReward(std::string_view playFabId) const {
  auto row = std::ranges::find(m_divisionGroupRanks, playFabId, &DivisionGroupRank::playerId);
  if (row == m_divisionGroupRanks.end() || !Definition()) return {};
  // Both ends of a band belong to it and the first match wins. With bands 1 to 3 and 4 to 10, rank
  // 3 gets the first, rank 4 the second and rank 11 empty texts.
  for (const DivisionReward& band : Definition()->rewards) {
    if (band.fromRank <= row->rank && row->rank <= band.toRank) return {band.asset, band.reward};
  }
  return {};
}

Task<> Division::LoadDivisionSeasonActive() {
  if (SignedIn::TheCore().Config().offlineMode) co_return;
  auto result = co_await SignedIn::Backend().IsDivisionSeasonActive(Transaction("IsDivisionSeasonActive"));
  // An answer without a record replaces the season with a default one, so the state of an earlier
  // request does not linger. Offline this is not reached and the season stays.
  m_divisionSeason = result.data && result.data->IsMap() ? SDK::DivisionSeason(*result.data) : SDK::DivisionSeason();
}

Task<bool> Division::IsDivisionSeasonActive() {
  co_await LoadDivisionSeasonActive();
  co_return m_divisionSeason.active;
}

Value Division::DivisionActiveDataToDictionary(bool forceUpdatedData) {
  if (forceUpdatedData) base::Detach(LoadDivisionSeasonActive());
  return Value::Map({{"name", Definition() ? Value(Definition()->name) : Value()},
                     {"group_id", m_groupId},
                     {"season_id", m_divisionSeason.seasonId}});
}

const DivisionAnnouncement* Division::GetDivisionAnnouncement(UnixMs date, bool ignoreShowSince) const {
  for (const DivisionAnnouncement& season : DivisionTables().announcements) {
    // The end is exclusive and the show date inclusive: shown since 1000 and ending at 2000, a
    // season is found at 1000 and 1999 but not at 999 or 2000. A missing date sets no limit. The
    // start date is not looked at, so the season found may still lie ahead.
    bool ended = season.endDate && date >= *season.endDate;
    bool shown = ignoreShowSince || !season.showSinceDate || date >= *season.showSinceDate;
    if (!ended && shown) return &season;
  }
  return nullptr;
}

const DivisionAnnouncement* Division::GetCurrentDivisionAnnouncement(bool ignoreShowSince) const {
  return GetDivisionAnnouncement(SignedIn::TheCore().Clock()->Time().milliseconds, ignoreShowSince);
}

std::optional<UnixMs> Division::GetDivisionStartTime() const {
  const DivisionAnnouncement* season = GetCurrentDivisionAnnouncement(false);
  return season ? std::optional(season->startDate) : std::nullopt;
}

std::optional<UnixMs> Division::GetDivisionEndTime() const {
  const DivisionAnnouncement* season = GetCurrentDivisionAnnouncement(false);
  // Empty in two cases: no season is announced, or the announced one has no end date.
  return season ? season->endDate : std::nullopt;
}

// Analytics asks before the game data has come, and an offline profile names no division.
const DivisionDefinition* Division::Definition() const {
  // The game data is tested first because DivisionTables dereferences it. Callers must expect
  // null.
  return SignedIn::TheCore().GameData() ? DivisionTables().definitions.Find(m_divisionId) : nullptr;
}

}  // namespace Kalvon::SDK
