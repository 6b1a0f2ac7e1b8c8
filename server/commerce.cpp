/*
 * Sells the catalogue's items for the player's currencies. An order in the database goes from
 * started through paid and confirmed to redeemed: StartPurchase creates it, PayForPurchase takes
 * the currency, ConfirmPurchase returns the receipt, and RedeemPurchase delivers the content.
 * Before delivery it can become refunded instead, by a cancellation, a reached limit or
 * RefundOpenOrders. The later steps look at the state first, so that a repeated request neither
 * charges nor delivers twice.
 */
#include "server/commerce.h"

#include "platform/base/clock.h"
#include "server/ledger.h"

namespace server {
namespace {

constexpr std::uint32_t MostPerOrder = 99;
constexpr const char* WalletProvider = "Wallet";

services::Prices PricesOf(const Value& item) {
  services::Prices prices;
  for (const auto& [currency, price] : item["prices"].Entries()) {
    prices.emplace_back(currency, price.As<std::uint32_t>().value());
  }
  return prices;
}

std::string CustomDataText(const Value& item) {
  return item["customData"].IsNone() ? "" : base::WriteJson(item["customData"]);
}

// An item as the catalogue describes it and as one store sells it.
struct Offer {
  // The id must be known both to the catalogue and to the store. The prices are the store's, not
  // the catalogue's own.
  Offer(const World& world, const std::string& store, const std::string& id)
      : item(FindBy(world.content.Catalog()["items"], "id", id)),
        sale(FindBy(world.content.Catalog()["stores"][store], "id", id)),
        prices(PricesOf(sale)) {
    if (item.IsNone() || sale.IsNone()) Refuse(Code::NOT_FOUND, "The store does not sell this item");
  }
  // Looks the item up anew, so an order whose item is no longer in the store is refused.
  Offer(const World& world, const Value& order) : Offer(world, Text(order["store"]), Text(order["item"])) {}

  bool IsFree() const {
    // True also for an item without prices, as all_of holds for an empty list.
    return std::ranges::all_of(prices, [](const auto& price) { return price.second == 0; });
  }

