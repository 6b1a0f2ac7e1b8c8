/*
 * Reads help links and tag definitions from the title data and picks the tags that fit a player.
 * SupportLinks fills a map by id that GetLink searches. HelpshiftTags turns a row into a name and
 * two boundaries, and GetTags later gives the names for which CompareTo passes both the currency
 * and the session count.
 */
#include "sdk/gamedata/support.h"

namespace Kalvon::SDK {
namespace {

// "currencyMode", "currencyFrom" and "currencyTo", or the same with "sessions".
HelpshiftTags::Boundary ReadBoundary(const Value& row, const std::string& name) {
  // Keys that are missing keep the defaults, so a row without a mode gets Ignore and lets every
  // value pass.
  HelpshiftTags::Boundary boundary;
  Read(row, name + "Mode", boundary.mode, EOnNotFound::Nothing);
  Read(row, name + "From", boundary.leftValue, EOnNotFound::Nothing);
  Read(row, name + "To", boundary.rightValue, EOnNotFound::Nothing);
  return boundary;
}

}  // namespace

SupportLinks::SupportLinks(const Value& titleData) {
  ForEachRow(ReadList(titleData, "supportLinks", EOnNotFound::Nothing), "supportLinks", [&](const Value& row) {
    std::string id, url;
    if (!Read(row, "id", id, EOnNotFound::LogError)) throw std::runtime_error("A support link has no id");
    Read(row, "url", url, EOnNotFound::LogError);
    // emplace leaves the first entry as it is, so a second row with the same id is reported here
    // instead of being dropped unnoticed.
    if (!links.emplace(id, url).second) throw std::runtime_error(fmt::format("There are two support links [{}]", id));
  });
}

const std::string* SupportLinks::GetLink(std::string_view id) const {
  auto found = links.find(id);
  return found == links.end() ? nullptr : &found->second;
}

// Modes with one limit look only at leftValue. With 5 and 10 as limits, 10 passes InclusiveRange
// but not InclusiveToExclusiveRange.
bool HelpshiftTags::Boundary::CompareTo(float value) const {
  switch (mode) {
    case BoundaryMode::Ignore:
      return true;
    case BoundaryMode::NotEqual:
      return value != leftValue;
    case BoundaryMode::Equal:
      return value == leftValue;
    case BoundaryMode::LessThan:
      return value < leftValue;
    case BoundaryMode::GreaterThan:
      return value > leftValue;
    case BoundaryMode::LessOrEqual:
      return value <= leftValue;
    case BoundaryMode::GreaterOrEqual:
      return value >= leftValue;
    case BoundaryMode::InclusiveRange:
      return leftValue <= value && value <= rightValue;
    case BoundaryMode::ExclusiveRange:
      return leftValue < value && value < rightValue;
    case BoundaryMode::InclusiveToExclusiveRange:
      return leftValue <= value && value < rightValue;
    case BoundaryMode::ExclusiveToInclusiveRange:
      return leftValue < value && value <= rightValue;
  }
  // Reached only by a number outside the enum, as every named mode returns above; the tag is then
  // withheld.
  Logger::LogError("Can not compare boundary with undefined mode: {}", static_cast<int>(mode));
  return false;
}

HelpshiftTags::TagDefinition::TagDefinition(const Value& row)
    : currencyBoundary(ReadBoundary(row, "currency")), sessionCountBoundary(ReadBoundary(row, "sessions")) {
  Read(row, "name", name, EOnNotFound::Nothing);
}

HelpshiftTags::HelpshiftTags(const Value& titleData) {
  ForEachRow(ReadList(titleData, "helpshiftTags", EOnNotFound::Warning), "helpshiftTags", [&](const Value& row) {
    TagDefinition tag(row);
    if (tag.name.empty()) return Logger::LogWarning("ignoring helpshift tag definition without name");
    m_tags.push_back(std::move(tag));
  });
}

// Definitions may share a name: one of them that fits is enough, and the set holds the name once.
std::set<std::string> HelpshiftTags::GetTags(float currency, std::int32_t sessionCount) const {
  std::set<std::string> names;
  for (const TagDefinition& tag : m_tags) {
    if (tag.currencyBoundary.CompareTo(currency) &&
        tag.sessionCountBoundary.CompareTo(static_cast<float>(sessionCount))) {
      names.insert(tag.name);
    }
  }
  return names;
}

}  // namespace Kalvon::SDK
