// The tables: the header that each gives its records, and their senders.

#include "platform/base/dictionary_tools.h"
#include "sdk/analytics/analytics_data.h"
#include "sdk/analytics/analytics_dispatcher.h"
#include "sdk/analytics/analytics_sources.h"
#include "sdk/match/match_controller.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK::Analytics {
namespace {

// Goes out as schemaVersion in every header built here. General and Rozi events carry no header,
// and Adjust events carry the one their caller passes.
constexpr std::int32_t TableSchemaVersion = 1;

// By TableName.
constexpr std::string_view TablesInLog[] = {"general",        "economy", "player", "gameplay",
                                            "gameplay match", "deck",    "Adjust", "Rozi"};

// The header comes as a function that is called inside the lambda given to Attempt, so an error
// while reading the player or the match falls under the same guard as the sending. Without a
// function the header is an empty Value. The table's number indexes TablesInLog unchecked, so a
// new table needs its name there at the same position.
bool SendToTable(TableName table, EventTag tag, const Value& data, const std::function<Value()>& header = {}) {
  return Attempt(Logger::LogLevel::Exception,
                 fmt::format("Failed to send {} analytics event.", TablesInLog[static_cast<int>(table)]), [&] {
                   return AnalyticsDispatcher::SendEvent(
                       tag, CreateAnalyticsData(table, tag, header ? header() : Value(), data));
                 });
}

// With withPlayer true this finds the first team that has the signed-in user, with false the first
// that lacks him. If his team has 2 and the other 1, true gives 2 and false gives 1. When no team
// fits, the score is an empty Value and not 0.
Value ScoreOfFirstTeam(const MatchController& match, bool withPlayer) {
  for (const auto& team : match.Teams()) {
    if (team->HasMember(SignedInUser().UserID()) == withPlayer) return team->Score();
  }
  return {};
}

}  // namespace

Value CreateHeaderPlayer() {
  return Value::Map({{"schemaVersion", TableSchemaVersion},
                     {"player_level", SignedInUser().ExperienceLevel()},
                     {"player_rank", SignedInUser().SkillRating()}});
}

Value CreateHeaderGameplay() { return CreateHeaderPlayer(); }

// Extends the player's header with four opponent keys, so a key added to CreateHeaderPlayer
// appears in gameplay events too.
Value CreateHeaderGameplay(const MatchController& match, const Value& opponentData) {
  bool online = match.Mode() == MatchMode::Online;
  // Outside online matches the text is empty. Online, a map in opponentData is the only source,
  // even for a key that it lacks; the room's data is read only when no map was given.
  auto ofOpponent = [&](std::string_view key, std::int32_t RoomUserBaseData::*number) -> std::string {
    if (!online) return {};
    return opponentData.IsMap() ? base::TextOf(opponentData[key]) : OfOthersInRoom(number);
  };
  const Value& namedId = opponentData["opponent_player_id"];
  Value header = CreateHeaderGameplay();
  header.Set("opponent_level", ofOpponent("opponent_level", &RoomUserBaseData::experienceLevel));
  header.Set("opponent_rank", ofOpponent("opponent_xp", &RoomUserBaseData::experience));
  header.Set("opponent_stadium", ofOpponent("opponent_stadium", &RoomUserBaseData::stadium));
  // Unlike the three values above, the id is filled in for other modes as well: whatever
  // opponentData does not settle online comes from GetOpponentId.
  header.Set("opponent_id", online && !namedId.IsNone() ? base::TextOf(namedId) : GetOpponentId(match));
  return header;
}

// The match itself adds the last keys through the merge, so fields that belong to one kind of
// match need no change here.
Value CreateHeaderAnatyticsGameplayMatch(const MatchController& match) {
  return base::MergeDictionary(Value::Map({{"schemaVersion", TableSchemaVersion},
                                           {"match_id", match.MatchID()},
                                           {"opponent_id", GetOpponentId(match)},
                                           {"active_event_id", IdOfEvent(match)},
                                           {"match_time_remaining", WholeSecondsLeft(match)},
                                           {"local_score", ScoreOfFirstTeam(match, true)},
                                           {"opponent_score", ScoreOfFirstTeam(match, false)}}),
                               match.AddAdditionalHeaderAnatyticsGameplayMatch());
}

Value CreateHeaderEconomy() {
  return Value::Map({{"schemaVersion", TableSchemaVersion}, {"wallet", CreateCurrenciesBody()}, {"ltv", Value()}});
}

Value CreateHeaderDeck(std::int32_t deck) {
  return Value::Map({{"schemaVersion", TableSchemaVersion}, {"deck_number", deck}});
}

bool SendGeneralEvent(EventTag tag, const Value& data) { return SendToTable(TableName::General, tag, data); }

bool SendEconomyEvent(EventTag tag, const Value& data) {
  // Passing the function and not its result means that the wallet is read while the event is being
  // built.
  return SendToTable(TableName::Economy, tag, data, CreateHeaderEconomy);
}

bool SendPlayerEvent(EventTag tag, const Value& data) {
  return SendToTable(TableName::Player, tag, data, CreateHeaderPlayer);
}

bool SendGameplayEvent(EventTag tag, const Value& data) {
  // The lambda picks the overload without a match; the bare name would be ambiguous for
  // std::function.
  return SendToTable(TableName::Gameplay, tag, data, [] { return CreateHeaderGameplay(); });
}

bool SendGameplayEvent(EventTag tag, const MatchController& match, const Value& data, const Value& opponentData) {
  return SendToTable(TableName::Gameplay, tag, data, [&] { return CreateHeaderGameplay(match, opponentData); });
}

// For callers that have built the header already; the overload below derives it from the match.
bool SendGameplayMatchEvent(EventTag tag, const Value& header, const Value& data) {
  return SendToTable(TableName::Gameplay_match, tag, data, [&] { return header; });
}

bool SendGameplayMatchEvent(EventTag tag, const MatchController& match, const Value& data) {
  return SendToTable(TableName::Gameplay_match, tag, data, [&] { return CreateHeaderAnatyticsGameplayMatch(match); });
}

bool SendDeckEvent(EventTag tag, std::int32_t deck, const Value& data) {
  return SendToTable(TableName::Deck, tag, data, [&] { return CreateHeaderDeck(deck); });
}

bool SendDiveEvent(EventTag tag, const Value& data) {
  Logger::Log("{} Rozi event called.", NameOf(tag));
  return SendToTable(TableName::Rozi, tag, data);
}

// Here the caller's values travel as the header and the data stays empty, the reverse of
// SendDiveEvent.
bool SendAdjustEvent(EventTag tag, const Value& header) {
  Logger::Log("{} Adjust event called.", NameOf(tag));
  return SendToTable(TableName::Adjust, tag, {}, [&] { return header; });
}

// Goes straight to SendToTable, so it does not write the log line of SendDiveEvent.
bool RecordDiveError(std::string_view errorCode, std::string_view errorMessage) {
  return SendToTable(TableName::Rozi, EventTag::Error,
                     Value::Map({{"error_code", errorCode}, {"error_message", errorMessage}}));
}

}  // namespace Kalvon::SDK::Analytics
