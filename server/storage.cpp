/*
 * Opens the server's database and key, brings the database to the current form and keeps folders
 * of files small. OpenStorage reads the key, lets OpenSoundDatabase check and upgrade the
 * database, and on damage moves the files away and begins with an empty one. An empty database
 * comes back with isNew set and without tables, so the caller runs CreateTables inside its own
 * transaction. BoundTables comes after that on every connection, since its triggers are temporary
 * and need the tables. Every DatabaseError made here carries a flag that decides between a fresh
 * start and a refusal to start.
 */
#include "server/storage.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <unistd.h>

#include <algorithm>

#include "platform/base/clock.h"
#include "platform/base/file.h"
#include "platform/base/logger.h"
#include "server/secrets.h"
#include "server/values.h"

namespace server {
namespace {

// This number includes the file that KeepFile has just written.
constexpr std::size_t MostKeptFiles = 200;

// Whoever changes AllTables adds here the step, such as an "ALTER TABLE", that gives the players' databases the same
// form. The first one leads from version 1 to 2, and so on: the version follows from their number. Only a damaged
// database is set aside, with all that the players had; a newer program's is left as it is.
// A table of a player's things also gets its line in DeleteCurrentPlayer.
constexpr std::initializer_list<Sql> Steps = {
    // To 2: "finished" below zero was "lost_from", and until the report came "stats" held the event.
    R"(
  ALTER TABLE match_reports ADD event TEXT NOT NULL DEFAULT '';
  ALTER TABLE match_reports ADD lost_from INTEGER;
  UPDATE match_reports SET event = ifnull(json_extract(stats, '$.event'), ''), stats = NULL
    WHERE answer IS NULL AND json_valid(stats);
  UPDATE match_reports SET lost_from = -finished, finished = NULL WHERE finished < 0;
)",
    // To 3: touchdowns were counted before points were. A damaged document stays as it is.
    R"(
  UPDATE players SET document = json_set(document, '$.statistics.score',
                                         7 * json_extract(document, '$.statistics.touchdown') +
                                         3 * ifnull(json_extract(document, '$.statistics.fieldgoal'), 0))
    WHERE iif(json_valid(document), json_extract(document, '$.statistics.touchdown') NOT NULL AND
                                    json_extract(document, '$.statistics.score') IS NULL, 0);
)"};

// Times are milliseconds, documents JSON text. Ids that clients see or that give an order are never used twice.
constexpr Sql AllTables = R"(
  CREATE TABLE players (
    id TEXT PRIMARY KEY, title_id TEXT NOT NULL, kind INTEGER NOT NULL,
    alias TEXT NOT NULL DEFAULT '', skill_rating INTEGER NOT NULL DEFAULT 0, level INTEGER NOT NULL DEFAULT 1,
    user_name TEXT UNIQUE COLLATE NOCASE, email TEXT UNIQUE COLLATE NOCASE, password_hash TEXT,
    created INTEGER NOT NULL, last_login INTEGER NOT NULL, last_seen INTEGER NOT NULL,
    ban_reason TEXT NOT NULL DEFAULT '', ban_until INTEGER NOT NULL DEFAULT 0,
    document_stamp INTEGER NOT NULL DEFAULT 0, document TEXT NOT NULL) STRICT;
  CREATE INDEX house_players ON players (id) WHERE kind = 2;

  CREATE TABLE identities (
    provider TEXT, subject_hash TEXT, player TEXT NOT NULL REFERENCES players ON DELETE CASCADE, display TEXT NOT NULL,
    PRIMARY KEY (provider, subject_hash)) STRICT, WITHOUT ROWID;
  CREATE INDEX identities_by_player ON identities (player);

  CREATE TABLE tokens (
    token_hash TEXT PRIMARY KEY, kind INTEGER NOT NULL, player TEXT NOT NULL REFERENCES players ON DELETE CASCADE,
    issued INTEGER NOT NULL) STRICT, WITHOUT ROWID;

