/*
 * Checks what players can own, open and buy: bundle contents, chest unlocking and its price, item
 * and currency sums, store opening times and date parsing. Clock and Visitor replace the player's
 * server time and profile; tests change their fields and ask again, so the objects under test must
 * read them anew at each call. Limits are tested on both sides, a millisecond apart where time is
 * concerned, and sums up to the largest int.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/base/clock.h"
#include "sdk/gamedata/currencies.h"
#include "sdk/gamedata/drop_tables.h"
#include "sdk/gamedata/stores.h"
#include "sdk/gamedata/unlock_process.h"
#include "support/json_text.h"
#include "support/log_lines.h"

namespace Kalvon::SDK {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Builds an expected entry for comparison with the rows read from JSON. Fields not set here keep
// their defaults.
BundleContentDefinition Entry(std::string type, std::string id, std::int64_t quantity, std::optional<int> stadium) {
  BundleContentDefinition entry;
  entry.itemType = std::move(type);
  entry.itemId = std::move(id);
  entry.quantity = quantity;
  entry.stadium = stadium;
  return entry;
}

// Four rows belong to bundle "b", since blanks around an id are trimmed: one without a stadium and
// three for stadium 1. Parsed on the first call and shared by the tests, hence const.
const Value& Bundles() {
  static const Value data = Json(R"({"bundleContents": [
      {"id": "b ", "DisplayName": "Gold", "Description": "", "itemType": "rarity", "itemId": "r", "quantity": 1},
      {"id": "b", "itemType": "rarity", "itemId": "r", "quantity": 1, "stadium": 1},
      {"id": " b ", "itemType": "currency", "itemId": "CM", "quantity": 100, "stadium": 1},
      {"id": "b ", "itemType": "currency", "itemId": "CM", "quantity": 50, "stadium": 1},
      {"id": "", "DisplayName": "", "Description": "", "itemType": "card", "itemId": "c", "quantity": 1},
      {"id": "b2", "DisplayName": "", "Description": "", "itemType": "card", "itemId": "c", "quantity": 1, "stadium": 5}],
      "chests": [{"id": " gold ", "displayName": "", "description": "", "class": "", "bundle": "b"},
                 {"id": "empty", "displayName": "", "description": "", "class": "", "bundle": "none"}]})");
  return data;
}

TEST(Bundles, ContentsDependOnTheStadium) {
  BundleContentData bundles(Bundles());
  const BundleDefinition& gold = *bundles.GetById("b");
  // The name comes from the bundle's first row; the later rows have none.
  EXPECT_EQ(gold.displayName, "Gold");
  // The two CM rows become 100 + 50 = 150, and the row without a stadium is left out. Currency
  // comes before rarity although the table lists them the other way round.
  EXPECT_THAT(gold.GetGroupByTypeStadium(1), ElementsAre(Entry("currency", "CM", 150, 1), Entry("rarity", "r", 1, 1)));
  EXPECT_THAT(gold.GetGroupByTypeStadium(3), IsEmpty());

  // Without a stadium, the bundle's rows all come back, with nothing summed.
  EXPECT_EQ(bundles.GetContentById("b", std::nullopt)->size(), 4u);
  // No row is meant for stadium 3, so the one without a stadium is what remains. The grouping
  // above has no such fallback and gives nothing.
  EXPECT_THAT(*bundles.GetContentById("b", 3), ElementsAre(Entry("rarity", "r", 1, std::nullopt)));
  // The stadium in the id counts, not the argument; the first bundle whose id is in it decides.
  EXPECT_EQ(bundles.GetContentById("b1", 3)->size(), 4u);
  // "b" stands before "b2" in the table, so this is "b" with stadium 25, which leaves just the row
  // without a stadium. "b1" above gives that row plus the three of stadium 1.
  EXPECT_EQ(bundles.GetContentById("b25", 3)->size(), 1u);
  EXPECT_EQ(bundles.GetContentById("unknown", 1), std::nullopt);
  // What follows the bundle's id has to be a number, and "x" is none.
  EXPECT_EQ(bundles.GetContentById("bx", 1), std::nullopt);
}

TEST(Bundles, ChestsSayWhichPartIsMissing) {
  LogLines log;
  BundleContentData bundles(Bundles());
  ChestGameData chests(Bundles(), bundles);
  // The chest's id is trimmed as well. Its bundle holds three rows for stadium 1, and the two CM
  // rows are summed, which makes two entries.
  EXPECT_EQ(chests.GetBundleContentDefinition("gold", 1)->size(), 2u);
  EXPECT_EQ(chests.GetBundleContentDefinition("x", 1), std::nullopt);
  // This chest exists but its bundle does not. Building the chests raised no message about it; the
  // gap is told at the lookup, under the bundle's id.
  EXPECT_EQ(chests.GetBundleContentDefinition("empty", 1), std::nullopt);
  EXPECT_EQ(ZarnVorda::DropTables(Json(R"({"DropTables": []})")).GetDropTable("t"), nullptr);
  EXPECT_THAT(log.Take(),
              ElementsAre("Error: Could not find chest list by id:x", "Error: Could not find bundle content id:none",
                          "Error: Can't find drop table t"));
}

// For processes that need a chest table to be built but whose tests look up no chest.
const ChestGameData NoChests;

// Tests move the time after a process or store has been made and expect it to notice, so a Clock
// must outlive whatever was given it.
struct Clock : PlayerClock {
  UnixMs serverTime = 0;
  std::int64_t timeWarp = 0;
  UnixMs ServerTime() const override { return serverTime; }
  std::int64_t TimeWarp() const override { return timeWarp; }
};

// The unlock ends at 4,600,000 and lasts 3,600,000 ms, while the device's clock stands at
// 4,000,000. The steps build on each other, as the clock keeps what an earlier step has set.
TEST(UnlockProcess, CountsDownByTheServersClock) {
  base::ManualClock device(4'000'000);
  Clock clock;
  BaseUnLockProcess process({clock, NoChests},
                            Json(R"({"unlockStart": 1000000, "unlockEnd": 4600000, "unlockTime": 3600000})"), 0);
  clock.serverTime = 2'000'999;
  // The odd 999 ms do not count: 4,600,000 - 2,000,000 = 2,600,000, which is 43 minutes and 20
  // seconds.
  EXPECT_EQ(process.RemainingTime(), 2'600'000);
  EXPECT_EQ(process.RemainingTimeAsString(), "00:43:20");
  // A positive warp is added to the server's time and shortens the wait by a minute. A negative
  // one is ignored, so it can't lengthen the wait.
  clock.timeWarp = 60'000;
  EXPECT_EQ(process.RemainingTime(), 2'540'000);
  clock.timeWarp = -60'000;
  EXPECT_EQ(process.RemainingTime(), 2'600'000);
  clock.serverTime = 5'000'000;
  // The end has passed by 400,000 ms, and the result stops at 0 instead of turning negative.
  EXPECT_EQ(process.RemainingTime(), 0);
  // More than the whole time left: the server's clock is wrong, the device's counts.
  clock.serverTime = 0;
  // The server's 0 would leave 4,600,000 ms, more than the 3,600,000 of the whole unlock. By the
  // device it is 4,600,000 - 4,000,000 = 600,000.
  EXPECT_EQ(process.RemainingTime(), 600'000);
}

TEST(UnlockProcess, PriceShrinksWithTheTimeLeft) {
  struct Case {
    std::int64_t cost, total, remaining;
    int price;
  };
  // The price is cost / total * remaining, rounded: 18 / 10,800,000 * 5,400,000 = 9. While time is
  // left it is at least 1, and it stops at the largest int. The division comes first, which is why
  // 5 / 6000, having no finite decimal form, ends below 2.5 while 5 / 8000 does not. The first
  // Case is spelled out because the list's type is deduced from it.
  for (const Case& c : {Case{18, 10800000, 10800000, 18},
                        {18, 10800000, 5400000, 9},
                        {18, 10800000, 1000, 1},
                        {18, 10800000, 0, 0},
                        {5, 6000, 3000, 2},  // a hair below 2.5, as the quotient is cut after 28 digits
                        {5, 8000, 4000, 3},  // exactly 2.5
                        {50, 0, 1000, 50},   // no total time: the full price
                        {INT64_MAX, 1000, 1000, INT32_MAX}}) {
    Clock clock;
    BaseUnLockProcess process({clock, NoChests});
    // The server's clock stays at 0, so an end of 5,400,000 also means 5,400,000 ms left.
    process.SetTimes(0, c.remaining, c.total);
    // As long as no cost is set there is nothing to pay, whatever time is left.
    EXPECT_EQ(process.RemainingUnlockCost(), 0);
    process.SetInstantUnlockCost({"LG", c.cost});
    EXPECT_EQ(process.RemainingUnlockCost(), c.price) << c.cost << " " << c.total << " " << c.remaining;
  }
}

TEST(UnlockProcess, ReadsWhatTheBackendSends) {
  LogLines log;
  Clock clock;
  // Makes a new process for each text, so no field carries over from one reading to the next.
  auto read = [&](const char* text) { return BaseUnLockProcess({clock, NoChests}, Json(text), 2); };
  EXPECT_TRUE(read(R"({"unlocking": 1})").Unlocking());
  EXPECT_TRUE(read(R"({"unlocking": "TRUE"})").Unlocking());
  // A text that is no boolean counts as false and is logged as an error. The number 1 and "TRUE"
  // in capitals are accepted without a message.
  EXPECT_FALSE(read(R"({"unlocking": "maybe"})").Unlocking());
  // A null cost is the same as none: no speeding up, and no message either.
  EXPECT_FALSE(read(R"({"unlockCost": null})").CanSpeedUpUnlockProcess());
  // Here the cost is JSON inside a string. It is still parsed, with a warning.
  BaseUnLockProcess process =
      read(R"({"unlockEnd": 500, "unlockTime": 500, "unlockCost": "{\"amount\": 8, \"currency\": \"LG\"}"})");
  // With the clock at 0, all 500 of 500 ms are left, so the full price of 8 is due.
  EXPECT_EQ(base::WriteJson(process.RemainingUnlockDataToDictionary()), R"({"amount":8,"currency":"LG","time":500})");
  EXPECT_THAT(log.Take(), ElementsAre("Error: Trying to parse data key unlocking chest",
                                      "Warning: Received instant unlock cost as a string format"));
}

TEST(Items, EqualItemsAreSummed) {
  ItemCollection items(Json(
      R"([{"type": "card", "id": "A", "amount": 2}, {"type": "currency", "id": "A", "amount": 10}, {"type": "card", "id": "A", "amount": 2147483647}])"));
  // The collection keeps the three entries as they came; summing happens in
  // ItemsWithoutDuplicates. Type and id together make an item, so currency "A" stays apart from
  // card "A", whose sum 2 + 2,147,483,647 is held at the largest int.
  EXPECT_EQ(items.Count(), 3u);
  EXPECT_THAT(items.ItemsWithoutDuplicates(), ElementsAre(Item{"card", "A", INT32_MAX}, Item{"currency", "A", 10}));
  LogLines log;
  // An entry without an amount makes the whole collection fail instead of being skipped.
  EXPECT_THROW(ItemCollection(Json(R"([{"type": "card", "id": "A"}])")), std::runtime_error);
  EXPECT_THAT(log.Take(), testing::Contains("Exception: Couldnt add item to the collection "));
}

TEST(Items, AClaimTellsWhatWasGiven) {
  LogLines log;
  Value answer = Json(R"({"payload": {"claimResult": [{"type": "card", "id": "A", "amount": 2}]}})");
  EXPECT_EQ(ItemCollectionResult::FromClaimItemResponse(ResponseCode::SUCCESS, answer).collection.Count(), 1u);
  // A successful answer without payload.claimResult gives an empty collection and an error in the
  // log, but no exception.
  EXPECT_TRUE(ItemCollectionResult::FromClaimItemResponse(ResponseCode::SUCCESS, {}).collection.Empty());
  // The response code is looked at as well: this answer holds an item, and still the result has
  // not succeeded.
  EXPECT_FALSE(ItemCollectionResult::FromClaimItemResponse(ResponseCode::NOT_FOUND, answer).Succeeded());
  EXPECT_THAT(log.Take(), ElementsAre("Error: Failed to create item collection. missing payload.claimResult",
                                      "Warning: Cannot create item collection with response code NOT_FOUND"));
}

TEST(Currencies, SumsFollowTheGamesOrderAndStopAtTheLimit) {
  auto currencies =
      ReadRowsByKey(Json(R"([{"CurrencyCode": "CM", "DisplayName": ""}, {"CurrencyCode": "LG", "DisplayName": ""}])"),
                    "VirtualCurrencies", &CurrencyDefinitionData::currencyCode);
  CurrencyData owned(Json(R"({"LG": 5, "old": 9})"));
  // The result follows the currency table, not the player's data: CM is not owned and shows as 0,
  // and "old" is left out because the table has no such code.
  EXPECT_THAT(owned.GetSortedResources(currencies), ElementsAre(testing::Pair("CM", 0), testing::Pair("LG", 5)));
  // Nothing stops the result at 0: 0 - 150 stays -150, which shows how much is lacking.
  EXPECT_THAT(owned.SubtractResourcesResult(currencies, {{"CM", 150}, {"old", 1}}),
              ElementsAre(testing::Pair("CM", -150), testing::Pair("LG", 5)));
  // 5 + 2,147,483,647 would overflow an int, so the amount is held at the limit.
  owned.ModifyCurrency("LG", INT32_MAX);
  EXPECT_EQ(owned.GetCurrencyValue("LG"), INT32_MAX);
}

// An empty segment lets everybody in, so stores that name none are open to all. Variants have no
// such rule. The transparent std::less<> lets the sets be searched by string_view.
struct Visitor : StoreVisitor {
  std::set<std::string, std::less<>> segments, variants;
  Value customData = Value::Map();
  bool HasSegment(std::string_view segment) const override { return segment.empty() || segments.contains(segment); }
  bool HasExperimentVariant(std::string_view variant) const override { return variants.contains(variant); }
  Value GetCustomData(std::string_view key) const override { return customData[key]; }
  void SetCustomData(std::string key, Value value) override { customData.Set(std::move(key), std::move(value)); }
};

// m_stores is made from the members above it and sees later changes to the clock and the visitor,
// so it has to stay last.
class StoresTest : public testing::Test {
 protected:
  Clock m_clock;
  Visitor m_visitor;
  std::vector<StoreDefinition> m_definitions = ReadStores(Json(R"({"shops": [
      {"storeId": "timed", "displayName": "", "opening": 1000, "closing": 2000},
      {"storeId": "offer", "displayName": "", "offerSpanTime": 3600},
      {"storeId": "vip", "displayName": "", "segment": "payers"},
      {"storeId": "test", "displayName": "", "experiment_variant": "B", "experiment_hides_store": "offer"}]})"));
  StoreGameData m_stores{m_definitions, m_clock, m_visitor};

  // Refreshes before reading, as the list changes only with UpdateAvailableShops. The ids come out
  // sorted, not in table order.
  std::vector<std::string> Open() {
    m_stores.UpdateAvailableShops();
    return {m_stores.AvailableShops().begin(), m_stores.AvailableShops().end()};
  }
};

TEST_F(StoresTest, OpenByTimeSegmentAndExperiment) {
  // One millisecond before "timed" opens; the warp of 1 then reaches 1000 exactly, leaving 2000 -
  // 1000 = 1000.
  m_clock.serverTime = 999;
  EXPECT_THAT(Open(), ElementsAre("offer"));
  m_clock.timeWarp = 1;
  EXPECT_THAT(Open(), ElementsAre("offer", "timed"));
  EXPECT_EQ(m_stores.RemainingTime(m_definitions[0]), 1000);
  m_clock.timeWarp = 0;
  // The closing time itself still counts as open; 2001 is the first moment after it.
  m_clock.serverTime = 2000;
  EXPECT_THAT(Open(), ElementsAre("offer", "timed"));
  m_clock.serverTime = 2001;
  m_visitor.segments = {"payers"};
  // Variant B opens "test", which in turn hides "offer".
  m_visitor.variants = {"B"};
  EXPECT_THAT(Open(), ElementsAre("test", "vip"));
}

TEST_F(StoresTest, ListsWhichHaveOpenedAndClosed) {
  using enum StoreChange::EShopState;
  m_clock.serverTime = 999;
  EXPECT_THAT(Open(), ElementsAre("offer"));
  m_visitor.variants = {"B"};
  std::vector<StoreChange> changes;
  EXPECT_TRUE(m_stores.UpdateAvailableShops(&changes));
  // The second call finds nothing new: it returns false and leaves the list as the first call
  // filled it, with openings ahead of closings.
  EXPECT_FALSE(m_stores.UpdateAvailableShops(&changes));
  EXPECT_THAT(changes, ElementsAre(StoreChange{"test", Activated}, StoreChange{"offer", Deactivated}));
}

TEST_F(StoresTest, AnOfferEndsAfterTheFirstLook) {
  // An offer's time starts with the first look, so until then it has no end.
  EXPECT_EQ(m_stores.RemainingTime(m_definitions[1]), INT64_MAX);
  m_clock.serverTime = 5000;
  m_stores.StoreSeen("offer");
  m_clock.serverTime = 6000;
  // A second look must not restart the offer: 5000 + 3,600,000 - 6000 = 3,599,000.
  m_stores.StoreSeen("offer");
  EXPECT_EQ(m_stores.RemainingTime(m_definitions[1]), 3'599'000);
  EXPECT_EQ(base::WriteJson(m_visitor.customData), R"({"storeShowSpanTimeId":{"offer":5000}})");

  StoreGameData nextRun(m_definitions, m_clock, m_visitor);
  // Saved times may be texts. Those that are no number, and null, count as never seen.
  m_visitor.customData = Json(R"({"storeShowSpanTimeId": {"offer": "5000", "vip": "never", "test": null}})");
  nextRun.LoadStoreShowSpanTimeIds();
  EXPECT_EQ(nextRun.GetDateTheStoreWasBeenSeen("offer"), 5000);
  EXPECT_FALSE(nextRun.HasStoreBeenSeen("vip"));
  EXPECT_FALSE(nextRun.HasStoreBeenSeen("test"));
  // One millisecond past the end, which is 5000 + 3,600,000.
  m_clock.serverTime = 5000 + 3'600'001;
  EXPECT_FALSE(nextRun.IsActiveNow(m_definitions[1]));
  // Turning this many seconds into milliseconds would overflow; the offer has to stay open
  // nevertheless.
  m_definitions[1].offerSpanTime = INT64_MAX;
  EXPECT_TRUE(nextRun.IsActiveNow(m_definitions[1]));
}

TEST_F(StoresTest, TellsOfChangesEveryFiveSeconds) {
  int raised = 0;
  auto subscription = m_stores.UpdateAvailableShopsEvent.Add([&] { ++raised; });
  m_stores.CheckCurrentStores(0);
  EXPECT_EQ(raised, 1);
  m_clock.serverTime = 1500;
  // "timed" is open by now, but just 4 seconds have passed since the last check, so the change is
  // told at 5.
  m_stores.CheckCurrentStores(4);
  EXPECT_EQ(raised, 1);
  m_stores.CheckCurrentStores(5);
  EXPECT_EQ(raised, 2);
  // A change of segments waits for the end of a refresh.
  m_stores.OnSegmentChanged();
  m_stores.UpdateInProgress(true);
  m_stores.CheckCurrentStores(10);
  EXPECT_EQ(raised, 2);
  m_stores.UpdateInProgress(false);
  // The same stores are open as before, so it is the waiting segment change that raises the event,
  // once for these two checks.
  m_stores.CheckCurrentStores(15);
  m_stores.CheckCurrentStores(20);
  EXPECT_EQ(raised, 3);
}

TEST(Dates, ReadsIsoDates) {
  // The third form is read month first, so it is the 2nd of January, and 11:00 at +02:00 is 09:00
  // UTC. Days and hours that don't exist give no time instead of rolling over to the next day.
  for (const auto& [text, time] : {std::pair<const char*, std::optional<UnixMs>>{"2024-01-02T09:00:00Z", 1704186000000},
                                   {" 2024-01-02 09:00+02:00 ", 1704178800000},
                                   {"2024-01-02T09:00:00.25Z", 1704186000250},
                                   {"1/2/2024 11:00 AM +02:00", 1704186000000},
                                   {"2024-02-30", std::nullopt},
                                   {"2024-01-02T25:00Z", std::nullopt},
                                   {"soon", std::nullopt},
                                   {"", std::nullopt}}) {
    EXPECT_EQ(ToUnixMsOrNull(text), time) << text;
  }
}

}  // namespace
}  // namespace Kalvon::SDK
