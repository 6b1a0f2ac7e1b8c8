/*
 * Checks what the stores show, how purchases run and how ads are rewarded, in a started game whose
 * server answers can be replaced one call at a time. A refresh fetches each store's items and
 * filters and sorts them for the player. A purchase goes through StartPurchase, PayForPurchase and
 * RedeemPurchase, and the tests break it at different steps. Balances and counted calls show how
 * far it came.
 */
#include "sdk/store/store.h"

#include <gtest/gtest.h>

#include "platform/services/services.h"
#include "sdk/store/core_store.h"
#include "sdk/store/watch_to_earn_core_controller.h"
#include "sdk/store/watch_to_earn_profile_data.h"
#include "sdk/user/user.h"
#include "support/scripted_answers.h"
#include "support/started_game.h"

namespace Kalvon::SDK {
namespace {

using Status = CoreStoreItem::TransactionResult::EStatus;

struct Stores : testing::Test {
  void Refresh() { game.Await(game->Store()->GetCoreStoresAsync(true)); }
  // Lends a pointer into the store's own list, or null when no such store is there. Shown and
  // Offer dereference it unchecked, so they need a store that is present.
  CoreStore* Find(std::string_view id) {
    for (const auto& store : game->Store()->CoreStores()) {
      if (store->StoreId() == id) return store.get();
    }
    return nullptr;
  }
  std::string Shown(std::string_view storeId) {
    std::string ids;
    for (const CoreStoreItem& item : Find(storeId)->CoreStoreItems()) ids += item.ItemId() + " ";
    return ids;
  }
  // Returns a copy, which a test can keep while the store's list changes.
  CoreStoreItem Offer(std::string_view storeId, std::string_view itemId) {
    return *Find(storeId)->FindCoreStoreItem([&](auto& item) { return item.ItemId() == itemId; });
  }
  int Owned(std::string_view currency) { return game.User().Currency().GetCurrencyValue(currency); }
  // Runs the game for half a second after the command, because part of the text may be logged only
  // when an answer arrives.
  bool Says(const std::string& instruction, std::string_view text) {
    std::string log = game.Do(instruction);
    game.Run(500);
    log += game.TakeLog();
    return log.find(text) != log.npos;
  }

