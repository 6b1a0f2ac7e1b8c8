/*
 * Turns reward data into items, merges or prints them, and wraps the answer to a claim together
 * with its response code. FromClaimItemResponse looks at the code first, then hands the claimed
 * list to the ItemCollection constructor, which reads it element by element.
 */
#include "sdk/gamedata/items.h"

#include "sdk/gamedata/saturate.h"

namespace Kalvon::SDK {

Item Item::FromQuantityForm(const Value& row) {
  Item item;
  Read(row, "itemType", item.type);
  Read(row, "itemId", item.id);
  Read(row, "quantity", item.amount);
  return item;
}

std::string Item::ToHumanReadableString() const {
  return fmt::format("Type: {} + Id {} + Amount {}", type, id, amount);
}

ItemCollection::ItemCollection(const Value& rewards) {
  // Anything but a list is refused before reading starts, so a caller that may lack one has to
  // test first, as FromClaimItemResponse does.
  if (!rewards.IsList()) throw std::runtime_error("Trying to create an Item Collection from a null dictionary");
  LogAndRethrow("Couldnt add item to the collection ", [&] {
    ForEachRow(rewards, "rewards", [&](const Value& row) {
      Item item;
      Read(row, "type", item.type);
      Read(row, "id", item.id);
      Read(row, "amount", item.amount);
      m_items.push_back(std::move(item));
    });
  });
}

// Amounts 50 and 20 of one currency with a card between them become 70 of the currency, then the
// card. The stored items stay as they are.
std::vector<Item> ItemCollection::ItemsWithoutDuplicates() const {
  std::vector<Item> merged;
  for (const Item& item : m_items) {
    auto same =
        std::ranges::find_if(merged, [&](const Item& other) { return other.type == item.type && other.id == item.id; });
    if (same == merged.end()) {
      merged.push_back(item);
    } else {
      // Added in 64 bits, since two 32-bit amounts can exceed the range: 2000000000 + 500000000 is
      // above 2147483647. Saturate narrows the finished sum.
      same->amount = Saturate(std::int64_t{same->amount} + item.amount);
    }
  }
  return merged;
}

std::string ItemCollection::ToHumanReadableString() const {
  std::string text;
  // The line break comes before each item, so the text starts with one, and an empty collection
  // gives an empty text.
  for (const Item& item : m_items) text += "\n" + item.ToHumanReadableString();
  return text;
}

ItemCollectionResult ItemCollectionResult::FromClaimItemResponse(ResponseCode code, const Value& response) {
  // With any other code the response is not looked at, so it may hold anything.
  if (code != ResponseCode::SUCCESS) {
    Logger::LogWarning("Cannot create item collection with response code {}", NameOf(code));
    return {.collection = {}, .code = code};
  }
  const Value& rewards = response["payload"]["claimResult"];
  if (rewards.IsList()) return {.collection = ItemCollection(rewards), .code = code};
  Logger::LogError("Failed to create item collection. missing payload.claimResult");
  return {.collection = {}, .code = code};
}

InstantUnlockCost::InstantUnlockCost(const Value& data) {
  Read(data, "amount", amount, EOnNotFound::Warning);
  Read(data, "currency", currency, EOnNotFound::Warning);
}

// Writes the same two keys that the constructor reads, so the result can be loaded again.
Value InstantUnlockCost::ToDictionary() const { return Value::Map({{"amount", amount}, {"currency", currency}}); }

}  // namespace Kalvon::SDK
