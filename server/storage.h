#pragma once
// The server's files in the state folder: state.sqlite with its tables, server.key, and folders of mails and replays.

#include <filesystem>
#include <memory>
#include <string>

#include "server/database.h"

namespace server {

struct Storage {
  std::unique_ptr<Database> database;
  std::string key;       // under which the database's secrets are hashed
  bool isNew = false;    // still without tables
  std::string setAside;  // the file that holds what all players had until this start; empty: nothing was lost
};

// A database that is damaged or without its key is set aside as state.broken-TIME.sqlite. A newer version's is refused.
Storage OpenStorage(const std::filesystem::path& stateFolder);

void CreateTables(Database& database);
void BringUpToDate(Database& database, std::initializer_list<Sql> steps);  // each step leads to the next version
void BoundTables(Database& database);                                      // while this connection lasts

// Writes a file into a folder that keeps its newest 200. The name must be a plain one. A failure is an exception.
void KeepFile(const std::filesystem::path& folder, const std::string& name, std::string_view content);

}  // namespace server
