/*
 * Records matches for each player and settles them once. A start creates a row with the rating
 * before the match; an end agrees on the scores with the opponent's row, moves streak, rating,
 * rewards and statistics, and stores the record with its answer, which a repeated end gets back. A
 * match that a player leaves behind is marked with the time from which it is lost, and is later
 * settled for him from the other player's finished report. Recordings lie in a folder for each
 * player and are found through the same rows.
 */
#include "server/matches.h"

#include <cmath>

#include "platform/base/encoding.h"
#include "sdk/gamedata/match_result.h"
#include "server/chests.h"
#include "server/divisions.h"
#include "server/events.h"
#include "server/ledger.h"
#include "server/statistics.h"

namespace server {
namespace {

constexpr std::int64_t MatchesPerPage = 20;
constexpr std::int64_t MostMatchesPerPage = 50;
constexpr std::size_t LongestStatisticName = 64;
// Counts the Base64 text, in which 4 letters carry 3 bytes, so a recording can have about 12 MiB.
constexpr std::size_t LongestReplayText = 16 * 1024 * 1024;
constexpr std::int64_t TimeToReport = base::MinuteMs;

enum class MatchResult { Lost, Drawn, Won };

// Gives none beyond the end, so a record with short lists reads as one that lacks the value.
Value ItemAt(const Value& list, std::size_t index) {
  return index < list.Items().size() ? list.Items()[index] : Value();
}

// A report of a match as one of its players sees it.
class MatchReport {
 public:
  // Finds the team whose members include the player. The search uses the fields, as the parameters
  // have been moved from. If he is in no team the index stays empty, there is no result, and
  // SettleMatch changes nothing.
  MatchReport(Value record, std::string player) : m_record(std::move(record)), m_player(std::move(player)) {
    const std::vector<Value>& teams = m_record["teams"].Items();
    for (std::size_t team = 0; team < teams.size() && !m_team; ++team) {
      if (!FindBy(teams[team]["members"], "id", m_player).IsNone()) m_team = team;
    }
  }

  const Value& Record() const { return m_record; }

  // None when it does not say how his team fared.
  std::optional<MatchResult> Result() const {
    const std::vector<Value>& scores = m_record["teamResults"].Items();
    if (!m_team || *m_team >= scores.size() || scores.size() < 2) return std::nullopt;
    // His score is set against the best of the other teams: with 2, 3 and 1, the first team
    // compares 2 with 3.
    auto scoreOf = [&](std::size_t team) { return SDK::Saturate(Number(scores[team])); };
    std::int32_t best = INT32_MIN;
    for (std::size_t team = 0; team < scores.size(); ++team) {
      if (team != *m_team) best = std::max(best, scoreOf(team));
    }
    // Set by AgreedRecord, and empty when nobody has left. When the opponent's record is used
    // again for a deserter, it can name this very player.
    const std::string leaver = Text(m_record["statistics"]["leftBy"]);
    const int margin = SDK::WinningMargin(scoreOf(*m_team), best, leaver, leaver == m_player);
    return margin > 0 ? MatchResult::Won : margin < 0 ? MatchResult::Lost : MatchResult::Drawn;
  }

  std::string Opponent() const {
    // Takes the first member of the second team if he is in the first team, and otherwise the
    // first member of the first team. His own id becomes empty, so he is never his own opponent.
    std::string id = Text(ItemAt(ItemAt(m_record["teams"], m_team == 0 ? 1 : 0)["members"], 0)["id"]);
    return id == m_player ? "" : id;
  }

  // These need a result.
  std::int64_t ScorePoints() const { return Number(ItemAt(m_record["teamStatChestPoints"], *m_team)); }