  CREATE TABLE statistics (
    player TEXT REFERENCES players ON DELETE CASCADE, name TEXT, value INTEGER NOT NULL,
    PRIMARY KEY (player, name)) STRICT, WITHOUT ROWID;
  CREATE INDEX leaderboards ON statistics (name, value DESC, player);

  CREATE TABLE grants (
    player TEXT REFERENCES players ON DELETE CASCADE, key TEXT, PRIMARY KEY (player, key)) STRICT, WITHOUT ROWID;
  CREATE TABLE friends (
    player TEXT REFERENCES players ON DELETE CASCADE, friend TEXT REFERENCES players ON DELETE CASCADE,
    PRIMARY KEY (player, friend)) STRICT, WITHOUT ROWID;
  CREATE TABLE chat_blocks (
    player TEXT REFERENCES players ON DELETE CASCADE, blocked TEXT REFERENCES players ON DELETE CASCADE,
    PRIMARY KEY (player, blocked)) STRICT, WITHOUT ROWID;

  CREATE TABLE clans (
    id TEXT PRIMARY KEY, name TEXT NOT NULL UNIQUE COLLATE NOCASE, description TEXT NOT NULL,
    is_public INTEGER NOT NULL, requirement INTEGER NOT NULL, metadata TEXT NOT NULL, language TEXT NOT NULL) STRICT;
  CREATE TABLE clan_members (
    player TEXT PRIMARY KEY REFERENCES players ON DELETE CASCADE,
    clan TEXT NOT NULL REFERENCES clans ON DELETE CASCADE, role TEXT NOT NULL, joined INTEGER NOT NULL) STRICT;
  CREATE INDEX members_by_clan ON clan_members (clan, joined);

  CREATE TABLE donations (
    id TEXT PRIMARY KEY, clan TEXT NOT NULL REFERENCES clans ON DELETE CASCADE,
    player TEXT NOT NULL UNIQUE REFERENCES players ON DELETE CASCADE, card TEXT NOT NULL, requested INTEGER NOT NULL,
    created INTEGER NOT NULL) STRICT;
  CREATE INDEX donations_by_clan ON donations (clan, created);
  CREATE TABLE donation_gifts (
    id INTEGER PRIMARY KEY, donation TEXT NOT NULL REFERENCES donations ON DELETE CASCADE,
    player TEXT NOT NULL REFERENCES players ON DELETE CASCADE, amount INTEGER NOT NULL) STRICT;
  CREATE INDEX gifts_by_donation ON donation_gifts (donation);

  CREATE TABLE badges (
    id INTEGER PRIMARY KEY AUTOINCREMENT, player TEXT NOT NULL REFERENCES players ON DELETE CASCADE,
    type TEXT NOT NULL, payload TEXT NOT NULL, created INTEGER NOT NULL, UNIQUE (player, type, payload)) STRICT;
  CREATE TABLE inbox (
    id INTEGER PRIMARY KEY AUTOINCREMENT, player TEXT NOT NULL REFERENCES players ON DELETE CASCADE,
    type TEXT NOT NULL, payload TEXT NOT NULL, created INTEGER NOT NULL, claimed INTEGER NOT NULL DEFAULT 0) STRICT;
  CREATE INDEX inbox_by_player ON inbox (player);

  CREATE TABLE match_reports (
    match TEXT NOT NULL, player TEXT NOT NULL REFERENCES players ON DELETE CASCADE, match_type TEXT NOT NULL,
    rating_before INTEGER NOT NULL, started INTEGER NOT NULL, finished INTEGER, stats TEXT, answer TEXT,
    event TEXT NOT NULL DEFAULT '', lost_from INTEGER, PRIMARY KEY (match, player)) STRICT;
  CREATE INDEX matches_by_player ON match_reports (player, finished);

  CREATE TABLE orders (
    id TEXT PRIMARY KEY, player TEXT NOT NULL REFERENCES players ON DELETE CASCADE, store TEXT NOT NULL,
    item TEXT NOT NULL, quantity INTEGER NOT NULL, currency TEXT NOT NULL DEFAULT '', paid INTEGER NOT NULL DEFAULT 0,
    state TEXT NOT NULL, answer TEXT, created INTEGER NOT NULL) STRICT;
  CREATE INDEX orders_by_player ON orders (player, state);

