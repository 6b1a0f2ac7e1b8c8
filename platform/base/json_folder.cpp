/*
 * Merges the JSON objects of one folder into a single map. All files are read and parsed before
 * the first key is merged, and tables in the short form are spread out on the way.
 */
#include "platform/base/json_folder.h"

#include <fmt/format.h>

#include <map>
#include <stdexcept>

#include "platform/base/file.h"
#include "platform/base/json.h"

namespace base {
namespace {

// The rows of a table with shared keys; any other value as it is.
Value Spread(const Value& table) {
  // Exactly these two keys mark the short form; a table with a third one is ordinary data.
  const Value* every = table.Find("every");
  const Value* rows = table.Find("rows");
  if (!every || !rows || table.Entries().size() != 2) return table;
  // The row is a copy that shares its map with the list, so Set reaches the rows returned below.
  // With every {"cost": 1}, the row {"id": 7} gains cost 1, while a row with cost 5 keeps it.
  for (Value row : rows->Items()) {
    for (const auto& [key, value] : every->Entries()) {
      // Cloned, so that a nested list or map is not shared between rows.
      if (!row.Find(key)) row.Set(key, value.Clone());
    }
  }
  return *rows;
}

}  // namespace

Value ReadJsonFolder(const std::filesystem::path& folder) {
  std::map<std::filesystem::path, Value> files;  // sorted, so that the result does not depend on the file system
  for (const auto& entry : std::filesystem::directory_iterator(folder)) {
    if (entry.path().extension() != ".json") continue;
    std::optional<std::string> text = ReadFile(entry.path());
    if (!text) throw std::runtime_error(fmt::format("{} cannot be read", entry.path().string()));
    std::optional<Value> content = ParseJson(*text);
    if (!content || !content->IsMap()) {
      throw std::runtime_error(fmt::format("{} is not a JSON object", entry.path().string()));
    }
    files.emplace(entry.path(), std::move(*content));
  }
  if (files.empty()) throw std::runtime_error(fmt::format("{} holds no JSON files", folder.string()));

  Value all = Value::Map();
  std::map<std::string, std::string, std::less<>> origins;
  for (const auto& [path, content] : files) {
    for (const auto& [key, value] : content.Entries()) {
      // emplace keeps the first entry, so on a clash origin still names the earlier file for the
      // message.
      auto [origin, isNew] = origins.emplace(key, path.filename().string());
      if (!isNew) {
        throw std::runtime_error(
            fmt::format("[{}] stands in {} and in {}", key, origin->second, path.filename().string()));
      }
      all.Set(key, Spread(value));
    }
  }
  return all;
}

}  // namespace base