  // Adds up equal names over cards, units and the rest, so 3 on one card and 2 on another become
  // 5. The score and the matches are set last and from the result, so that they do not depend on
  // counts the client sent under these names.
  Value Counts() const {
    Value counts = Value::Map();
    auto add = [&](const Value& byName) {
      for (const auto& [name, count] : byName.Entries()) {
        // The name "matches" is kept for the map below. A count that is negative or gives no
        // 32-bit number fails the comparison and is left out.
        bool isPlain = name != "matches" && name.size() <= LongestStatisticName && name.find('.') == name.npos;
        if (isPlain && count.As<std::int32_t>() >= 0) Increase(counts, name, Number(count));
      }
    };
    const Value& own = m_record["statistics"]["teams"][std::to_string(*m_team)][m_player];
    for (const auto& [card, byName] : own["cards"].Entries()) add(byName);
    for (const auto& [card, byName] : own["units"].Entries()) add(byName);
    add(own["other"]);
    counts.Set("score", Number(m_record["teamResults"].Items()[*m_team]));
    auto oneIf = [&](MatchResult result) { return Result() == result ? 1 : 0; };
    counts.Set("matches", Value::Map({{"played", 1},
                                      {"won", oneIf(MatchResult::Won)},
                                      {"lost", oneIf(MatchResult::Lost)},
                                      {"drawn", oneIf(MatchResult::Drawn)}}));
    return counts;
  }

