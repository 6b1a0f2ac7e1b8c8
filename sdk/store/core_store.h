#pragma once
// One store: its definition, and the items that the backend sells in it. It may be kept as long as its core lives.

#include "sdk/store/core_store_item.h"

namespace Kalvon::SDK {

class CoreStore {
 public:
  CoreStore(Store& service, StoreDefinition definition) : m_service(service), m_definition(std::move(definition)) {}

  const std::string& StoreId() const { return m_definition.storeId; }
  const std::string& DisplayName() const { return m_definition.displayName; }
  const StoreDefinition& StoreDefinitionData() const { return m_definition; }
  bool HasClosingTime() const;  // a fixed one, or the end of the player's own offer

  // What this player sees, by segment and experiment, sorted by index.
  std::vector<CoreStoreItem> CoreStoreItems() const;
  // In the backend's order. A refresh of the stores replaces them.
  const std::vector<CoreStoreItem>& AllCoreStoreItems() const { return m_items; }
  const CoreStoreItem* FindCoreStoreItem(const std::function<bool(const CoreStoreItem&)>& predicate) const;

  bool CanShowStore() const;  // open for this player, with something in it
  void StoreSeen();           // the first look starts the player's own offer, if the store has one

  void AddCoreStoreItem(CoreStoreItem item) { m_items.push_back(std::move(item)); }
  void ClearCoreStoreItems() { m_items.clear(); }

 private:
  Store& m_service;
  StoreDefinition m_definition;
  std::vector<CoreStoreItem> m_items;
};

}  // namespace Kalvon::SDK
