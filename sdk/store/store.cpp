/*
 * Builds the stores from the game data and fills the open ones from the commerce service.
 * GetCoreStoresAsync starts or shares a refresh, in which UpdateActiveCoreStores picks the open
 * stores, InitializeStoresAndCatalog loads the catalog and Refill fetches the offers that AddItem
 * joins to it by id. When the catalog or a refill fails, a new refresh is asked for through the
 * availability. Initialize has to come first, since without definitions no store is built.
 */
#include "sdk/store/store.h"

#include "platform/base/profiler.h"
#include "platform/base/task_tools.h"
#include "sdk/backend/service_errors.h"
#include "sdk/core/core.h"
#include "sdk/core/core_config.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/liveops/config/experiments.h"
#include "sdk/store/commerce_call.h"
#include "sdk/store/core_store.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

constexpr int MostParallelStoreRequests = 25;

// No value means that the request failed; an empty list is a valid answer, on which Refill empties
// the store.
Task<std::optional<std::vector<services::StoreItem>>> FetchOffers(Store& store, std::string storeId) {
  auto offers = co_await CallCommerce(store, Transaction(), &services::ICommerce::GetStoreItems, storeId);
  if (PlayFabErrorHandler::CheckPlayFabErrorAndLogDescription(offers, "Result GetStoreItemsAsync:")) {
    co_return std::nullopt;
  }
  co_return std::move(offers.Result());
}

}  // namespace

// Lets the availability rules read the player's segments, experiments and custom data without
// knowing the core. Writes are detached, so SetCustomData returns before they are done.
class Store::Visitor final : public StoreVisitor {
 public:
  explicit Visitor(Core& core) : m_core(core) {}

  bool HasSegment(std::string_view segment) const override { return m_core.User()->HasSegment(segment); }
  bool HasExperimentVariant(std::string_view variant) const override {
    return m_core.Experiments()->CheckIfVariantsContainValue(variant);
  }
  Value GetCustomData(std::string_view key) const override { return m_core.User()->GetCustomData(key); }
  void SetCustomData(std::string key, Value value) override {
    base::Detach(m_core.User()->SetCustomDataByKey(std::move(key), std::move(value)));
  }

 private:
  Core& m_core;
};

// The visitor must exist before the availability that refers to it, which the order of the members
// in the class ensures. The core's user must exist already.
Store::Store(Core& core)
    : m_core(core),
      m_visitor(std::make_unique<Visitor>(core)),
      m_availability(std::make_unique<StoreGameData>(m_definitions, core.User()->PlayerClock(), *m_visitor)) {}

Store::~Store() { EndLifetime(); }

void Store::Initialize() {
  m_definitions = m_core.GameData()->storeData;
  m_segments = m_core.User()->UserSegmentUpdateEvent.Add([this](const auto&) { m_availability->OnSegmentChanged(); });
  // Stores left from an earlier call were built from older definitions. Clearing the list makes
  // the next refresh rebuild them; m_coreStores keeps the old ones alive until then.
  if (!m_allCoreStores.empty()) AskForRefresh();
  m_allCoreStores.clear();
}

// The next check tells those who show the stores to fetch them, as after a change of segments.
void Store::AskForRefresh() { m_availability->OnSegmentChanged(); }

void Store::CheckCurrentStores() {
  if (!m_core.Config().offlineMode) m_availability->CheckCurrentStores(base::Profiler::TimeSeconds());
}

// A running refresh is shared even when updateLatest is set. Otherwise a finished task hands out
// its result again, unless no store was open, in which case each call tries anew. The task is
// always set at the return, because m_coreStores is filled only by such a task.
Task<Store::Stores> Store::GetCoreStoresAsync(bool updateLatest) {
  bool running = m_getStoresTask && !m_getStoresTask->Done();
  if (!running && (updateLatest || m_coreStores.empty())) m_getStoresTask = UpdateActiveCoreStores();
  return *m_getStoresTask;
}

