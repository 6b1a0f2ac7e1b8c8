#include "server/statistics.h"

namespace server {
namespace {

// Several times what a match counts: reports that invent names cannot make a profile grow without end.
constexpr std::size_t MostStatistics = 256;

}  // namespace

std::int64_t Count(const Value& statistics, std::string_view field) {
  std::size_t dot = field.find('.');
  return dot == field.npos ? Number(statistics[field]) : Count(statistics[field.substr(0, dot)], field.substr(dot + 1));
}

std::pair<Value, std::string> PlaceOfCount(Value statistics, std::string_view field) {
  std::size_t dot = field.find('.');
  if (dot == field.npos) return {statistics, std::string(field)};
  return PlaceOfCount(MapIn(statistics, field.substr(0, dot)), field.substr(dot + 1));
}

void AddCounts(Value statistics, const Value& counts) {
  for (const auto& [name, count] : counts.Entries()) {
    if (count.IsMap()) {
      AddCounts(MapIn(statistics, name), count);
    } else if (statistics.Find(name) || statistics.Entries().size() < MostStatistics) {
      Increase(statistics, name, Number(count));
    }
  }
}

}  // namespace server
