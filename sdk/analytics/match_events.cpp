// A match from its search to its end.

#include "platform/base/dictionary_tools.h"
#include "sdk/analytics/analytics_sources.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/events.h"
#include "sdk/liveops/events/event_progress.h"
#include "sdk/match/match_controller.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK::Analytics {
namespace {

// Commas stand between the members of a team, nothing between two teams.
std::string OfOpponents(const MatchController& match, std::string (*text)(const MatchTeamMember&)) {
  // The first member of a team is told by comparison with front() and gets no comma. Teams of a
  // and b, then of c, give "a,bc".
  std::string joined;
  for (const MatchTeam* team : OpponentTeams(match)) {
    for (const auto& member : team->Members()) joined += (member == team->Members().front() ? "" : ",") + text(*member);
  }
  return joined;
}

std::string OpponentIds(const MatchController& match) {
  return OfOpponents(match, [](const MatchTeamMember& member) { return member.UserId(); });
}

// Null for a user who is not in the match and for one with team mates. FlatStats and FlatStatsSum
// accept that null, so a team match is still reported, without stats of the player's own.
const MatchTeamMember* PlayerAloneInTeam(const MatchController& match) {
  const MatchTeamMember* player = match.GetTeamMember(SignedInUser().UserID());
  return player && player->Team().Members().size() == 1 ? player : nullptr;
}

// A null member is flattened as a value of none, which spares the callers a check.
Value FlatStats(const MatchTeamMember* member) {
  return base::StatsToDictionary(member ? member->Stats() : Value(), "_");
}

Value FlatStatsSum(const MatchTeamMember* member) {
  return base::StatsToDictionary(member ? member->StatsSum() : Value(), "_");
}

// 0 both for a match without an event and for an event in which the player has no progress.
std::int32_t HighestCompletedStep(const MatchController& match) {
  const EventProgress* progress = match.Event() ? ProgressOfEvent(match.Event()->id) : nullptr;
  return progress ? progress->HighestCompletedStep() : 0;
}

}  // namespace

Value GetOpponentId(const MatchController& match) {
  // None tells that there is no team of opponents; OpponentIds alone would give an empty text.
  return OpponentTeams(match).empty() ? Value() : Value(OpponentIds(match));
}

Value GetOpponent(const MatchController& match) {
  const MatchTeamMember* first = nullptr;
  // A match without any teams is let through and simply has no first opponent. Once there are
  // teams, one of them must be an opponent's, or this throws. The stats come from the first member
  // of the first such team, while ids and stadiums cover all opponents.
  if (!match.Teams().empty()) {
    std::vector<const MatchTeam*> teams = OpponentTeams(match);
    if (teams.empty()) throw std::runtime_error("The match has no team of opponents");
    if (!teams.front()->Members().empty()) first = teams.front()->Members().front().get();
  }
  // Level and rank come from the data of the room and are read for an online match only; in the
  // other modes both are empty texts.
  bool online = match.Mode() == MatchMode::Online;
  // A member without a stadium adds an empty text but keeps his comma, so the places within a team
  // still match those of opponent_id: if only the second of two has stadium x, the text is ",x".
  auto stadium = [](const MatchTeamMember& member) { return member.StadiumId().value_or(""); };
  return Value::Map({{"opponent_id", OpponentIds(match)},
                     {"opponent_stadium", OfOpponents(match, stadium)},
                     {"opponent_level", online ? OfOthersInRoom(&RoomUserBaseData::experienceLevel) : ""},
                     {"opponent_rank", online ? OfOthersInRoom(&RoomUserBaseData::skillRating) : ""},
                     {"opponent_stats", FlatStats(first)},
                     {"opponent_stats_sum", FlatStatsSum(first)}});
}

Value CreateMatchBody(const MatchController& match, const Value& additional) {
  // The event is a must here: without one Require throws, where IdOfEvent would give none. A
  // caller's record then fails as a whole.
  return base::MergeDictionary(Value::Map({{"match_type", Require(match.Event(), "event").id},
                                           {"match_id", match.MatchID()},
                                           {"opponent_id", GetOpponentId(match)},
                                           {"stadium", SignedInUser().CurrentStadiumIndex()},
                                           {"decks", CreateMatchDeckBody()},
                                           {"is_bot_opponent", BotFlagOfOpponent(match)}}),
                               additional);
}

Value CreateMatchBody(std::string_view matchType) {
  return Value::Map({{"matchType", matchType}, {"decks", CreateMatchDeckBody()}});
}

