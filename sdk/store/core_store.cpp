/*
 * Works out what one store offers this player. CoreStoreItems filters the stored items by segment
 * and experiment, CanShowStore adds the availability rules to that result, and StoreSeen relies on
 * CanShowStore, so a closed or empty store starts no offer.
 */
#include "sdk/store/core_store.h"

#include "sdk/core/core.h"
#include "sdk/liveops/config/experiments.h"
#include "sdk/store/store.h"

namespace Kalvon::SDK {

bool CoreStore::HasClosingTime() const {
  return m_definition.closing || m_service.Availability().ClosingOfferSpanTime(m_definition);
}

// Items are chosen by id: those that share one come and go together.
std::vector<CoreStoreItem> CoreStore::CoreStoreItems() const {
  // Two passes, since a later item can open or hide an id met earlier. If two items share an id
  // and one is locked, both are listed.
  std::set<std::string_view> available, hidden;
  for (const CoreStoreItem& item : m_items) {
    if (item.IsExperimentStoreItem()) {
      if (!m_service.GetCore().Experiments()->CheckIfVariantsContainValue(item.ExperimentVariant())) continue;
      // Comes before the lock check, so a locked experiment item still hides its target.
      if (item.HidesExperimentStoreItem()) hidden.insert(item.ExperimentStoreitemToBeHidden());
    }
    if (item.AlwaysVisible() || !item.IsLock()) available.insert(item.ItemId());
  }
  std::vector<CoreStoreItem> visible;
  for (const CoreStoreItem& item : m_items) {
    if (available.contains(item.ItemId()) && !hidden.contains(item.ItemId())) visible.push_back(item);
  }
  std::ranges::stable_sort(visible, {}, &CoreStoreItem::Index);
  return visible;
}

// The pointer leads into m_items: adding or clearing items invalidates it.
const CoreStoreItem* CoreStore::FindCoreStoreItem(const std::function<bool(const CoreStoreItem&)>& predicate) const {
  auto found = std::ranges::find_if(m_items, predicate);
  return found == m_items.end() ? nullptr : &*found;
}

bool CoreStore::CanShowStore() const {
  Logger::Log("CanShowStore True StoreId {}", StoreId());
  return m_service.Availability().CanShowStore(m_definition) && !CoreStoreItems().empty();
}

void CoreStore::StoreSeen() {
  if (CanShowStore() && m_definition.offerSpanTime > 0) m_service.Availability().StoreSeen(StoreId());
}

}  // namespace Kalvon::SDK
