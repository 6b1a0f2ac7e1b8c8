#include "server/world.h"

#include "platform/base/chance.h"
#include "platform/base/clock.h"
#include "server/population.h"

namespace server {

World::World(const services::ServiceOptions& options)
    : stateFolder(options.stateFolder),
      storage(OpenStorage(stateFolder)),
      db(*storage.database),
      secrets(storage.key, options.manual),
      content(options.dataFolder, options.newPlayerFile),
      dice(base::Chance{}()) {
  if (!storage.isNew) return;
  Database::Transaction transaction(db);
  CreateTables(db);
  if (content.HasTables() && content.HasNewPlayer()) Populate(*this);
  transaction.Commit();
}

std::vector<services::LinkId> World::LinksOf(const std::string& player) const {
  std::vector<services::LinkId> links;
  for (const auto& [link, players] : playersByLink) {
    if (players.contains(player)) links.push_back(link);
  }
  return links;
}

std::int64_t World::LastConnection(const std::string& player) {
  std::int64_t now = base::UtcNow();
  if (!LinksOf(player).empty()) return now;
  return std::min(now, Number(db.Cell("SELECT last_seen FROM players WHERE id = ?", {player})));
}

bool World::Exists(const std::string& player) { return db.Has("SELECT 1 FROM players WHERE id = ?", {player}); }

}  // namespace server