  Value item;
  Value sale;
  // Computed from sale and therefore declared after it: members are initialised in the order of
  // their declaration.
  services::Prices prices;
};

Value OwnOrder(Call& call, const std::string& id) {
  // Another player's order gets the same answer as one that does not exist.
  Value order = call.db.Row("SELECT * FROM orders WHERE id = ? AND player = ?", {id, call.playerId});
  if (order.IsNone()) Refuse(Code::NOT_FOUND, "There is no such order");
  return order;
}

void SetOrderState(Database& db, const Value& order, const char* state, const Value& answer = {}) {
  db.Run("UPDATE orders SET state = ?, answer = ? WHERE id = ?", {state, answer, order["id"]});
}

// Pays back the amount recorded with the order, so the present price makes no difference.
void RefundOrder(Player& player, const Value& order, const Value& answer = {}) {
  Give(player, "currency", Text(order["currency"]), Number(order["paid"]));
  SetOrderState(player.world.db, order, "refunded", answer);
}

std::vector<services::CatalogItem> GetCatalogItems(Call& call) {
  std::vector<services::CatalogItem> items;
  for (const Value& item : call.world.content.Catalog()["items"].Items()) {
    items.push_back(
        {Text(item["id"]), Text(item["class"]), Text(item["displayName"]), CustomDataText(item), PricesOf(item)});
  }
  return items;
}

std::vector<services::StoreItem> GetStoreItems(Call& call, const std::string& storeId) {
  std::vector<services::StoreItem> items;
  for (const Value& item : call.world.content.Catalog()["stores"][storeId].Items()) {
    items.push_back({Text(item["id"]), CustomDataText(item), item["position"].As<std::uint32_t>(), PricesOf(item)});
  }
  return items;
}

services::PurchaseStart StartPurchase(Call& call, const std::string& storeId, const std::string& itemId,
                                      std::uint32_t quantity) {
  Offer offer(call.world, storeId, itemId);
  if (quantity < 1 || quantity > MostPerOrder) RefuseArgument("quantity");
  // One currency alone has to cover the whole quantity. The product needs 64 bits: 50,000,000
  // times 99 is 4,950,000,000, more than 32 bits hold. Nothing is taken yet; PayForPurchase does
  // that.
  bool affordable = std::ranges::any_of(offer.prices, [&](const auto& price) {
    return Balance(call.Me(), price.first) >= std::int64_t{price.second} * quantity;
  });
  if (!affordable && !offer.IsFree()) Fail(ErrorCode::InsufficientFunds, "Insufficient funds");

  std::string id = RandomHex(8);
  call.db.Run(
      "INSERT INTO orders (id, player, store, item, quantity, state, created) VALUES (?, ?, ?, ?, ?, 'started', ?)",
      {id, call.playerId, storeId, itemId, quantity, base::UtcNow()});
  return {id, {WalletProvider}};
}

std::string PayForPurchase(Call& call, const std::string& orderId, const std::string& currency,
                           const std::string& provider) {
  Value order = OwnOrder(call, orderId);
  if (provider != WalletProvider) RefuseArgument("provider");
  if (Text(order["state"]) == "refunded") Fail(ErrorCode::WrongState, "The order has been refunded");
  // Paid, confirmed or redeemed: a repeated request succeeds without paying again.
  if (Text(order["state"]) != "started") return orderId;

  Offer offer(call.world, order);
  const Value& price = offer.sale["prices"][currency];
  // A currency in which the store has no price is refused; only a free item may come with an empty
  // one.
  if (price.IsNone() && !(currency.empty() && offer.IsFree())) RefuseArgument("currency");
  std::int64_t total = Number(price) * Number(order["quantity"]);
  Pay(call.Me(), currency, total);
  // The total stays with the order for a refund and for the receipt: a price of 120 times 3 is
  // stored as 360, and ConfirmPurchase shows 360 / 3 = 120 as the unit price.
  call.db.Run("UPDATE orders SET state = 'paid', currency = ?, paid = ? WHERE id = ?", {currency, total, orderId});
  return orderId;
}

Value ConfirmPurchase(Call& call, const std::string& orderId) {
  Value order = OwnOrder(call, orderId);
  std::string state = Text(order["state"]);
  if (state == "started" || state == "refunded") Fail(ErrorCode::WrongState, "The order is not paid");
  // Only a paid order moves on. Setting a redeemed one back to confirmed would let it be delivered
  // again.
  if (state == "paid") SetOrderState(call.db, order, "confirmed");

  Value item = Value::Map({{"ItemId", order["item"]},
                           {"ItemInstanceId", orderId},
                           {"DisplayName", Offer(call.world, order).item["displayName"]},
                           {"UnitPrice", Number(order["paid"]) / Number(order["quantity"])},
                           {"RemainingUses", order["quantity"]}});
  return Value::Map(
      {{"OrderId", orderId}, {"Items", Value::List({item})}, {"PurchaseDate", IsoTime(Number(order["created"]))}});
}

bool CountAgainstLimit(Player& me, const Offer& offer, std::int64_t quantity) {
  const Value& terms = offer.sale["customData"];
  std::string limit = Text(terms["purchaseLimitId"]);
  if (limit.empty()) return true;
  // The count is kept under the limit's id, so items with the same id share it. With a limit of 5
  // and 4 bought, one more is counted, while two would make 6 and are refused without being
  // counted.
  if (Number(me.document["purchases"][limit]) + quantity > Number(terms["purchaseLimitCount"])) return false;
  Increase(me.Section("purchases"), limit, quantity);
  return true;
}

// [{"itemType", "itemId", "quantity"}]
Value GiveContent(Player& me, const Offer& offer, std::int64_t quantity) {
  Items items;
  for (const Value& row : offer.item["customData"]["Content"].Items()) {
    std::string type = Text(row["itemType"]), id = Text(row["itemId"]);
    std::int64_t amount = Number(row["quantity"]) * quantity;
    // These chests are opened here, one by one: 2 in the content, ordered 3 times, make 6
    // openings. The content of a chest-timed item goes through Give instead.
    if (type == "chest" && Text(offer.item["class"]) != "chest-timed") {
      while (amount-- > 0) Append(items, OpenChest(me, id, me.Stadium().index));
    } else {
      Append(items, Give(me, type, id, amount));
    }
  }
  Value given = Value::List(), merged = ToList(items);
  for (const Value& item : merged.Items()) {
    given.Add(Value::Map({{"itemType", item["type"]}, {"itemId", item["id"]}, {"quantity", item["amount"]}}));
  }
  return given;
}

// What was bought is what the order says, whatever else the request claims.
Reply RedeemPurchase(Call& call, const Arguments& arguments) {
  // Its text is stored as the answer of the refunded order, by which a repeated request is
  // recognised and gets the same refusal.
  const Reply limitReached{Value::Map(), Code::NOT_ALLOWED, "Limit reached for purchase"};
  Player& me = call.Me();
  Value order = OwnOrder(call, Arguments(arguments.All()["PurchaseResult"]).Text("OrderId"));
  std::string state = Text(order["state"]);
  if (state == "redeemed") return ReplyWithProfile(me, {{"redeemedItems", Parsed(order["answer"])}});
  if (state == "refunded" && Text(order["answer"]) == limitReached.message) return limitReached;
  if (state != "confirmed") Refuse(Code::NOT_FOUND, "The order is not confirmed");

  Offer offer(call.world, order);
  // Comes before the delivery, since a reached limit leads to a refund with nothing given.
  if (!CountAgainstLimit(me, offer, Number(order["quantity"]))) {
    RefundOrder(me, order, limitReached.message);
    return limitReached;
  }
  Value given = GiveContent(me, offer, Number(order["quantity"]));
  SetOrderState(call.db, order, "redeemed", given);
  return ReplyWithProfile(me, {{"redeemedItems", given}});
}

// For a client that does not know how far its order has come: what is delivered stays, anything less is undone.
Reply CancelPurchase(Call& call, const Arguments& arguments) {
  Value order = OwnOrder(call, arguments.Text("OrderId"));
  std::string state = Text(order["state"]);
  // A started order is closed as well, which keeps PayForPurchase from charging for it later.
  if (state != "redeemed" && state != "refunded") RefundOrder(call.Me(), order);
  return ReplyWithProfile(call.Me());
}

}  // namespace

void RefundOpenOrders(Player& player) {
  Database& db = player.world.db;
  // Started orders have taken no currency yet and redeemed ones are delivered, so neither kind is
  // touched.
  for (const Value& order :
       db.Rows("SELECT * FROM orders WHERE player = ? AND state IN ('paid', 'confirmed')", {player.id})) {
    RefundOrder(player, order);
  }
}

Routes CommerceRoutes() {
  return {Handle(op::GetCatalogItems, GetCatalogItems), Handle(op::GetStoreItems, GetStoreItems),
          Handle(op::StartPurchase, StartPurchase), Handle(op::PayForPurchase, PayForPurchase),
          Handle(op::ConfirmPurchase, ConfirmPurchase)};
}

NamedRequests CommerceRequests() {
  return {{"RedeemPurchase", NamedRequest::Script, RedeemPurchase},
          {"CancelPurchase", NamedRequest::Script, CancelPurchase}};
}

}  // namespace server
