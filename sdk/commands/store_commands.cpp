// Looking at the stores, and buying in them.

#include "platform/base/date_time.h"
#include "sdk/commands/catalogue.h"
#include "sdk/core/core.h"
#include "sdk/liveops/notifications/notification_tracker.h"
#include "sdk/liveops/notifications/unseen_badges.h"
#include "sdk/store/core_store.h"
#include "sdk/store/store.h"

namespace Kalvon::SDK {
namespace {

// Arguments::Required logs this as it stands when the id is missing or only blanks, and the usage
// text follows unless complaints are being collected.
constexpr std::string_view StoreIdRequired = " - storeId is required. ";

void LogShopStatus(std::string_view storeId, std::string_view text) {
  Logger::Log("Shop status: {}\n{}", storeId, text);
}

// Lists the store definitions, not the CoreStore objects that MarkStoreSeen works on. The filter
// is optional and read with TryBool, so a word other than true or false raises no complaint and
// lists the closed stores too.
void LogStores(Core& core, Arguments args) {
  const StoreGameData& stores = core.Store()->Availability();
  bool onlyActiveNow = args.TryBool(1).value_or(false);
  std::string text;
  for (const StoreDefinition& store : stores.StoreData()) {
    bool active = stores.IsActiveNow(store);
    if (onlyActiveNow && !active) continue;
    // Either time may be absent, and only a present one may be dereferenced; the text says
    // NoStartTime or NoClosingTime instead.
    text += fmt::format("StoreID: {} ; DisplayName: {} ; {} ; {} ; ActiveNow: {}\n", store.storeId, store.displayName,
                        store.opening ? "OpeningTime: " + base::GeneralDateText(base::DateTime::Clamped(*store.opening))
                                      : "NoStartTime",
                        store.closing ? "ClosingTime: " + base::GeneralDateText(base::DateTime::Clamped(*store.closing))
                                      : "NoClosingTime",
                        base::TextOf(active));
  }
  LogShopStatus("", text);
}

// A store of its own with today's items, whatever the screens hold. Null when none of that id is open.
Task<std::shared_ptr<CoreStore>> LoadOpenStore(Store& service, std::string storeId) {
  std::shared_ptr<CoreStore> store;
  for (const StoreDefinition& definition : service.Availability().StoreData()) {
    // The id must match exactly, including case, and a closed store with the right id is passed
    // over like a stranger.
    if (definition.storeId != storeId || !service.Availability().IsActiveNow(definition)) continue;
    // With two open stores of one id there is no telling which is meant, so the exception goes to
    // the awaiting command before any items are requested.
    if (store) throw std::runtime_error("More than one open store has the id " + storeId);
    store = std::make_shared<CoreStore>(service, definition);
  }
  // Callers read the items straight from the returned store, so the request has to be finished
  // before it is handed out.
  co_await service.GetItemsStoreAsync(store);
  co_return store;
}

// Gives one line per item, ending in a line break, so that LogStoreItems can simply join the
// results.
std::string DescribeOffer(const CoreStoreItem& item) {
  std::string text =
      fmt::format("ItemId: {} ; IsLock: {} ; IsFreeItem: {} ; IsVirtualItem: {} ; IsRealItem: False", item.ItemId(),
                  base::TextOf(item.IsLock()), base::TextOf(item.IsFreeItem()), base::TextOf(item.IsVirtualItem()));
  if (item.IsVirtualItem()) {
    // Only the first price is shown, and front() needs the list to hold at least one for a virtual
    // item.
    const auto& [currency, price] = item.VirtualCurrencyPrices().front();
    text += fmt::format(" ; VirtualItem Currency: {}; VirtualItem Value: {}", currency, price);
  }
  if (const auto& limit = item.PurchaseLimit()) {
    text += fmt::format(" ; PurchaseLimit ID: {}; PurchaseLimit Max: {}", limit->id, limit->maxLimit);
  }
  if (!item.Segment().empty()) text += " ; Segment: " + item.Segment();
  if (item.AlwaysVisible()) text += " ; AlwaysVisible: True";
  return text + fmt::format(" ; Index: {}\n", item.Index());
}

// The id is taken by value because the coroutine runs detached and outlives the caller's
// arguments. The service is only referenced and must still exist after each wait.
Task<> LogStoreItems(Store& service, std::string storeId) {
  std::shared_ptr<CoreStore> store = co_await LoadOpenStore(service, storeId);
  if (!store) co_return LogShopStatus(storeId, "Not exists");
  std::string text;
  for (const CoreStoreItem& item : store->CoreStoreItems()) text += DescribeOffer(item);
  LogShopStatus(storeId, text);
}

// Works on a freshly loaded store, and each check that fails logs its reason and ends the
// coroutine before Purchase is reached.
Task<> PurchaseStoreItem(Store& service, std::string storeId, std::string itemId) {
  std::shared_ptr<CoreStore> store = co_await LoadOpenStore(service, storeId);
  if (!store) co_return LogShopStatus(storeId, "Not exists storeId " + storeId);
  // The local vector keeps the found item alive: the iterator points into it and is still used by
  // the purchase while the coroutine waits.
  std::vector<CoreStoreItem> items = store->CoreStoreItems();
  auto item = std::ranges::find(items, itemId, &CoreStoreItem::ItemId);
  if (item == items.end()) co_return LogShopStatus(storeId, "Not exists itemId " + itemId);
  // The limit is asked before the purchase starts, so an item that is used up gives a plain
  // message and no transaction.
  if (!item->CanPurchase()) co_return LogShopStatus(storeId, "Limit reached for purchase: " + itemId);
  CoreStoreItem::TransactionResult result = co_await item->Purchase(1);
  // The status is logged whatever it is, so a line here does not by itself mean that the item was
  // bought.
  LogShopStatus(storeId, fmt::format("Response purchase: {}", NameOf(result.status)));
}

// Marks the first store with this id that can be shown among those the service already holds, and
// then stops.
void MarkStoreSeen(Core& core, Arguments args) {
  std::string storeId = args.Required(1, StoreIdRequired);
  for (const std::shared_ptr<CoreStore>& store : core.Store()->CoreStores()) {
    if (store->StoreId() != storeId || !store->CanShowStore()) continue;
    store->StoreSeen();
    const StoreDefinition& definition = store->StoreDefinitionData();
    // Read after StoreSeen, so the log shows the closing time as it stands once the store is
    // marked. Without one, the end is left empty.
    std::optional<UnixMs> end = core.Store()->Availability().ClosingOfferSpanTime(definition);
    return LogShopStatus(storeId, fmt::format("OfferSpanTime: {}\nEndOfferSpanTimeUTC: {}\n", definition.offerSpanTime,
                                              end ? base::GeneralDateText(base::DateTime::Clamped(*end)) : ""));
  }
  // Also reached when a store has the id but cannot be shown.
  LogShopStatus(storeId, "Not exists storeId " + storeId);
}

}  // namespace

CommandTable StoreCommands() {
  // The rows are static because the returned table is only a span over them, and each command
  // keeps a pointer to its row.
  static const CommandInfo rows[] = {
      {"log.store print.store", "Prints the current shop list",
       "log.store <onlyActiveStore> or print.store <onlyActiveStore>", 0, 1, LogStores},
      {"log.store.items print.store.items", "Prints the shop items list by storeid ",
       "log.store.items <storeId> or print.store.items <storeId>", 1, 0,
       [](Core& core, Arguments args) {
         // Detached, so the next instruction does not wait for the list. Required runs before the
         // coroutine starts, so its BadArguments is still caught by CommandDef::Run.
         base::Detach(LogStoreItems(*core.Store(), args.Required(1, StoreIdRequired)));
       }},
      {"purchase.store.item", "purchase items ", "purchase.store.item <storeId> <itemId>", 2, 0,
       [](Core& core, Arguments args) {
         // Collecting lets two blank ids be reported in one go instead of stopping at the first.
         args.CollectComplaints();
         std::string storeId = args.Required(1, StoreIdRequired);
         std::string itemId = args.Required(2, " - itemId is required. ");
         // Throws if either id was refused, so no purchase starts with an empty one.
         args.Check();
         base::Detach(PurchaseStoreItem(*core.Store(), storeId, itemId));
       }},
      {"store.seen", "mark when show a store", "store.seen <storeId>", 1, 0, MarkStoreSeen},
      {"test.notification.shop.visited", "DEBUG COMMAND: Force simulate shop visited", "", 0, 0,
       [](Core& core) { core.NotificationTracker()->ShopProvider().SetVisitedToCurrent(); }},
  };
  return rows;
}

}  // namespace Kalvon::SDK
