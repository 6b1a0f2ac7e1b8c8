/*
 * Builds the state that requests share, and tracks which player each link speaks for. A player's
 * last_seen is written when a link leaves him or closes; until then his open link counts as
 * presence.
 */
#include "server/world.h"

#include "platform/base/chance.h"
#include "platform/base/clock.h"
#include "server/population.h"

namespace server {

// Members are made in the order of their declaration: db refers into storage, and secrets needs
// its key.
World::World(const services::ServiceOptions& options)
    : stateFolder(options.stateFolder),
      storage(OpenStorage(stateFolder)),
      db(*storage.database),
      secrets(storage.key, options.manual),
      content(options.dataFolder, options.newPlayerFile),
      dice(base::Chance{}()) {
  if (storage.isNew) {
    // If filling the world fails, the tables vanish too, and the next start begins anew.
    Database::Transaction transaction(db);
    CreateTables(db);
    if (content.HasTables() && content.HasNewPlayer()) Populate(*this);
    transaction.Commit();
  }
  BoundTables(db);
}

void World::SpeaksFor(services::LinkId link, const std::string& player) {
  std::string& known = visits[link].player;
  if (known == player) return;
  NoteLastSeen(std::exchange(known, player));
}

void World::LinkClosed(services::LinkId link) {
  if (auto visit = visits.extract(link)) NoteLastSeen(visit.mapped().player);
}

std::vector<services::LinkId> World::LinksOf(const std::string& player) const {
  std::vector<services::LinkId> links;
  for (const auto& [link, visit] : visits) {
    if (visit.player == player) links.push_back(link);
  }
  return links;
}

std::int64_t World::LastConnection(const std::string& player) {
  std::int64_t now = base::UtcNow();
  if (!LinksOf(player).empty()) return now;
  // A clock that was set back cannot yield a time in the future.
  return std::min(now, Number(db.Cell("SELECT last_seen FROM players WHERE id = ?", {player})));
}

void World::NoteLastSeen(const std::string& player) {
  db.Run("UPDATE players SET last_seen = ? WHERE id = ?", {base::UtcNow(), player});
}

bool World::Exists(const std::string& player) { return db.Has("SELECT 1 FROM players WHERE id = ?", {player}); }

}  // namespace server
