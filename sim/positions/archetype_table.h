#pragma once
// A sheet of the game data with one row of tuning per archetype.

#include <fmt/format.h>

#include <functional>
#include <map>
#include <stdexcept>
#include <string>
#include <string_view>

#include "platform/base/json_tools.h"
#include "platform/simulation/log.h"

namespace Kalvon::ZarnVorda {

// Row is made from the row's map in the sheet; Row{} is the row of an archetype that the sheet forgot.
template <class Row>
class ArchetypeTable {
 public:
  // An archetype that stands in the sheet twice is an exception: nobody could tell which row holds.
  ArchetypeTable(const base::Value& gameData, std::string_view sheetName) : m_sheetName(sheetName) {
    base::Value rows;
    base::TryGetList(gameData, sheetName, rows, base::EOnNotFound::LogError);
    for (const base::Value& row : rows.Items()) {
      std::string archetype;
      base::TryGetString(row, "archetype", archetype, base::EOnNotFound::LogError);
      if (!m_rows.emplace(archetype, Row(row)).second) {
        throw std::invalid_argument(fmt::format("{} holds {} twice", sheetName, archetype));
      }
    }
  }

  const Row* Find(std::string_view archetype) const {
    auto found = m_rows.find(archetype);
    return found == m_rows.end() ? nullptr : &found->second;
  }
  const Row& operator[](std::string_view archetype) const {
    if (const Row* row = Find(archetype)) return *row;
    simulation::SimulationLog().Error(fmt::format("{} has no row for {}", m_sheetName, archetype));
    static const Row empty{};
    return empty;
  }

 private:
  std::string m_sheetName;
  std::map<std::string, Row, std::less<>> m_rows;
};

}  // namespace Kalvon::ZarnVorda
