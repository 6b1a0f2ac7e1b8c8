#pragma once
// What the player owns or receives. Every reward and every purchase is told as an ItemCollection.

#include "sdk/gamedata/response_code.h"
#include "sdk/gamedata/rows.h"

namespace Kalvon::SDK {

struct Item {
  std::string type;  // "card", "chest" or "currency"
  std::string id;    // a card id, chest id or currency code
  std::int32_t amount = 0;

  // From {"itemType", "itemId", "quantity"}, the form of notices about withdrawn cards.
  static Item FromQuantityForm(const Value& row);

  std::string ToHumanReadableString() const;
  bool operator==(const Item&) const = default;
};

class ItemCollection {
 public:
  ItemCollection() = default;
  explicit ItemCollection(std::vector<Item> items) : m_items(std::move(items)) {}

  // From a reward list: [{"type": "currency", "id": "CM", "amount": 50}]. A broken element fails it as a whole.
  explicit ItemCollection(const Value& rewards);

  const std::vector<Item>& Items() const { return m_items; }
  std::vector<Item> ItemsWithoutDuplicates() const;  // one for each type and id, in order of first appearance
  std::size_t Count() const { return m_items.size(); }
  std::size_t CountWithoutDuplicates() const { return ItemsWithoutDuplicates().size(); }
  bool Empty() const { return m_items.empty(); }

  void AddItem(Item item) { m_items.push_back(std::move(item)); }
  void AddRange(const std::vector<Item>& items) { m_items.insert(m_items.end(), items.begin(), items.end()); }

  std::string ToHumanReadableString() const;  // one item a line

 private:
  std::vector<Item> m_items;
};

struct ItemCollectionResult {
  ItemCollection collection;
  ResponseCode code = ResponseCode::SUCCESS;

  bool Succeeded() const { return IsSuccess(code); }

  // The answer to a claim: its items stand under "payload", "claimResult".
  static ItemCollectionResult FromClaimItemResponse(ResponseCode code, const Value& response);
};

// The price of opening a chest at once.
struct InstantUnlockCost {
  std::string currency;
  std::int64_t amount = 0;

  InstantUnlockCost(std::string currencyCode, std::int64_t price) : currency(std::move(currencyCode)), amount(price) {}
  explicit InstantUnlockCost(const Value& data);
  Value ToDictionary() const;
};

}  // namespace Kalvon::SDK
