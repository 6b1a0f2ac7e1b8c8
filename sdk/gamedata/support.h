#pragma once
// Links to help pages, and the tags by which customer support recognises a player.

#include <map>
#include <set>

#include "sdk/gamedata/rows.h"

namespace Kalvon::SDK {

struct SupportLinks {
  std::map<std::string, std::string, std::less<>> links;  // address by id

  SupportLinks() = default;
  explicit SupportLinks(const Value& titleData);

  const std::string* GetLink(std::string_view id) const;  // null for an unknown id
};

class HelpshiftTags {
 public:
  enum class BoundaryMode {
    Ignore,
    NotEqual,
    Equal,
    LessThan,
    GreaterThan,
    LessOrEqual,
    GreaterOrEqual,
    InclusiveRange,
    ExclusiveRange,
    InclusiveToExclusiveRange,
    ExclusiveToInclusiveRange,
  };

  struct Boundary {
    BoundaryMode mode = BoundaryMode::Ignore;
    float leftValue = 0;
    float rightValue = 0;

    bool CompareTo(float value) const;  // whether it lets the value pass
  };

  struct TagDefinition {
    std::string name;
    Boundary currencyBoundary;      // money spent, in US dollars
    Boundary sessionCountBoundary;  // logins

    explicit TagDefinition(const Value& row);
  };

  HelpshiftTags() = default;
  explicit HelpshiftTags(const Value& titleData);

  std::set<std::string> GetTags(float currency, std::int32_t sessionCount) const;

 private:
  std::vector<TagDefinition> m_tags;
};

}  // namespace Kalvon::SDK
