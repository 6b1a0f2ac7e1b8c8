#pragma once
// The store service: which stores the game data opens for this player, filled with what the backend sells in them.

#include <memory>
#include <optional>
#include <vector>

#include "platform/base/event.h"
#include "platform/base/task.h"

namespace services {
struct CatalogItem;
struct StoreItem;
}  // namespace services

namespace Kalvon::SDK {

using base::Task;

class Core;
class CoreStore;
class StoreGameData;
struct StoreDefinition;

class Store : public base::Lifetime {
 public:
  using Stores = std::vector<std::shared_ptr<CoreStore>>;

  explicit Store(Core& core);
  ~Store();

  // Takes the stores of the core's game data and follows the player's segments. Again after newer game data.
  void Initialize();

  // Which stores are open, for how long, and when the player first saw them; the event that tells of changes.
  StoreGameData& Availability() const { return *m_availability; }
  void CheckCurrentStores();  // every tick

  // The open stores with their items; none in offline mode. Callers that come during a refresh share it.
  Task<Stores> GetCoreStoresAsync(bool updateLatest = false);
  const Stores& CoreStores() const { return m_coreStores; }  // those of the last refresh
  const Stores& AllCoreStores() const { return m_allCoreStores; }

  Task<> GetItemsStoreAsync(std::shared_ptr<CoreStore> store);  // adds what it lacks

  Task<> GetCatalogItem();  // loads the catalog, unless it is there
  const std::vector<services::CatalogItem>& CatalogItems() const { return m_catalogItems; }

  Core& GetCore() const { return m_core; }

 private:
  class Visitor;

  void AskForRefresh();
  Task<Stores> UpdateActiveCoreStores();
  Task<> InitializeStoresAndCatalog();
  Task<> Refill(std::string storeId);
  void AddItem(CoreStore& store, const services::StoreItem& offer);

  Core& m_core;
  std::vector<StoreDefinition> m_definitions;
  std::unique_ptr<Visitor> m_visitor;
  std::unique_ptr<StoreGameData> m_availability;
  std::vector<services::CatalogItem> m_catalogItems;  // empty until it is loaded
  Stores m_allCoreStores;
  Stores m_coreStores;
  std::optional<Task<Stores>> m_getStoresTask;
  base::Subscription m_segments;
};

}  // namespace Kalvon::SDK
