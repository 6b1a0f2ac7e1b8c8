#pragma once
// Weighted lists from which one content is drawn. The backend draws; screens show the shares.

#include <map>

#include "sdk/gamedata/rows.h"

namespace Kalvon::ZarnVorda {

class DropTables {
 public:
  struct DropTableContent {
    std::string itemType;  // "card" or "bundle"
    std::string itemId;
    std::int32_t weight = 0;  // relative to the sum of the table

    explicit DropTableContent(const SDK::Value& row);
  };

  DropTables() = default;
  explicit DropTables(const SDK::Value& titleData);

  const std::vector<DropTableContent>* GetDropTable(std::string_view id) const;  // null for an unknown table

 private:
  std::map<std::string, std::vector<DropTableContent>, std::less<>> m_tables;
};

}  // namespace Kalvon::ZarnVorda