Task<Store::Stores> Store::UpdateActiveCoreStores() {
  if (m_core.Config().offlineMode) co_return Stores();
  m_availability->UpdateInProgress(true);
  // Clears the mark on an exception as well as on a normal return.
  base::OnExit ended([this] { m_availability->UpdateInProgress(false); });
  m_availability->UpdateAvailableShops();

  // Built once and then reused, so a store that a caller holds is the same object that later
  // refreshes fill.
  if (m_allCoreStores.empty()) {
    for (const StoreDefinition& store : m_definitions) {
      m_allCoreStores.push_back(std::make_shared<CoreStore>(*this, store));
    }
  }
  m_coreStores = m_allCoreStores;
  std::erase_if(m_coreStores,
                [&](auto& store) { return !m_availability->AvailableShops().contains(store->StoreId()); });
  if (m_coreStores.empty()) {
    Logger::Log("there are no active stores");
  } else {
    co_await InitializeStoresAndCatalog();
  }
  co_return m_coreStores;
}

Task<> Store::InitializeStoresAndCatalog() {
  std::string ids;
  for (const auto& store : m_allCoreStores) ids += "\n > " + store->StoreId();
  Logger::Log("InitializeStoresAndCatalog\nStoreCount: {}{}", m_allCoreStores.size(), ids);

  // The catalog has to be there before the offers, since AddItem drops an offer that it cannot
  // find in it.
  co_await GetCatalogItem();
  if (m_catalogItems.empty()) co_return AskForRefresh();  // the stores keep what they have

  base::ParallelTasks<> requests;
  std::set<std::string> asked;  // definitions that share an id share a request
  // The list stays unchanged across the awaits, as GetCoreStoresAsync starts no second refresh
  // while this one runs. Stores with the ids A, A and B lead to two requests.
  for (const auto& store : m_coreStores) {
    if (!asked.insert(store->StoreId()).second) continue;
    std::function<Task<>()> refill = std::bind_front(&Store::Refill, this, store->StoreId());
    co_await base::AddParallel(requests, refill, MostParallelStoreRequests);
  }
  for (Task<>& request : requests) co_await request;
}

// Old items are cleared only once the answer is there, so a failed request leaves them in place.
// No await separates clearing from adding, so other coroutines on this thread never meet a
// half-filled store. Item pointers taken earlier become invalid.
Task<> Store::Refill(std::string storeId) {
  auto offers = co_await FetchOffers(*this, storeId);
  if (!offers) co_return AskForRefresh();
  for (const auto& store : m_coreStores) {
    if (store->StoreId() != storeId) continue;
    store->ClearCoreStoreItems();
    for (const services::StoreItem& offer : *offers) AddItem(*store, offer);
  }
}

Task<> Store::GetItemsStoreAsync(std::shared_ptr<CoreStore> store) {
  if (!store || m_core.Config().offlineMode) co_return;
  co_await GetCatalogItem();
  auto offers = co_await FetchOffers(*this, store->StoreId());
  if (!offers) co_return;
  for (const services::StoreItem& offer : *offers) {
    // Items added in this loop are found as well, so an id repeated in the answer is added once.
    // Existing items keep their old prices and data.
    if (store->FindCoreStoreItem([&](const CoreStoreItem& item) { return item.ItemId() == offer.id; })) {
      Logger::Log("Item already added {}", offer.id);
    } else {
      AddItem(*store, offer);
    }
  }
}

void Store::AddItem(CoreStore& store, const services::StoreItem& offer) {
  auto catalogItem = std::ranges::find(m_catalogItems, offer.id, &services::CatalogItem::id);
  if (catalogItem == m_catalogItems.end()) {
    Logger::Log(" Not exists store:  {} item.ItemId:  {}", store.DisplayName(), offer.id);
    return;
  }
  // Custom data that cannot be parsed costs one offer, not the store: of three offers with one
  // broken, two are added.
  try {
    store.AddCoreStoreItem(CoreStoreItem(*this, store.StoreId(), offer, *catalogItem));
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Error while getting store {}: {}", store.StoreId(), offer.id);
  }
}

Task<> Store::GetCatalogItem() {
  if (!m_catalogItems.empty()) co_return;
  auto catalog = co_await CallCommerce(*this, Transaction(), &services::ICommerce::GetCatalogItems);
  if (PlayFabErrorHandler::CheckPlayFabErrorAndLogDescription(catalog, "GetCatalogItemsAsync: ")) co_return;
  // Checked again after the await, because a refresh and GetItemsStoreAsync may both have asked.
  // The first answer is kept. After a failure the list stays empty, so the next call asks again.
  if (m_catalogItems.empty()) m_catalogItems = std::move(catalog.Result());
}

}  // namespace Kalvon::SDK