  CREATE TABLE division_groups (
    id INTEGER PRIMARY KEY AUTOINCREMENT, season TEXT NOT NULL, division INTEGER NOT NULL, starts INTEGER NOT NULL,
    ends INTEGER NOT NULL) STRICT;
  CREATE INDEX groups_by_season ON division_groups (season, division);
  CREATE TABLE division_members (
    division_group INTEGER REFERENCES division_groups, player TEXT REFERENCES players ON DELETE CASCADE,
    seat INTEGER NOT NULL, points INTEGER NOT NULL DEFAULT 0, settled INTEGER NOT NULL DEFAULT 0,
    PRIMARY KEY (division_group, player)) STRICT, WITHOUT ROWID;
  CREATE INDEX groups_by_player ON division_members (player, settled);

  CREATE TABLE chat_messages (
    id INTEGER PRIMARY KEY AUTOINCREMENT, channel TEXT NOT NULL REFERENCES clans ON DELETE CASCADE,
    sender TEXT NOT NULL, custom_type TEXT NOT NULL, text TEXT NOT NULL, data TEXT NOT NULL,
    created INTEGER NOT NULL) STRICT;
  CREATE INDEX messages_by_channel ON chat_messages (channel);
)";

// Without an answer that is kept here nothing is lost but the protection of a request that is repeated. So an older
// program may do without the table, and it makes no new version.
constexpr Sql Answers = R"(
  CREATE TABLE IF NOT EXISTS answers (
    player TEXT NOT NULL REFERENCES players ON DELETE CASCADE, request TEXT NOT NULL, answer TEXT NOT NULL,
    PRIMARY KEY (player, request)) STRICT;
)";

// What requests can add to without end, some of them to other players' things, keeps its newest rows. Besides these
// stay mails with a reward that waits, orders that are paid and not delivered, and the message that a leader has
// pinned.
constexpr Sql Bounds = R"(
  CREATE TEMP TRIGGER newest_answers AFTER INSERT ON answers BEGIN
    DELETE FROM answers WHERE player = new.player AND rowid <=
      (SELECT rowid FROM answers WHERE player = new.player ORDER BY rowid DESC LIMIT 1 OFFSET 20);
  END;
  CREATE TEMP TRIGGER newest_badges AFTER INSERT ON badges BEGIN
    DELETE FROM badges WHERE player = new.player AND type = new.type AND id <=
      (SELECT id FROM badges WHERE player = new.player AND type = new.type ORDER BY id DESC LIMIT 1 OFFSET 100);
  END;
  CREATE TEMP TRIGGER newest_mails AFTER INSERT ON inbox BEGIN
    DELETE FROM inbox WHERE player = new.player AND id <=
      (SELECT id FROM inbox WHERE player = new.player ORDER BY id DESC LIMIT 1 OFFSET 100)
      AND (claimed = 1 OR iif(json_valid(payload), ifnull(json_array_length(payload, '$.rewards'), 0), 0) = 0);
  END;
  CREATE TEMP TRIGGER newest_messages AFTER INSERT ON chat_messages BEGIN
    DELETE FROM chat_messages WHERE channel = new.channel AND id <=
      (SELECT id FROM chat_messages WHERE channel = new.channel ORDER BY id DESC LIMIT 1 OFFSET 1000)
      AND id IS NOT (SELECT max(id) FROM chat_messages WHERE channel = new.channel AND custom_type = 'Admin');
  END;
  CREATE TEMP TRIGGER newest_matches AFTER INSERT ON match_reports BEGIN
    DELETE FROM match_reports WHERE player = new.player AND rowid <=
      (SELECT rowid FROM match_reports WHERE player = new.player ORDER BY rowid DESC LIMIT 1 OFFSET 1000);
  END;
  CREATE TEMP TRIGGER newest_orders AFTER INSERT ON orders BEGIN
    DELETE FROM orders WHERE player = new.player AND state NOT IN ('paid', 'confirmed') AND rowid <=
      (SELECT rowid FROM orders WHERE player = new.player ORDER BY rowid DESC LIMIT 1 OFFSET 100);
  END;
  CREATE TEMP TRIGGER newest_tokens AFTER INSERT ON tokens BEGIN
    DELETE FROM tokens WHERE player = new.player AND kind = new.kind AND issued <
      (SELECT issued FROM tokens WHERE player = new.player AND kind = new.kind ORDER BY issued DESC LIMIT 1 OFFSET 100);
  END;
)";

