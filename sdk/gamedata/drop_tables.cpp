/*
 * Groups the flat rows of the "DropTables" list into one vector per table id, in row order, and
 * looks such a vector up again.
 */
#include "sdk/gamedata/drop_tables.h"

namespace Kalvon::ZarnVorda {

using namespace SDK;

DropTables::DropTableContent::DropTableContent(const Value& row) {
  Read(row, "itemType", itemType, EOnNotFound::LogError);
  Read(row, "itemId", itemId, EOnNotFound::LogError);
  Read(row, "weight", weight);
}

DropTables::DropTables(const Value& titleData) {
  ForEachRow(ReadList(titleData, "DropTables", EOnNotFound::LogError), "DropTables", [&](const Value& row) {
    std::string id;
    if (!Read(row, "id", id, EOnNotFound::LogError)) throw std::runtime_error("A drop-table row has no id");
    // The first row with an id creates its table, later ones extend it.
    m_tables[id].emplace_back(row);
  });
}

const std::vector<DropTables::DropTableContent>* DropTables::GetDropTable(std::string_view id) const {
  auto found = m_tables.find(id);
  // Points into the map, so it is valid only while this DropTables lives.
  if (found != m_tables.end()) return &found->second;
  Logger::LogError("Can't find drop table {}", id);
  return nullptr;
}

}  // namespace Kalvon::ZarnVorda