 private:
  Value m_record;
  std::string m_player;
  std::optional<std::size_t> m_team;
};

// A win or a loss lengthens its own streak and ends the other; a draw ends both. After three wins,
// a loss leaves win 0 and lose 1.
void UpdateStreak(Player& me, MatchResult result) {
  const Value& streak = me.document["streak"];
  me.document.Set("streak", Value::Map({{"win", result == MatchResult::Won ? Number(streak["win"]) + 1 : 0},
                                        {"lose", result == MatchResult::Lost ? Number(streak["lose"]) + 1 : 0}}));
}

// His own report may have moved it already.
std::optional<std::int64_t> RatingBefore(Database& db, const Value& matchId, const std::string& player) {
  // Prefers the rating noted when he started this match, and takes the present one if he has no
  // row for it. If he began at 1200 and his own report has brought him to 1185, this still gives
  // 1200. An unknown player has no rating.
  Value rating = db.Cell(
      "SELECT coalesce((SELECT rating_before FROM match_reports WHERE match = ? AND player = id), skill_rating) "
      "FROM players WHERE id = ?",
      {matchId, player});
  return rating.As<std::int64_t>();
}

// Moves the rating by the Elo formula, with the factor of the player's stadium; a draw leaves it
// alone. Between equals the expected score is 0.5, so a factor of 32 gives 16 for a win and takes
// 16 for a loss.
void UpdateRating(Player& me, const MatchReport& report) {
  if (report.Result() == MatchResult::Drawn) return;
  const SDK::StadiumDataObject& stadium = me.Stadium();
  std::int64_t own = me.Rating();
  // An opponent without a rating counts as an equal one.
  std::int64_t other = RatingBefore(me.world.db, report.Record()["matchId"], report.Opponent()).value_or(own);
  double expected = 1 / (1 + std::pow(10.0, static_cast<double>(other - own) / 400));
  double scored = report.Result() == MatchResult::Won ? 1 : 0;
  std::int64_t rating = own + std::llrint((scored - expected) * stadium.eloRatingK);  // halves go to the even side
  // A stadium with a floor does not let him drop below its required rating: if it asks for 1000, a
  // loss of 16 from 1010 ends at 1000 and not at 994.
  if (stadium.skillRatingFloor) rating = std::max<std::int64_t>(rating, stadium.requiredSkillRating);
  SetRating(me, rating);
  // Season points follow what was really gained, after the limits of SetRating.
  if (me.Rating() > own) AddSeasonPoints(me, me.Rating() - own);
}

Items RewardVictory(Player& me, const std::string& matchType) {
  const SDK::StadiumDataObject& stadium = me.Stadium();
  std::vector<std::string> chests = me.tables.chestRewards.GetRewards(matchType, stadium.id);
  // A match type without chests in this stadium earns no currency either.
  if (chests.empty()) return {};
  Items items;
  // With no free slot the chest is forgone, unlike in Give, which would open it at once.
  if (PutIntoFreeSlot(me, chests.front())) items.push_back({"chest", chests.front(), 1});
  if (me.tables.currency.Count() > 0) {
    Append(items, Give(me, "currency", me.tables.currency.begin()->currencyCode, stadium.victoryCurrency));
  }
  return items;
}

// Applies a match to the player: streak, rating, rewards, score points, then the counts. Bots and
// reports without a result change nothing, but the callers still store an answer, so these are
// finished too. It does not check whether the match was settled before; the callers must.
Items SettleMatch(Player& me, const MatchReport& report) {
  if (me.kind == PlayerKind::Bot || !report.Result()) return {};
  std::string matchType = Text(report.Record()["matchType"]);
  UpdateStreak(me, *report.Result());
  const SDK::MatchSetup* setup = me.tables.matches.GetAllTypes().Find(matchType);
  if (setup && setup->enableSkillRating) UpdateRating(me, report);
  Items rewards = report.Result() == MatchResult::Won ? RewardVictory(me, matchType) : Items();
  AddScorePoints(me, report.ScorePoints());

  Value counts = report.Counts();
  std::string eventId = Text(report.Record()["event"]);
  const SDK::EventDefinition* event = me.tables.events.definitions.Find(eventId);
  // Must come before the counts are added, as the three sets of statistics and the event all get
  // the same ones.
  if (event && event->hasSteps) Increase(MapIn(counts, "matches"), "event", 1);
  AddCounts(me.Section("statistics"), counts);
  AddCounts(MapIn(me.Section("dailyStatistics"), "statistics"), counts);
  AddCounts(me.Section("timedLoginStatistics"), counts);
  CountEventMatch(me, eventId, matchType, counts);
  return rewards;
}

// Of two reports that tell different scores the first one holds. Who has left is known here only.
Value AgreedRecord(Call& call, const Value& record) {
  std::string opponent = MatchReport(record, call.playerId).Opponent();
  // The opponent has left when his row is unfinished and its time to report has run out. If he has
  // reported, his stored record is the first one.
  Value row = call.db.Row(
      "SELECT stats, finished IS NULL AND lost_from <= ? AS has_left FROM match_reports WHERE match = ? AND player = ?",
      {call.Me().Now(), record["matchId"], opponent});
  Value first = Parsed(row["stats"]), agreed = record.Clone();
  // Written in either case, so a name that the client sent does not count.
  MapIn(agreed, "statistics").Set("leftBy", Number(row["has_left"]) == 1 ? opponent : "");
  // Compares the lists as JSON text. If the opponent reported 2 to 1 and this player sends 3 to 1,
  // his record gets 2 to 1 and keeps the rest as he sent it.
  if (first["teamResults"].IsNone() ||
      base::WriteJson(first["teamResults"]) == base::WriteJson(record["teamResults"])) {
    return agreed;
  }
  base::Logger::LogWarning("The players of match {} report different results; the first report holds",
                           base::WriteJson(record["matchId"]));
  agreed.Set("teamResults", first["teamResults"]);
  return agreed;
}

// Reads the rating as it is now, so it must be built after the match is settled.
Value MatchEndPayload(const Player& me, const Items& rewards) {
  return Value::Map({{"rewards", ToList(rewards)}, {"status", Value::Map({{"skillRating", me.Rating()}})}});
}

// Gives the answer, which holds from now on.
Value KeepReport(const Player& me, const MatchReport& report, const Items& rewards) {
  Value answer = MatchEndPayload(me, rewards);
  // These belong together: the time takes the match off the unfinished ones, the record serves the
  // opponent's report, and the answer is what a repeated MatchEnd returns.
  me.world.db.Run("UPDATE match_reports SET finished = ?, stats = ?, answer = ? WHERE match = ? AND player = ?",
                  {me.Now(), report.Record(), answer, report.Record()["matchId"], me.id});
  return answer;
}

// What he has started with somebody else and never reported is over for him, once he is known to be elsewhere. From
// `lostFrom` on the other player's report settles it.
void LeaveMatchesBut(const Player& me, const std::string& currentMatch, std::int64_t lostFrom) {
  // A match that is marked already keeps its first time, so starting more matches does not put off
  // the loss. One that nobody else has started stays open, as no other report could settle it. An
  // empty current match spares none, since MatchStart accepts no empty id.
  me.world.db.Run(
      "UPDATE match_reports AS own SET lost_from = ? "
      "WHERE player = ? AND finished IS NULL AND lost_from IS NULL AND match != ? "
      "AND EXISTS (SELECT 1 FROM match_reports WHERE match = own.match AND player != own.player)",
      {lostFrom, me.id, currentMatch});
}

Reply MatchStart(Call& call, const Arguments& arguments) {
  Player& me = call.Me();
  std::string id = arguments.Text("matchId"), type = arguments.Text("matchType");
  if (id.empty()) RefuseArgument("matchId");
  // If he leaves, only the opponent reports the match, who may play it for another event.
  const SDK::EventDefinition* event = me.tables.events.definitions.Find(Text(arguments.All()["event"]));
  // An event that the tables do not know is stored as empty.
  const std::string playedEvent = event ? event->id : "";
  // A repeated start is ignored, so the first rating and time stay, and neither the last match nor
  // the ones left behind are touched again.
  if (call.db.Run("INSERT OR IGNORE INTO match_reports (match, player, match_type, rating_before, started, event) "
                  "VALUES (?, ?, ?, ?, ?, ?)",
                  {id, me.id, type, me.Rating(), me.Now(), playedEvent})) {
    me.document.Set("lastMatchInfo", Value::Map({{"matchId", id},
                                                 {"matchType", type},
                                                 {"event", playedEvent},
                                                 {"startedAt", me.Now()},
                                                 {"finishedAt", 0}}));
    LeaveMatchesBut(me, id, me.Now() + TimeToReport);  // a lost link may still hold up the last one's report
  }
  return {};
}

// The client repeats it until it succeeds, so nothing that a client can send is refused.
Reply MatchEnd(Call& call, const Arguments& arguments) {
  Player& me = call.Me();
  CheckDocument("statistics", arguments.All(), LargeDocument);
  // Makes the row if the start never arrived, since KeepReport only updates one. Otherwise it
  // changes nothing.
  MatchStart(call, arguments);
  std::string id = arguments.Text("matchId");
  // An answer means that the match is settled. Returning it here keeps a repeated request from
  // giving rewards and rating twice.
  Value stored = call.db.Cell("SELECT answer FROM match_reports WHERE match = ? AND player = ?", {id, me.id});
  if (!stored.IsNone()) return {Parsed(stored)};

  // A late report of an older match must not finish the one he has started since.
  if (Value last = me.Section("lastMatchInfo"); Text(last["matchId"]) == id) last.Set("finishedAt", me.Now());
  MatchReport report(AgreedRecord(call, arguments.All()), me.id);
  Items rewards = SettleMatch(me, report);
  return {KeepReport(me, report, rewards)};
}

// Answers in the form of MatchEnd, with no rewards and the present rating, and changes nothing.
Reply NothingSettled(Call& call, const Arguments&) { return {MatchEndPayload(call.Me(), {})}; }

Reply FinishLastMatchInfo(Call& call, const Arguments&) {
  Player& me = call.Me();
  if (Value last = me.Section("lastMatchInfo"); Number(last["finishedAt"]) == 0) last.Set("finishedAt", me.Now());
  // Counts as lost from now, without the delay that MatchStart grants, so the opponent's next
  // report can already name him as the leaver.
  LeaveMatchesBut(me, "", me.Now());
  return ReplyWithProfile(me);
}

Reply GetMatches(Call& call, const Arguments& arguments) {
  std::int64_t page = arguments.Has("page") ? arguments.Integer("page") : 1;
  std::int64_t limit = arguments.Has("limit") ? arguments.Integer("limit") : MatchesPerPage;
  if (page < 1 || page > MostAmount) RefuseArgument("page");
  if (limit < 1) RefuseArgument("limit");
  // A larger limit is cut down and not refused. Pages count from 1, so page 3 with a limit of 20
  // skips 40 matches.
  limit = std::min(limit, MostMatchesPerPage);

  Value docs = Value::List();
  for (const Value& row : call.db.Rows("SELECT match, stats FROM match_reports WHERE player = ? AND finished NOT NULL "
                                       "ORDER BY finished DESC, rowid DESC LIMIT ? OFFSET ?",
                                       {call.playerId, limit, (page - 1) * limit})) {
    Value record = Parsed(row["stats"]);
    record.Set("_id", row["match"]);
    docs.Add(record);
  }
  return ReplyWith({{"docs", docs}});
}

// A recording's file is named by its match.
bool IsPlainFileName(std::string_view name) {
  constexpr std::size_t Longest = 128;
  // Dots and slashes do not pass, so an id cannot lead out of the player's folder. The check for
  // ASCII comes first, as the answer of isalnum for other letters depends on the locale.
  auto isPlain = [](unsigned char letter) {
    return (letter < 0x80 && std::isalnum(letter)) || letter == '-' || letter == '_';
  };
  return !name.empty() && name.size() <= Longest && std::ranges::all_of(name, isPlain);
}

// Below replays/, where each player has a folder of his newest ones; empty when nobody has sent one.
std::string FindReplay(World& world, const std::string& matchId) {
  if (!IsPlainFileName(matchId)) return {};
  // Looks in the folder of each player with a row for the match, so either one's recording serves
  // both.
  for (const Value& report : world.db.Rows("SELECT player FROM match_reports WHERE match = ?", {matchId})) {
    std::string file = Text(report["player"]) + "/" + matchId;
    if (std::filesystem::exists(world.stateFolder / "replays" / file)) return file;
  }
  return {};
}

// The first recording stays: anybody can report a match under an id that he has seen.
Reply SaveReplay(Call& call, const Arguments& arguments) {
  std::string id = arguments.Text("matchId");
  std::optional<std::string> recording = base::FromBase64(arguments.Text("file", LongestReplayText));
  if (!recording) RefuseArgument("file");
  if (!call.db.Has("SELECT 1 FROM match_reports WHERE match = ? AND player = ?", {id, call.playerId})) {
    Refuse(Code::NOT_FOUND, "You have not played this match");
  }
  // Has to be asked before the search, which gives empty for such a name just as for a missing
  // file, and the id would then name a new one.
  if (!IsPlainFileName(id)) RefuseArgument("matchId");
  // A second recording is dropped without a refusal, so sending it again succeeds.
  if (FindReplay(call.world, id).empty()) {
    KeepFile(call.world.stateFolder / "replays" / call.playerId, id, *recording);
  }
  return {};
}

Reply GetReplay(Call& call, const Arguments& arguments) {
  std::string file = FindReplay(call.world, arguments.Text("matchId"));
  // A missing recording gives an empty address and no refusal.
  return ReplyWith({{"url", file.empty() ? "" : "https://replays.invalid/" + file}});
}

}  // namespace

// Settles what the player has left, once his time has run out and another player's report is
// stored. The same record is read from his side, so his team and result are found anew. KeepReport
// then finishes his row, and the next call passes over it.
void SettleDesertedMatches(Player& player) {
  // The grouping gives one row for a match even if several others have reported it, so it is
  // settled once.
  for (const Value& row :
       player.world.db.Rows("SELECT other.stats, own.event FROM match_reports own JOIN match_reports other "
                            "ON other.match = own.match AND other.player != own.player AND other.answer NOT NULL "
                            "WHERE own.player = ? AND own.finished IS NULL AND own.lost_from <= ? GROUP BY own.match",
                            {player.id, player.Now()})) {
    Value record = Parsed(row["stats"]);
    // The record is the other player's, who may have played for another event; this player's own
    // row knows his.
    record.Set("event", row["event"]);
    const MatchReport report(record, player.id);
    // The match is settled before KeepReport begins, so the stored answer holds the new rating.
    KeepReport(player, report, SettleMatch(player, report));
  }
}

NamedRequests MatchRequests() {
  return {{"MatchStart", NamedRequest::Function, MatchStart},
          {"MatchEnd", NamedRequest::Function, MatchEnd, NothingSettled},
          {"FinishLastMatchInfo", NamedRequest::Script, FinishLastMatchInfo},
          {"GetMatches", NamedRequest::Function, GetMatches},
          {"SaveReplay", NamedRequest::Function, SaveReplay},
          {"GetReplay", NamedRequest::Function, GetReplay}};
}

}  // namespace server
