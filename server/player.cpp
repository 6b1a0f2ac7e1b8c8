/*
 * Loads a player's document from the database, builds from it the profiles that he and others see,
 * and writes it back when it has changed. The constructor remembers the stored text, other code
 * changes the document in memory, and Save compares the two, so a change without a later Save is
 * lost. Create and Save also copy what queries need into columns and rows of their own. Profile
 * and PublicProfile both end in Completed, which fills in missing sections and adds what comes
 * from the player's row and the tables.
 */
#include "server/player.h"

#include "platform/base/clock.h"
#include "platform/base/dictionary_tools.h"
#include "platform/base/random_id.h"
#include "platform/base/text.h"
#include "server/chests.h"
#include "server/refusal.h"
#include "server/statistics.h"

namespace server {
namespace {

// The client fails to read a profile, or complains, when one of these is missing or null.
constexpr std::string_view EmptySections = R"({
  "currentDeck": 1, "skillRating": 0, "maxSkillRating": 0, "experience": 0, "experienceLevel": 1, "avatar": "",
  "accountType": "", "cards": [], "decks": [], "chestSlots": {}, "statistics": {}, "customData": {}, "streak": {},
  "timeWarp": 0, "sessionCount": {"loginCount": 0}, "tutorialSteps": {}, "achievements": [], "purchases": {},
  "completedDailyChallenges": {}, "division": {"divisionId": 0, "groupId": ""}, "divisionRewards": {},
  "watchToEarn": {}, "rewards": {"inboxRewards": []}, "events": [], "timedLogin": {}, "timedLoginStatistics": {},
  "lastMatchInfo": {}, "dailyStatistics": {"statistics": {}, "date": {"startDate": 0, "endDate": 0}}
})";

// Only what is listed here is copied for others, so a new section of the document stays private
// until its key is added.
constexpr std::string_view PublicKeys[] = {"avatar",     "skillRating", "maxSkillRating",  "experience",
                                           "statistics", "streak",      "experienceLevel", "dailyStatistics",
                                           "cards",      "decks",       "currentDeck"};
constexpr std::string_view PublicCustomKeys[] = {"favTeam", "favteamNum"};

// A key that the map lacks is left out, not set to null, so that Completed can still add its
// default.
Value CopyOfKeys(const Value& map, std::span<const std::string_view> keys) {
  Value copy = Value::Map();
  for (std::string_view key : keys) {
    if (const Value* value = map.Find(key)) copy.Set(std::string(key), *value);
  }
  return copy;
}

// Rating and level stand at the top of the document and not among its counters, so they are picked
// out first. The rating is known by its name in any case of letters, the level by its type.
std::int64_t LeaderboardValue(const Value& document, const SDK::StatDefinition& statistic) {
  if (base::EqualsIgnoringCase(statistic.gameName, "SkillRating")) return Number(document["skillRating"]);
  if (statistic.statType == "ExperienceLevel") return Number(document["experienceLevel"]);
  return Count(document["statistics"], statistic.gameName);
}

// What queries need of a document stands beside it. A bot is on no leaderboard, since its ticket says how good it is.
void CopyForQueries(World& world, const std::string& id, PlayerKind kind, const Value& document) {
  world.db.Run(
      "UPDATE players SET alias = ?, skill_rating = ?, level = ? WHERE id = ?",
      {Text(document["aliasInfo"]["alias"]), Number(document["skillRating"]), Number(document["experienceLevel"]), id});
  // A player can turn into a bot after his creation, as matchmaking does with MarkAsBot, so rows
  // from before are removed here.
  if (kind == PlayerKind::Bot) world.db.Run("DELETE FROM statistics WHERE player = ?", {id});
  // The names of the statistics come from the tables. Without them no rows are written until a
  // later Save that has something to store.
  if (kind == PlayerKind::Bot || !world.content.HasTables()) return;
  for (const SDK::StatDefinition& statistic : world.content.GetTables().statsData.statsData) {
    // The first time inserts a row even for 0. After that a row is touched only if its value
    // differs: 7 over 7 writes nothing.
    world.db.Run(
        "INSERT INTO statistics (player, name, value) VALUES (?1, ?2, ?3) "
        "ON CONFLICT DO UPDATE SET value = ?3 WHERE value != ?3",
        {id, statistic.playFabName, LeaderboardValue(document, statistic)});
  }
}

}  // namespace

void Player::Create(World& world, const std::string& id, PlayerKind kind, const Value& document) {
  // The one ?5 serves three columns, so created, last_login and last_seen begin exactly equal.
  world.db.Run(
      "INSERT INTO players (id, title_id, kind, document, created, last_login, last_seen) "
      "VALUES (?1, ?2, ?3, ?4, ?5, ?5, ?5)",
      {id, RandomHex(8), static_cast<int>(kind), document, base::UtcNow()});
  CopyForQueries(world, id, kind, document);
}

// Chests in the starting slots get their ids here, so that the first chests of two players never
// share one. Slots that hold no chest are passed over.
Value Player::NewDocument(const World& world) {
  Value document = world.content.NewPlayer();
  for (const auto& [name, group] : document["chestSlots"].Entries()) {
    for (auto [slot, chest] : group["chests"].Entries()) {
      if (HoldsChest(chest)) chest.Set("ItemInstanceId", base::NewRandomId());
    }
  }
  return document;
}

