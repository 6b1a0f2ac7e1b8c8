/*
 * Reads the card labels from the title data into a list and finds one by its id.
 */
#pragma once
// Labels that cards carry, such as "speedster".

#include "sdk/gamedata/rows.h"

namespace Kalvon::SDK {

struct TagDefinition {
  std::string id;
  std::string description;
  bool visible = false;  // to the player
  Value data;

  explicit TagDefinition(const Value& row) : data(row) {
    Read(row, "id", id, EOnNotFound::Nothing);
    Read(row, "description", description, EOnNotFound::Nothing);
    Read(row, "visibleToUser", visible, EOnNotFound::Nothing);
  }
};

struct Tags {
  std::vector<TagDefinition> tagsDefinition;

  Tags() = default;
  explicit Tags(const Value& titleData)
      : tagsDefinition(ReadRows<TagDefinition>(ReadList(titleData, "tags", EOnNotFound::Nothing), "tags")) {}

  // Walks the list, so of two tags with one id the first is found. The pointer leads into
  // tagsDefinition and must not be used after that vector changes.
  const TagDefinition* GetById(std::string_view id) const {
    auto found = std::ranges::find(tagsDefinition, id, &TagDefinition::id);
    return found == tagsDefinition.end() ? nullptr : &*found;
  }
};

}  // namespace Kalvon::SDK
