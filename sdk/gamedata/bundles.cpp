/*
 * Turns the rows of "bundleContents" into bundles and answers what a bundle gives.
 * BundleContentData merges rows by id while it is built, and its lookups then copy out the entries
 * that fit. The stadium is matched in two ways: GetByStadium takes only entries that name it,
 * while GetContentById, given a stadium, also takes those that name none.
 */
#include "sdk/gamedata/bundles.h"

#include <charconv>

#include "platform/base/text.h"

namespace Kalvon::SDK {
namespace {

BundleContents ForStadium(const BundleDefinition& bundle, std::int32_t stadium) {
  BundleContents contents;
  // value_or lets an entry without a stadium match whichever one is asked for: for 3, entries with
  // 3 or none stay and one with 2 is dropped.
  std::ranges::copy_if(bundle.bundleContent, std::back_inserter(contents), [&](const BundleContentDefinition& entry) {
    return entry.stadium.value_or(stadium) == stadium;
  });
  return contents;
}

// The number that is left of "starter_3" without "starter_".
std::optional<std::int32_t> StadiumIn(std::string_view idWithStadium, std::string_view bundleId) {
  std::string id = base::Replace(idWithStadium, bundleId, "");
  std::int32_t stadium = 0;
  auto result = std::from_chars(id.data(), id.data() + id.size(), stadium);
  // The whole rest must be a number: "3" gives 3, while "3x" or an empty rest gives none.
  return result.ec == std::errc() && result.ptr == id.data() + id.size() ? std::optional(stadium) : std::nullopt;
}

}  // namespace

BundleContentDefinition::BundleContentDefinition(const Value& row) {
  ReadTrimmed(row, "itemType", itemType, EOnNotFound::LogError);
  ReadTrimmed(row, "itemId", itemId, EOnNotFound::LogError);
  Read(row, "quantity", quantity, EOnNotFound::Nothing);
  // Goes through a local so that a row without a stadium keeps none, which is not the same as
  // stadium 0.
  std::int32_t index = 0;
  if (Read(row, "stadium", index, EOnNotFound::Nothing)) stadium = index;
}

BundleDefinition::BundleDefinition(const Value& row) {
  ReadTrimmed(row, "id", id, EOnNotFound::LogError);
  ReadTrimmed(row, "DisplayName", displayName, EOnNotFound::LogError);
  ReadTrimmed(row, "Description", description, EOnNotFound::LogError);
  Read(row, "asset", asset, EOnNotFound::Nothing);
  // The row that names the bundle also carries its first entry.
  bundleContent.emplace_back(row);
}

BundleContents BundleDefinition::GetByStadium(std::int32_t index) const {
  BundleContents contents;
  std::ranges::copy_if(bundleContent, std::back_inserter(contents),
                       [&](const BundleContentDefinition& entry) { return entry.stadium == index; });
  return contents;
}

BundleContents BundleDefinition::GetGroupByTypeStadium(std::int32_t index) const {
  BundleContents groups;
  for (const BundleContentDefinition& entry : GetByStadium(index)) {
    auto group = std::ranges::find_if(groups, [&](const BundleContentDefinition& other) {
      return other.itemType == entry.itemType && other.itemId == entry.itemId;
    });
    if (group == groups.end()) {
      groups.push_back(entry);
    } else {
      group->quantity += entry.quantity;
    }
  }
  // Card A twice, currency B 5 times and card A 3 times become card A 5, currency B 5. The stable
  // sort keeps entries of one type in the order in which they first came.
  std::ranges::stable_sort(groups, {}, &BundleContentDefinition::itemType);
  return groups;
}

BundleContentData::BundleContentData(const Value& titleData) {
  ForEachRow(ReadList(titleData, "bundleContents", EOnNotFound::Log), "bundleContents", [&](const Value& row) {
    std::string id;
    ReadTrimmed(row, "id", id, EOnNotFound::Nothing);
    auto bundle = std::ranges::find(bundleContents, id, &BundleDefinition::id);
    if (bundle == bundleContents.end()) {
      bundleContents.emplace_back(row);
    } else {
      // Name, description and asset come from the first row of an id; a later row adds just its
      // entry.
      bundle->bundleContent.emplace_back(row);
    }
  });
}

const BundleDefinition* BundleContentData::GetById(std::string_view id) const {
  auto found = std::ranges::find(bundleContents, id, &BundleDefinition::id);
  return found == bundleContents.end() ? nullptr : &*found;
}

std::optional<BundleContents> BundleContentData::GetContentById(std::string_view id,
                                                                std::optional<std::int32_t> stadium) const {
  if (const BundleDefinition* bundle = GetById(id)) {
    return stadium ? ForStadium(*bundle, *stadium) : bundle->bundleContent;
  }
  // The id may be a bundle's id plus a stadium. The first bundle in table order whose id occurs in
  // it is used, and the number in the id decides, not the stadium argument. Empty bundle ids are
  // passed over because an empty text is found in any id.
  auto contained = std::ranges::find_if(bundleContents, [&](const BundleDefinition& bundle) {
    return !bundle.id.empty() && id.find(bundle.id) != id.npos;
  });
  if (contained == bundleContents.end()) return std::nullopt;
  std::optional<std::int32_t> suffix = StadiumIn(id, contained->id);
  return suffix ? std::optional(ForStadium(*contained, *suffix)) : std::nullopt;
}

}  // namespace Kalvon::SDK