Value CreateRematchBody(std::int32_t rematchAmount) { return Value::Map({{"rematch_amount", rematchAmount}}); }

bool SendMatchmakingComplete(const Value& data, const Value& opponentData) {
  return Attempt(Logger::LogLevel::Exception, "Failed to send matchmaking complete analytics", [&] {
    // The match is taken from the running core and not from the caller, so this must be called
    // while the core has one. Otherwise Require throws, and the failure is logged at the level
    // Exception.
    const MatchController& match = Require(RunningCore().MatchController(), "match");
    return SendGameplayEvent(EventTag::Matchmaking_complete, match, data, opponentData);
  });
}

bool SendMatchStart(const MatchController& match) {
  return RecordEvent("matchStarted", [&] {
    // A start date left at its default means that there was no search. The waiting time is then 0,
    // not the distance from the default date to the warm-up.
    const bool wasSearched = match.MatchmakingStartDate() != base::DateTime{};
    // The difference becomes a double before the division, so that the fraction is kept: 12500
    // gives 12.5, not 12.
    const double waitingTime =
        wasSearched ? static_cast<double>(match.WarmUpStartDate() - match.MatchmakingStartDate()) / 1000 : 0;
    return Value::Map({{"trophies_before", SignedInUser().SkillRating()},
                       {"waiting_time", waitingTime},
                       {"event_tier", HighestCompletedStep(match)},
                       {"id", match.MatchID()},
                       {"opponent_player_id", OpponentIds(match)},
                       {"opponent_level", OfOthersInRoom(&RoomUserBaseData::experienceLevel)},
                       {"opponent_xp", OfOthersInRoom(&RoomUserBaseData::skillRating)},
                       {"opponent_stadium", OfOthersInRoom(&RoomUserBaseData::stadium)},
                       {"stadium", SignedInUser().CurrentStadiumIndex()},
                       {"type", IdOfEvent(match)},
                       {"is_bot_opponent", BotFlagOfOpponent(match)}});
  });
}

bool SendMatchAbortError(const MatchController& match, std::int32_t tick) {
  return Attempt("SendMatchAbortError", [&] {
    // GetOpponentId is used here and not GetOpponent, which can throw. An abort before there are
    // opponents is thus still recorded, with an opponent_id of none.
    return SendGameplayEvent(EventTag::Match_abortError, Value::Map({{"matchId", match.MatchID()},
                                                                     {"player_id", SignedInUser().PlayFabId()},
                                                                     {"opponent_id", GetOpponentId(match)},
                                                                     {"tick", tick}}));
  });
}

bool SendMatchFinish(const MatchController& match, std::int32_t startTrophies, std::int32_t endTrophies,
                     std::int32_t userTeamScore, std::int32_t opponentTeamScore) {
  return Attempt("SendMatchFinish", [&] {
    const char* result = userTeamScore > opponentTeamScore   ? "win"
                         : userTeamScore < opponentTeamScore ? "lose"
                                                             : "draw";
    // Falls below 0 in overtime, which both times below rely on. With a duration of 180 and 30
    // seconds left, match_time is 150. At -15 in overtime, match_time is 195 and overtime_time 15.
    std::int32_t secondsLeft = WholeSecondsLeft(match);
    // Null in a match with team mates, which leaves stats and stats_sum without the player's
    // numbers.
    const MatchTeamMember* player = PlayerAloneInTeam(match);
    Value data = Value::Map({{"start_trophies", startTrophies},
                             {"score_end", fmt::format("{}-{}", userTeamScore, opponentTeamScore)},
                             {"match_result", result},
                             {"trophies_earned", endTrophies - startTrophies},
                             {"endTrophies", endTrophies},
                             {"event_tier", HighestCompletedStep(match)},
                             {"event_id", IdOfEvent(match)},
                             {"match_time", Require(match.Setup(), "match type").duration - secondsLeft},
                             {"overtime_time", match.HasOvertime() ? -secondsLeft : 0},
                             {"stats", FlatStats(player)},
                             {"stats_sum", FlatStatsSum(player)},
                             {"items", match.Rewards() ? ItemsAsValue(match.Rewards()->Items()) : Value()}});
    base::MergeDictionary(data, GetOpponent(match));
    // The reward follows the match record whether or not that one was accepted, and its own result
    // is not passed on. If building the body throws, neither of the two is sent.
    bool sent = SendGameplayEvent(EventTag::Match_finish, CreateMatchBody(match, data));
    SendGameReward(match);
    return sent;
  });
}

}  // namespace Kalvon::SDK::Analytics
