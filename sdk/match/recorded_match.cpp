/*
 * Copies the players of a match into a record and builds teams from such a record again. Both
 * overloads of CreateFromMatch share FillRecord and then add the code version under the field of
 * their own type. On the way back, GetMatchTeams gives each member either a controller that can
 * play or a dummy.
 */
#include "sdk/match/recorded_match.h"

#include "sdk/core/core.h"
#include "sdk/core/version_handler.h"
#include "sdk/gamedata/events.h"
#include "sdk/match/match_controller.h"
#include "sdk/match/online_bot.h"
#include "sdk/recording/match_recording.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

// The match must have an event and the core a signed-in user, as both are dereferenced. Old teams
// are cleared first, so a record can be filled again.
void FillRecord(RecordData& record, const MatchController& match) {
  Core& core = match.GetCore();
  record.gameDataVersion = core.Version()->GameDataVersion();
  record.id = match.MatchID();
  record.eventId = match.Event()->id;
  record.customData = match.CustomData();
  record.teams.clear();
  for (const auto& team : match.Teams()) {
    RecordData::Team& recorded = *record.teams.emplace_back(RecordData::Team{.customData = team->CustomData()});
    for (const auto& member : team->Members()) {
      recorded.members.push_back({.userId = member->UserId(),
                                  .alias = member->UserName(),
                                  .isCoreUser = member->UserId() == core.User()->UserID(),
                                  .stadiumId = member->StadiumId(),
                                  .customData = member->CustomData()});
    }
  }
}

}  // namespace

void CreateFromMatch(ReplayData& record, const MatchController& match) {
  FillRecord(record, match);
  record.gameCodeVersion = match.GetCore().Version()->gameCodeVersion;
}

void CreateFromMatch(SnapshotData& record, const MatchController& match) {
  FillRecord(record, match);
  // The game code's version doubles as the layout version of a snapshot.
  record.snapshotLayoutVersion = match.GetCore().Version()->gameCodeVersion;
}

MatchTeams GetMatchTeams(Core& core, const RecordData& record, const MatchStats* matchStats) {
  MatchTeams teams;
  for (std::size_t index = 0; index < record.teams.size(); ++index) {
    const std::optional<RecordData::Team>& recorded = record.teams[index];
    // A gap is skipped, but the later teams keep their numbers: of the entries 0, empty, 2 the
    // result holds two teams, numbered 0 and 2. The position in the result is therefore not the
    // team's index.
    if (!recorded) continue;
    auto team = std::make_unique<MatchTeam>(static_cast<std::int32_t>(index), recorded->customData);
    for (const RecordData::Member& member : recorded->members) {
      if (matchStats) {
        // The statistics are looked up by the recorded index as text, such as "2", together with
        // the user id.
        team->AddMember(CreateOnlineUserController(core, member.userId, member.alias), member.stadiumId,
                        matchStats->GetUserStatistics(std::to_string(index), member.userId), member.customData);
      } else {
        team->AddMember(std::make_unique<DummyUserController>(member.userId, member.alias), member.stadiumId, {},
                        member.customData);
      }
    }
    teams.push_back(std::move(team));
  }
  return teams;
}

std::unique_ptr<BaseMatchUserController> CreateOnlineUserController(Core& core, const std::string& userId,
                                                                    const std::string& alias) {
  // The user id is compared first, so the bot can only stand in for the signed-in player and never
  // for the opponent.
  if (userId != core.User()->UserID()) return std::make_unique<RemoteUserController>(userId, alias);
  if (core.OnlineBotController().IsEnabled()) return core.OnlineBotController().GetMatchUserController();
  return std::make_unique<LocalUserController>(core);
}

}  // namespace Kalvon::SDK
