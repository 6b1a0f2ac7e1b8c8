/*
 * Builds the record of a match, completes it at the end and converts it to and from JSON. A record
 * made from the controller holds what is known at the start; MatchEnd later fills in scores, chest
 * points and statistics on the same object. ToJson leaves out team results and statistics that are
 * not there yet. Reading is strict about the match id, the team numbers and the members, and
 * throws for these, while a missing event or date is let through.
 */
#include "sdk/match/match_stats.h"

#include "sdk/core/core.h"
#include "sdk/gamedata/card_definitions.h"
#include "sdk/gamedata/events.h"
#include "sdk/match/match_controller.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

// The other player's deck is known from what he has told the room.
std::optional<std::vector<MatchStatCard>> CardsOf(const BaseMatchUserController& user, const MatchController& match) {
  // Three results are possible: the cards from the user's controller, else those he has put in the
  // room data, else none. A local player without a deck is not looked up in the room.
  std::vector<MatchStatCard> cards;
  if (std::optional<CardTemplates> deck = user.DeckCards()) {
    for (const CardTemplate* card : *deck) cards.push_back({card->CardName(), card->Level()});
    return cards;
  }
  if (user.IsLocal()) return std::nullopt;
  RoomPlayerGroupData players = match.GetMatchPlayersSyncedData();
  const RoomUserData* player = players.GetUserData(user.UserId());
  if (!player) return std::nullopt;
  for (const auto& [name, level] : player->baseData.deck) cards.push_back({name, level});
  return cards;
}

// ---- Reading

std::string ReadMatchId(const Value& json) {
  std::string id;
  // The first key found wins: with both _id and matchId present, _id is taken. ToJson itself
  // writes matchId, the last one tried.
  for (std::string_view key : {"id", "_id", "matchId"}) {
    if (Read(json, key, id, EOnNotFound::Nothing)) break;
  }
  if (id.empty()) throw std::runtime_error("Not found the id or matchId key");
  return id;
}

void ReadStatDate(const Value& json, std::string_view key, base::DateTime& date) {
  // Text that is no date leaves the field as it was.
  date = base::ToDatimeOrNull(base::TextOf(json[key]), true).value_or(date);
}

std::vector<std::int32_t> ReadTeamNumbers(const Value& json, std::string_view key) {
  std::vector<std::int32_t> numbers;
  for (const Value& item : json[key].Items()) {
    std::optional<std::int64_t> number = base::detail::WholeNumber(base::TextOf(item));
    // The range test is needed besides: 3000000000 is whole but does not fit 32 bits, and the cast
    // below would change it.
    if (!number || !std::in_range<std::int32_t>(*number)) {
      throw std::runtime_error(fmt::format("\"{}\" holds something that is no whole number", key));
    }
    numbers.push_back(static_cast<std::int32_t>(*number));
  }
  return numbers;
}

MatchStatUser ReadStatUser(const Value& json) {
  MatchStatUser user;
  Read(json, "id", user.id, EOnNotFound::LogError);
  Read(json, "alias", user.alias, EOnNotFound::LogError);
  // An empty list means a known deck without cards, a missing one an unknown deck. The vector must
  // exist before the loop writes into it.
  if (json["cards"].IsList()) user.cards.emplace();
  for (const Value& row : json["cards"].Items()) {
    MatchStatCard& card = user.cards->emplace_back();
    Read(row, "id", card.id, EOnNotFound::LogError);
    Read(row, "level", card.level);
  }
  return user;
}

MatchStatTeam ReadStatTeam(const Value& json) {
  if (!json["members"].IsList()) throw std::runtime_error("A team has no members");
  MatchStatTeam team;
  for (const Value& member : json["members"].Items()) team.members.push_back(ReadStatUser(member));
  return team;
}

// ---- Writing

Value StatUserToJson(const MatchStatUser& user) {
  Value json = Value::Map({{"id", user.id}, {"alias", user.alias}});
  // No cards key for an unknown deck, so that ReadStatUser gets none back and not an empty deck.
  if (!user.cards) return json;
  Value cards = Value::List();
  for (const MatchStatCard& card : *user.cards) cards.Add(Value::Map({{"id", card.id}, {"level", card.level}}));
  json.Set("cards", cards);
  return json;
}

