#pragma once
// What the server reads from the data folder. A file that is missing or no JSON is named
// in the log once and counts as empty.

#include <filesystem>
#include <memory>

#include "sdk/gamedata/drop_tables.h"
#include "sdk/gamedata/game_data.h"
#include "server/values.h"

namespace server {

namespace SDK = Kalvon::SDK;

// The same records as the client reads, so that both sides know one price.
struct Tables : SDK::GameData {
  explicit Tables(const Value& titleData);

  Kalvon::ZarnVorda::DropTables dropTables;
  std::string json;  // as it is sent
};

class Content {
 public:
  Content(std::filesystem::path dataFolder, const std::filesystem::path& newPlayerFile);

  // Reads the tables again when the day has changed, since their dates stand relative to today. Between requests only.
  void Refresh();
  bool HasTables() const { return m_tables != nullptr; }
  const Tables& GetTables() const;  // refuses with 500 while there are none

  const Value& Catalog() const { return m_catalog; }
  const Value& Live() const { return m_live; }
  Value Population() const;
  bool HasNewPlayer() const { return !m_newPlayer.IsNone(); }
  Value NewPlayer() const;  // a document of his own; refuses with 500 when there is none

  bool HasBlockedWord(std::string_view text) const;

 private:
  std::filesystem::path m_dataFolder;
  Value m_catalog;
  Value m_live;
  Value m_newPlayer;
  std::unique_ptr<Tables> m_tables;
  std::int64_t m_day = 0;
  bool m_failureLogged = false;
};

}  // namespace server
