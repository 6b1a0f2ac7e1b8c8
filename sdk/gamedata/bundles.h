#pragma once
// Bundles: named lists of contents that chests, events, achievements and offers give, in part per stadium.

#include <optional>

#include "sdk/gamedata/rows.h"

namespace Kalvon::SDK {

struct BundleContentDefinition {
  std::string itemId;    // a currency code, rarity id, drop-table id, bundle id or card name, as the type says
  std::string itemType;  // "currency", "rarity", "table", "bundle" or "card"
  std::int64_t quantity = 0;
  std::optional<std::int32_t> stadium;  // none: every stadium

  BundleContentDefinition() = default;
  explicit BundleContentDefinition(const Value& row);
  bool operator==(const BundleContentDefinition&) const = default;
};

using BundleContents = std::vector<BundleContentDefinition>;

struct BundleDefinition {
  std::string id;
  std::string displayName;
  std::string description;
  std::string asset;
  BundleContents bundleContent;

  explicit BundleDefinition(const Value& row);

  BundleContents GetByStadium(std::int32_t index) const;           // only entries made for this stadium
  BundleContents GetGroupByTypeStadium(std::int32_t index) const;  // the same, equal ones summed, sorted by type
};

struct BundleContentData {
  std::vector<BundleDefinition> bundleContents;

  BundleContentData() = default;
  explicit BundleContentData(const Value& titleData);

  const BundleDefinition* GetById(std::string_view id) const;

  // Entries for the stadium and those for all stadiums; without a stadium, all entries. A stadium may also stand at the
  // end of the id: "starter_3". None for an unknown bundle.
  std::optional<BundleContents> GetContentById(std::string_view id, std::optional<std::int32_t> stadium) const;
};

}  // namespace Kalvon::SDK