// Serves a file that exists as well as one that does not. With O_EXCL the open fails when the file
// is there, so an existing one keeps its content and its mode.
std::unique_ptr<Database> OpenDatabaseFile(const std::filesystem::path& file) {
  // SQLite would make it readable for all. Its journal takes the same mode.
  if (int made = open(file.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0600); made >= 0) close(made);
  auto database = std::make_unique<Database>(file);
  // SQLite keeps foreign_keys per connection and usually has it off, so it must be set at each
  // opening; without it no ON DELETE CASCADE in the tables would work. With WAL and NORMAL a power
  // cut can cost the last commits but does not corrupt the file.
  database->RunScript("PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL; PRAGMA foreign_keys = ON");
  return database;
}

// A file that was just made has an empty schema, and so has one whose first transaction was never
// committed.
bool HasNoTables(Database& database) { return !database.Has("SELECT 1 FROM sqlite_schema LIMIT 1"); }

// Returns a database that is empty or passes the check and has the newest version; otherwise it
// throws. The local pointer is destroyed as the exception leaves, so the database is no longer
// held here when the caller renames its files.
std::unique_ptr<Database> OpenSoundDatabase(const std::filesystem::path& file, bool hasKey) {
  std::unique_ptr<Database> database = OpenDatabaseFile(file);
  // This must come before the other checks. An empty database still has version 0, which
  // BringUpToDate refuses as damaged, and it holds no hashes for which a lost key would matter.
  if (HasNoTables(*database)) return database;
  // The argument ends the check at the first fault. A database without one answers with the single
  // row "ok".
  if (Text(database->Cell("PRAGMA quick_check(1)")) != "ok") throw DatabaseError("damaged", true);
  // The stored hashes were made under the lost key and can no longer be matched, so even an intact
  // database counts as damaged here.
  if (!hasKey) throw DatabaseError("server.key is lost", true);
  BringUpToDate(*database, Steps);
  return database;
}

// Renames the database together with its log under one new stem, so that SQLite still finds the
// log when somebody opens the kept file. Returns the bare file name, which OpenStorage hands on in
// setAside.
std::string SetDatabaseAside(const std::filesystem::path& file, std::string_view reason) {
  std::filesystem::path aside = file.parent_path() / fmt::format("state.broken-{}.sqlite", base::UtcNow());
  // The database itself goes last. If the program stops halfway, the old file still stands in its
  // place, and no new database is made beside a log that belongs to the old one.
  for (const char* ending : {"-wal", "-shm", ""}) {
    std::string part = file.string() + ending;
    // The two side files may be absent, for instance after a clean close, and renaming a missing
    // file would throw.
    if (std::filesystem::exists(part)) std::filesystem::rename(part, aside.string() + ending);
  }
  base::Logger::LogError("The database cannot be used ({}) and is kept as {}", reason, aside.filename().string());
  return aside.filename();
}

}  // namespace