Player::Player(World& owner, std::string playerId)
    : world(owner), tables(owner.content.GetTables()), id(std::move(playerId)) {
  Value row = world.db.Row("SELECT kind, document_stamp, document FROM players WHERE id = ?", {id});
  if (row.IsNone()) Refuse(Code::NOT_FOUND, "There is no such player");
  kind = static_cast<PlayerKind>(Number(row["kind"]));
  m_stamp = Number(row["document_stamp"]);
  // The text is kept as it was read, for Save to compare with. If it is formatted otherwise than
  // WriteJson does it, the first Save writes once without a real change.
  m_storedDocument = Text(row["document"]);
  document = Parsed(row["document"]);
  // Refused and not replaced by an empty map, which a later Save would write over the stored text.
  if (!document.IsMap()) Refuse(Code::INTERNAL_ERROR, "The profile cannot be read");
}

// The warp only leads forward: 5000 adds 5000, while -5000 adds nothing. Stamps and bans go by
// UtcNow and ignore it.
std::int64_t Player::Now() const { return base::UtcNow() + std::max<std::int64_t>(0, Number(document["timeWarp"])); }

std::string Player::Alias() const { return Text(document["aliasInfo"]["alias"]); }

bool Player::CanChangeAlias() const {
  // With a limit of 2 he may change it at a count of 0 or 1, but no longer at 2.
  return Number(document["aliasInfo"]["changesCount"]) < tables.general.changeAliasLimit;
}

std::int32_t Player::Rating() const { return static_cast<std::int32_t>(Number(document["skillRating"])); }

const SDK::StadiumDataObject& Player::Stadium() const { return StadiumAt(Rating()); }

const SDK::StadiumDataObject& Player::StadiumAt(std::int64_t rating) const {
  const SDK::StadiumDataObject* reached = tables.stadium.GetHighestStadium(static_cast<std::int32_t>(rating));
  // A rating below every stadium gets the first one, so the tables must hold at least one.
  return reached ? *reached : tables.stadium.Stadiums().at(0);
}

Value Player::Card(std::string_view name) const { return FindBy(document["cards"], "card", name); }

Value Player::Profile() {
  // The client drops the second of two profiles that carry one time.
  m_stamp = std::max(base::UtcNow(), m_stamp + 1);
  // Written at once, as Save leaves this column alone, and the next Player loaded for this id must
  // go on from it. With a last stamp of 1000 and a clock at 990, the profile gets 1001.
  world.db.Run("UPDATE players SET document_stamp = ? WHERE id = ?", {m_stamp, id});

  // The chests below are altered for display only. In the document itself, the next Save would
  // store that.
  Value profile = document.Clone();
  for (const auto& [slot, chest] : profile["chestSlots"]["timedChest"]["chests"].Entries()) {
    ShowFullTimeIfLocked(chest, Now());
  }
  profile.Set("mark", Mark());
  return Completed(profile, m_stamp);
}

// Changes with the player's document or with the points of anyone in his unsettled division group.
// The stamp is not part of it, so two profiles with nothing new between them carry the same mark.
// Without such a group the query joins no points.
std::int64_t Player::Mark() const {
  const Value points = world.db.Cell(
      "SELECT group_concat(points) FROM division_members WHERE division_group = "
      "(SELECT division_group FROM division_members WHERE player = ? AND settled = 0)",
      {id});
  return base::HashOf(base::WriteJson(document) + Text(points));
}

// Sections that are not listed, such as purchases, still appear, but with the empty defaults from
// Completed, which also adds the alias. The stamp is the plain clock and leaves m_stamp as it was.
Value Player::PublicProfile() {
  Value profile = CopyOfKeys(document, PublicKeys);
  profile.Set("customData", CopyOfKeys(document["customData"], PublicCustomKeys));
  return Completed(profile, base::UtcNow());
}

Value Player::Completed(Value profile, std::int64_t stamp) const {
  Value empty = *base::ParseJson(EmptySections);
  for (const auto& [key, section] : empty.Entries()) base::TryAdd(profile, key, section);

  Value row =
      world.db.Row("SELECT title_id, created, last_login, ban_reason, ban_until FROM players WHERE id = ?", {id});
  std::int64_t banEnds = Number(row["ban_until"]);
  // A ban needs a reason, and an end of 0 means that it has none. With an end of 500 and a clock
  // at 600 it is over.
  bool isBanned = !Text(row["ban_reason"]).empty() && (banEnds == 0 || banEnds > base::UtcNow());
  std::int32_t version = 0;
  base::TryGetInt(tables.sourceData, "version", version, base::EOnNotFound::Nothing, 1);

  profile.Set("generatedAt", IsoTime(stamp));
  profile.Set("gameDataVersion", version);
  profile.Set("titleInfo", Value::Map({{"Origination", "CustomId"},
                                       {"Created", IsoTime(Number(row["created"]))},
                                       {"FirstLogin", IsoTime(Number(row["created"]))},
                                       {"LastLogin", IsoTime(Number(row["last_login"]))},
                                       {"isBanned", isBanned},
                                       {"TitlePlayerAccount", Value::Map({{"Id", row["title_id"]}})}}));
  // Replaces the document's own section, since canChange is worked out anew from the limit in the
  // tables.
  profile.Set("aliasInfo", Value::Map({{"alias", Alias()},
                                       {"changesCount", Number(document["aliasInfo"]["changesCount"])},
                                       {"lastChange", Number(document["aliasInfo"]["lastChange"])},
                                       {"canChange", CanChangeAlias()}}));
  return profile;
}

void Player::Save() {
  std::string text = base::WriteJson(document);
  // Spares the writes when nothing has changed. A new kind alone does not count as a change, so
  // CopyForQueries learns of it only together with a changed document.
  if (text == m_storedDocument) return;
  world.db.Run("UPDATE players SET document = ? WHERE id = ?", {text, id});
  CopyForQueries(world, id, kind, document);
  // Comes last, so that after a failed write the next Save still sees a difference and tries
  // again.
  m_storedDocument = std::move(text);
}

}  // namespace server
