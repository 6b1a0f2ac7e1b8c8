#pragma once
// The figures of a series of matches between bots: a row for each match,
// and a column for each statistic that any of them has counted.

#include <span>

#include "platform/base/value.h"
#include "sdk/match/bots_match_config.h"

namespace Kalvon::SDK {

class BotsMatchStatsTable {
 public:
  explicit BotsMatchStatsTable(const BotsMatchConfig& config);

  // `teams`: team, member, category, and then counts, or maps of counts. What is no whole number is left out.
  void AddRow(std::int32_t matchIndex, std::span<const std::int32_t> scores, const base::Value& teams);

  std::string ToText() const;  // with tabs between the cells

 private:
  void AddCounts(const std::string& member, const base::Value& category);
  void SetCell(const std::string& column, const base::Value& count);

  std::vector<std::string> m_headers = {"Match Count"};
  std::vector<std::vector<std::int32_t>> m_rows;
};

}  // namespace Kalvon::SDK