  // Must be declared before server, which is built from it and has to be destroyed first.
  StartedGame game;
  ScriptedAnswers server{game};
};

TEST_F(Stores, CallersShareARefreshAndAFailedOneLeavesTheItems) {
  EXPECT_EQ(Shown("chestStore"), "silver gold ");
  EXPECT_FALSE(Find("dailyStore_4"));
  // Without the forced refresh the loaded stores are enough, and no items are requested.
  game.Await(game->Store()->GetCoreStoresAsync(false));
  EXPECT_TRUE(server.Calls("GetStoreItems").empty());

  server.Fail("GetStoreItems", services::ErrorCode::ConnectionError);
  Task<Store::Stores> first = game->Store()->GetCoreStoresAsync(true);
  Refresh();
  EXPECT_TRUE(first.Done());
  // One call per store proves that both callers shared the refresh; separate ones would make twice
  // as many.
  EXPECT_EQ(server.Calls("GetStoreItems").size(), game->Store()->CoreStores().size());
  EXPECT_EQ(Shown("chestStore"), "silver gold ");
  EXPECT_FALSE(game.TakeErrors().empty());

  int requests = 0;  // whoever shows the stores is told to fetch them again
  auto watch = game->Store()->Availability().UpdateAvailableShopsEvent.Add([&] { ++requests; });
  game.Run(5'100);
  EXPECT_EQ(requests, 1);
}

TEST_F(Stores, ShowWhatIsMeantForThePlayerByIndexAndSkipWhatIsBroken) {
  auto offer = [](const char* id, const char* customData) { return services::StoreItem{id, customData, {}, {}}; };
  server.Answer("GetStoreItems",
                std::vector{offer("gold", R"({"index": 3})"), offer("unknown", ""), offer("coinsPouch", "[broken"),
                            offer("silver", ""), offer("coinsCrate", R"({"segment": "whales"})"),
                            offer("coinsVault", R"({"segment": "whales", "alwaysVisible": true})"),
                            offer("gemsPouch", R"({"experiment_variant": "b", "experiment_hides_item": "gold"})"),
                            offer("gemsCrate", R"({"index": -1, "purchaseLimitCount": 0})")});
  Refresh();
  // The index decides the order: -1 for gemsCrate, none for silver and coinsVault, 3 for gold.
  // Items without one stand between these and keep the order of the answer. Unknown and unreadable
  // items are left out, as is coinsCrate, whose segment the player lacks. gemsPouch belongs to an
  // experiment variant that he is not in, so it neither appears nor hides gold.
  EXPECT_EQ(Shown("chestStore"), "gemsCrate silver coinsVault gold ");
  // alwaysVisible shows an item to players outside its segment, but does not let them buy it.
  EXPECT_FALSE(Offer("chestStore", "coinsVault").CanPurchase());
  EXPECT_TRUE(Offer("chestStore", "gemsCrate").CanPurchase()) << "a count without an id is no limit";
  EXPECT_FALSE(game.TakeErrors().empty());

  int changes = 0;
  auto watch = game->Store()->Availability().UpdateAvailableShopsEvent.Add([&] { ++changes; });
  // Joining the segment is enough to bring in coinsCrate; no refresh is asked for here.
  game.User().UpdatedSegments({{"whales", "whales", ""}});
  game.Run(5'100);
  EXPECT_EQ(changes, 1);
  EXPECT_EQ(Shown("chestStore"), "gemsCrate silver coinsCrate coinsVault gold ");
}

TEST_F(Stores, AnExperimentsItemHidesAnotherWhereverThatStands) {
  services::AuthenticationContext session = game->Services().Accounts().Context();
  // Signs in as the same player with the tickets he already has, so that only the experiment
  // variant is new.
  server.Answer("SignInWithCustomId", services::SignIn{game.User().PlayFabId(),
                                                       session.sessionTicket,
                                                       session.entityToken,
                                                       game.User().EntityKey(),
                                                       *game.User().UserAccountInfo(),
                                                       {{"v"}, {{"shop", "b"}}}});
  server.Envelope("ExperimentVariants", R"({"payload": {"userExperiments": [
      {"Name": "shop", "Variants": [{"Id": "v", "Variables": [{"Name": "shop", "Value": "b"}]}]}]}})");
  game.Await(game->Authenticate());
  auto hiding = [](const char* id, const char* hidden) {
    return services::StoreItem{
        id, fmt::format(R"({{"experiment_variant": "b", "experiment_hides_item": "{}"}})", hidden), {}, {}};
  };
  // gold stands before the item that hides it and silver after, so hiding cannot depend on the
  // order.
  server.Answer(
      "GetStoreItems",
      std::vector<services::StoreItem>{
          {"gold", "", {}, {}}, hiding("gemsPouch", "gold"), hiding("gemsCrate", "silver"), {"silver", "", {}, {}}});
  game.Run(200);
  Refresh();
  EXPECT_EQ(Shown("chestStore"), "gemsPouch gemsCrate ");
}

TEST_F(Stores, AnOfferRunsFromTheFirstLookAlsoOverARestart) {
  EXPECT_FALSE(Find("offerStore")->HasClosingTime());
  // The span is in seconds: 172800 are two days. It starts with this first look, and after the
  // restart it must go on rather than start again.
  EXPECT_TRUE(Says("store.seen offerStore", "OfferSpanTime: 172800\nEndOfferSpanTimeUTC: 3/13/2026 12:00:"));
  game.Restart();
  EXPECT_TRUE(Find("offerStore")->HasClosingTime());
  game.JumpDays(2);
  Refresh();
  EXPECT_FALSE(Find("offerStore"));
}

TEST_F(Stores, APurchasePaysGivesAndSurvivesARefresh) {
  int itemsChanged = 0;
  auto watch = game.User().UserItemsChangedEvent.Add([&] { ++itemsChanged; });
  // The purchase is under way when the refresh renews the stores, so it must not depend on the
  // item it was started from. Three pieces take LG from 100 to 70.
  auto purchase = Find("coinStore")->AllCoreStoreItems().front().Purchase(3);
  Refresh();
  CoreStoreItem::TransactionResult result = game.Await(purchase);
  ASSERT_TRUE(result.IsSuccess());
  EXPECT_EQ(Owned("LG"), 70);
  EXPECT_EQ(Owned("CM"), 550 + result.items.ItemsWithoutDuplicates().at(0).amount);
  EXPECT_EQ(itemsChanged, 1);
}

TEST_F(Stores, OfTwoPurchasesOfTheLastFreeItemTheBackendRefusesOne) {
  CoreStoreItem gift = Offer("dailyStore_3", "dailyCoins");
  // Both start before either is finished, so both get as far as StartPurchase. The third, below,
  // already knows the limit and sends nothing, which keeps the count at 2.
  auto first = gift.Purchase(1), second = gift.Purchase(1);
  EXPECT_EQ(game.Await(first).status, Status::Success);
  EXPECT_EQ(game.Await(second).status, Status::FailedExcededPurchaseLimit);
  EXPECT_EQ(game.Await(gift.Purchase(1)).status, Status::FailedExcededPurchaseLimit);
  EXPECT_EQ(server.Calls("StartPurchase").size(), 2u);
  game.TakeErrors();
}

TEST_F(Stores, ARefusedStepEndsThePurchaseAndAPaidOneIsRefunded) {
  EXPECT_EQ(game.Await(Offer("chestStore", "gold").Purchase(4)).status, Status::FailedInsufficientFunds);
  CoreStoreItem silver = Offer("chestStore", "silver");
  // This order comes with nothing in its second field, and the purchase must end before
  // PayForPurchase.
  server.Answer("StartPurchase", services::PurchaseStart{"order", {}});
  // Forgets the calls so far, so that the empty list below speaks for the amount of -1 alone: it
  // is refused before any request.
  server.ForgetCalls();
  EXPECT_EQ(game.Await(silver.Purchase(-1)).status, Status::FailedUnknownReason);
  EXPECT_TRUE(server.Calls("StartPurchase").empty());
  EXPECT_EQ(game.Await(silver.Purchase(1)).status, Status::FailedUnknownReason);
  EXPECT_TRUE(server.Calls("PayForPurchase").empty());

  server.Pass("StartPurchase");
  // Here the payment has gone through and only the last step is refused. The restart reads the
  // balance afresh, and the full 100 shows that the money came back.
  server.Envelope("RedeemPurchase", R"({"code": 405, "message": "Closed"})");
  EXPECT_EQ(game.Await(silver.Purchase(1)).status, Status::FailedUnknownReason);
  game.TakeErrors();
  game.Restart();
  EXPECT_EQ(Owned("LG"), 100);
}

TEST_F(Stores, AnEndedSessionRenewsItselfButOnlyOncePerStep) {
  game.User().ChangeSessionTickets();
  Refresh();
  game.User().ChangeSessionTickets();
  EXPECT_EQ(game.Await(Offer("dailyStore_3", "dailyCoins").Purchase(1)).status, Status::Success);
  EXPECT_TRUE(game.TakeErrors().empty());

  server.ForgetCalls();
  server.Fail("StartPurchase", services::ErrorCode::InvalidSessionTicket);
  EXPECT_EQ(game.Await(Offer("chestStore", "silver").Purchase(1)).status, Status::FailedUnknownReason);
  // One try and one repeat with a renewed session; a ticket refused for good must not lead to
  // endless attempts.
  EXPECT_EQ(server.Calls("StartPurchase").size(), 2u);
  game.TakeErrors();
}

TEST_F(Stores, CommandsListAndBuy) {
  EXPECT_TRUE(
      Says("log.store", "StoreID: dailyStore_4 ; DisplayName: Daily Deals ; OpeningTime: 3/12/2026 12:00:00 AM"));
  // dailyStore_4 has not opened yet: the plain command lists it all the same, and TRUE leaves it
  // out.
  EXPECT_FALSE(Says("log.store TRUE", "dailyStore_4"));
  EXPECT_TRUE(Says(
      "log.store.items dailyStore_3",
      "ItemId: dailydeals_cSwiftwater ; IsLock: False ; IsFreeItem: False ; IsVirtualItem: True ; IsRealItem: False ; "
      "VirtualItem Currency: CM; VirtualItem Value: 150 ; PurchaseLimit ID: dailyCardTwo; "
      "PurchaseLimit Max: 3 ; Index: 3\n"));
  EXPECT_TRUE(Says("log.store.items \"\"", " - storeId is required. "));
  EXPECT_TRUE(Says("purchase.store.item dailyStore_4 dailyCoins", "Not exists storeId dailyStore_4"));
  EXPECT_TRUE(Says("purchase.store.item dailyStore_3 gold", "Not exists itemId gold"));
  EXPECT_TRUE(Says("purchase.store.item dailyStore_3 dailydeals_cFairlight", "Response purchase: Success"));
  EXPECT_TRUE(Says("purchase.store.item dailyStore_3 dailydeals_cFairlight",
                   "Limit reached for purchase: dailydeals_cFairlight"));
  // Only the first of the two purchases was paid: 550 - 100.
  EXPECT_EQ(Owned("CM"), 450);
}

TEST_F(Stores, ThreeAdsAreRewardedAndThenTheCooldownRuns) {
  WatchToEarnCoreController ads(game.GetCore());
  auto offered = [&](std::string_view placement) {
    return game.User().WatchToEarn().HasRemainingAds(placement) &&
           game.User().WatchToEarn().HasRewardedSegment(placement);
  };
  EXPECT_FALSE(offered("elsewhere"));
  for (int ad = 0; ad < 3; ++ad) {
    EXPECT_TRUE(offered("rewardedVideo"));
    EXPECT_TRUE(game.Await(ads.HandleAdFinished("rewardedVideo")));
  }
  // Each ad brings 50: 550 + 3 * 50 = 700. The fourth is refused.
  EXPECT_EQ(Owned("CM"), 700);
  EXPECT_EQ(server.Calls("GetSegments").size(), 1u) << "three profiles within forty seconds";
  EXPECT_FALSE(game.Await(ads.HandleAdFinished("rewardedVideo")));
  game.TakeErrors();

  // The cooldown lasts eight hours: after seven the ads are still held back, and one more hour
  // frees them.
  game.Jump(7 * base::HourMs);
  EXPECT_FALSE(offered("rewardedVideo"));
  game.Jump(base::HourMs);
  EXPECT_TRUE(offered("rewardedVideo"));
}

}  // namespace
}  // namespace Kalvon::SDK