Value StatTeamsToJson(const std::vector<MatchStatTeam>& teams) {
  Value list = Value::List();
  for (const MatchStatTeam& team : teams) {
    Value members = Value::List();
    for (const MatchStatUser& user : team.members) members.Add(StatUserToJson(user));
    list.Add(Value::Map({{"members", members}}));
  }
  return list;
}

Value OnlyMap(const Value& value) { return value.IsMap() ? value : Value(); }

}  // namespace

// Takes the moment of construction as the start; ResumeMatch puts the received dates in
// afterwards.
MatchStats::MatchStats(const MatchController& match)
    : matchId(match.MatchID()),
      event(match.Event()->id),
      matchType(match.Setup()->id),
      playerId(match.GetCore().User()->UserID()),
      startedAt(base::DateTime::Now()),
      hasOvertime(match.HasOvertime()),
      opponentIsAFriend(match.OpponentIsAFriend()) {
  // Kept in the controller's order, which MatchEnd follows too, so teamResults[1] belongs to
  // teams[1].
  for (const auto& team : match.Teams()) {
    std::vector<MatchStatUser>& members = teams.emplace_back().members;
    for (const auto& member : team->Members()) {
      members.push_back({member->UserId(), member->UserName(), CardsOf(member->Controller(), match)});
    }
  }
}

MatchStats::MatchStats(const Value& json) {
  try {
    matchId = ReadMatchId(json);
    Read(json, "matchType", matchType, EOnNotFound::LogError);
    Read(json, "event", event, EOnNotFound::Nothing);
    Read(json, "playerId", playerId, EOnNotFound::Nothing);
    Read(json, "hasOvertime", hasOvertime, EOnNotFound::Nothing);
    Read(json, "opponentIsAFriend", opponentIsAFriend, EOnNotFound::Nothing);
    ReadStatDate(json, "startedAt", startedAt);
    ReadStatDate(json, "finishedAt", finishedAt);
    statistics = OnlyMap(json["statistics"]);
    teamResults = ReadTeamNumbers(json, "teamResults");
    teamStatChestPoints = ReadTeamNumbers(json, "teamStatChestPoints");
    for (const Value& team : json["teams"].Items()) teams.push_back(ReadStatTeam(team));
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Failed to deserialize matchStats: {};{}", base::TextOf(json["id"]),
                         base::TextOf(json["matchType"]));
    // Passed on, so no half-read record comes into being.
    throw;
  }
}

void MatchStats::MatchEnd(MatchController& match) {
  finishedAt = base::DateTime::Now();
  // Cleared first, or a second call would append the scores again.
  teamResults.clear();
  for (const auto& team : match.Teams()) teamResults.push_back(team->Score());
  teamStatChestPoints = match.GetTeamsStatChestPoints();
  hasOvertime = match.HasOvertime();
  opponentIsAFriend = match.OpponentIsAFriend();  // the friend list arrives after the start
  // Runs before the statistics are taken over, so that what it changes in them is in the record.
  match.UpdateTeamsStatMatchEnd();
  statistics = match.Stats();
}

Value MatchStats::GetTeamStatistics(std::string_view team) const { return OnlyMap(statistics["teams"][team]); }

Value MatchStats::GetUserStatistics(std::string_view team, std::string_view user) const {
  return OnlyMap(statistics["teams"][team][user]);
}

Value MatchStats::ToJson() const {
  Value json = Value::Map({{"matchId", matchId}});
  auto setNumbers = [&](std::string key, const std::vector<std::int32_t>& numbers) {
    // Empty lists are left out, so a report at the start carries no results.
    if (!numbers.empty()) json.Set(std::move(key), Value::List({numbers.begin(), numbers.end()}));
  };
  if (!event.empty()) json.Set("event", event);
  json.Set("matchType", matchType);
  json.Set("playerId", playerId);
  json.Set("startedAt", base::ToIsoText(startedAt));
  if (!teams.empty()) json.Set("teams", StatTeamsToJson(teams));
  json.Set("finishedAt", base::ToIsoText(finishedAt));
  setNumbers("teamResults", teamResults);
  setNumbers("teamStatChestPoints", teamStatChestPoints);
  // Cloned, because the running match may go on changing its statistics while the JSON is in use.
  if (!statistics.IsNone()) json.Set("statistics", statistics.Clone());
  json.Set("hasOvertime", hasOvertime);
  json.Set("opponentIsAFriend", opponentIsAFriend);
  return json;
}

}  // namespace Kalvon::SDK
