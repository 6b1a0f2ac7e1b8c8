/*
 * Collects the figures of matches in a table whose columns grow as new statistics turn up. AddRow
 * begins a row with the match index and the scores, then walks down the nested figures, and
 * SetCell finds or adds the column by its name. Rows may therefore differ in length until ToText
 * evens them out.
 */
#include "game/devtools/bots_match_stats_table.h"

#include <fmt/ranges.h>

#include <algorithm>

namespace Kalvon::SDK {

BotsMatchStatsTable::BotsMatchStatsTable(const BotsMatchConfig& config) {
  for (const BotsMatchConfig::Team& team : config.teams) {
    // Members "a" and "b" give "a Score-b Score". A team without members still gets a column, so
    // the scores stay under their headers.
    m_headers.push_back(team.members.empty() ? "" : fmt::format("{} Score", fmt::join(team.members, " Score-")));
  }
}

// A bot's user id is its name, "_" and something that is new in every match.
void BotsMatchStatsTable::AddRow(std::int32_t matchIndex, std::span<const std::int32_t> scores,
                                 const base::Value& teams) {
  std::vector<std::int32_t>& row = m_rows.emplace_back(1, matchIndex);
  row.insert(row.end(), scores.begin(), scores.end());
  for (const auto& [team, members] : teams.Entries()) {
    for (const auto& [userId, categories] : members.Entries()) {
      // In team "0", "rookie1_77" becomes "0.rookie1", the same column in each match. Without "_"
      // the whole id is kept.
      const std::string member = team + "." + userId.substr(0, userId.find('_'));
      for (const auto& [name, category] : categories.Entries()) AddCounts(member, category);
    }
  }
}

void BotsMatchStatsTable::AddCounts(const std::string& member, const base::Value& category) {
  for (const auto& [dataKey, data] : category.Entries()) {
    const std::string column = member + "." + dataKey + ".";
    SetCell(column, data);
    for (const auto& [valueKey, count] : data.Entries()) SetCell(column + valueKey, count);
  }
}

void BotsMatchStatsTable::SetCell(const std::string& column, const base::Value& count) {
  const std::optional<std::int32_t> number = count.As<std::int32_t>();
  if (!number) return;
  const auto place = static_cast<std::size_t>(std::ranges::find(m_headers, column) - m_headers.begin());
  if (place == m_headers.size()) m_headers.push_back(column);
  // Fills the columns skipped so far with 0 and makes room for a new one.
  m_rows.back().resize(m_headers.size());
  m_rows.back()[place] = *number;
}

std::string BotsMatchStatsTable::ToText() const {
  std::string text = fmt::format("{}\n", fmt::join(m_headers, "\t"));
  for (std::vector<std::int32_t> row : m_rows) {
    // Pads a copy with 0 for columns that came up in later matches.
    row.resize(m_headers.size());
    text += fmt::format("{}\n", fmt::join(row, "\t"));
  }
  return text;
}

}  // namespace Kalvon::SDK