// The order is key, database, new key. A returned Storage has an open database and a key of the
// right length, and that key is also on the disk.
Storage OpenStorage(const std::filesystem::path& stateFolder) {
  std::filesystem::path file = stateFolder / "state.sqlite", keyFile = stateFolder / "server.key";
  Storage storage;
  storage.key = base::ReadFile(keyFile).value_or("");
  // A key file that is missing, unreadable or of another length counts as no key at all.
  bool hasKey = storage.key.size() == Secrets::KeyBytes;
  try {
    storage.database = OpenSoundDatabase(file, hasKey);
  } catch (const DatabaseError& failure) {
    // A newer version's database ends the start here, before a file is renamed or a key is
    // written, so the newer program finds all as it was.
    if (!failure.damaged) throw;
    storage.setAside = SetDatabaseAside(file, failure.what());
    // The old path is free now, so this makes an empty database, and isNew becomes true below.
    storage.database = OpenDatabaseFile(file);
  }
  // True at a first start, after a database was set aside, and when an earlier start stopped
  // before its tables were committed.
  storage.isNew = HasNoTables(*storage.database);
  // The new key is written only after the old database is out of the way. Written earlier, a stop
  // in between would leave a key of the right length beside the old tables, and the next start
  // would accept hashes that were made under another key.
  if (!hasKey) {
    storage.key = RandomBytes(Secrets::KeyBytes);
    // Going on with a key that is only in memory would cost the players everything at the next
    // start, which would find tables without their key.
    if (!base::WriteFile(keyFile, storage.key)) throw std::runtime_error("server.key cannot be written");
  }
  return storage;
}

// Expects an empty database, because the plain CREATE TABLE fails on a table that exists. The
// caller's transaction makes tables and version appear together.
void CreateTables(Database& database) {
  database.RunScript(AllTables);
  // The tables already have the newest form, so the steps are skipped: with two steps the version
  // is 1 + 2 = 3.
  database.SetVersion(1 + std::ssize(Steps));
}

// Runs the steps that a database still lacks. With two steps the newest version is 3: a database
// at 1 runs entries 0 and 1, one at 2 runs only entry 1, and one at 3 runs nothing.
void BringUpToDate(Database& database, std::initializer_list<Sql> steps) {
  const std::int64_t newest = 1 + std::ssize(steps);
  std::int64_t version = Number(database.Cell("PRAGMA user_version"));
  // SQLite starts user_version at 0 and CreateTables sets at least 1, so tables with a lower
  // number did not come from a finished CreateTables. The flag true has the file set aside.
  if (version < 1) throw DatabaseError("another version", true);
  if (version > newest) throw DatabaseError("a newer version of the game has saved it", false);
  while (version < newest) {
    // Each step has its own transaction, which takes in the version number as well. After a stop
    // the next start goes on with the first step that was not committed, and none is applied
    // twice.
    Database::Transaction transaction(database);
    // The step from version n to n + 1 stands at index n - 1, so steps may only be added at the
    // end of the list.
    database.RunScript(steps.begin()[version - 1]);
    database.SetVersion(++version);
    transaction.Commit();
  }
}

// The table of answers must be there before the triggers, one of which is set on it. Each trigger
// looks up the first row beyond its limit: OFFSET 20 finds the 21st newest answer, and that one
// and all older ones go, which leaves 20. With 20 or fewer the lookup gives NULL, the comparison
// is not true, and nothing is deleted.
void BoundTables(Database& database) {
  database.RunScript(Answers);
  database.RunScript(Bounds);
}

// Writes first and clears up afterwards, so a failed write costs no older file.
void KeepFile(const std::filesystem::path& folder, const std::string& name, std::string_view content) {
  if (!base::WriteFile(folder / name, content)) throw std::runtime_error("Cannot write into " + folder.string());

  std::vector<std::pair<std::filesystem::file_time_type, std::filesystem::path>> older;
  for (const auto& entry : std::filesystem::directory_iterator(folder)) {
    // The new file is left out of the list, so it stays whatever its time stamp says. This
    // compares bare file names, which is why the name must not contain a folder.
    if (entry.path().filename() != name) older.emplace_back(entry.last_write_time(), entry.path());
  }
  // Newest first; files with the same time are ordered by their path.
  std::ranges::sort(older, std::greater());
  // Keeps 199 of the others beside the new one. With 201 others, those at index 199 and 200 are
  // removed; with 199 or fewer the loop does not run.
  for (std::size_t i = MostKeptFiles - 1; i < older.size(); ++i) std::filesystem::remove(older[i].second);
}

}  // namespace server
