/*
 * Walks through the shipped store page as a player does: buying, failing to buy, following links
 * and letting time pass. Most tests edit the data if they need to, start in the store, press a
 * cell through Open and then drive the popup with a script. The results are read from the words on
 * the page, the list of sections and the player's balance. ScriptedAnswers makes chosen server
 * requests fail or pass again, and counts them.
 */
#include "client/app/core/app_core.h"
#include "client/app/services/menu_links.h"
#include "client/screens/chests/chest_rewards_screen.h"
#include "client/store/store_game.h"
#include "client/ui/controls/scroll_buttons.h"

namespace Kalvon::ZarnVorda {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class StorePage : public StoreGame {
 protected:
  // Presses the cell and gives the popup time to appear, but does not check that it did. A test
  // can therefore use it on a sold-out item and expect no popup. The item must have a cell.
  void Open(std::string_view itemId) {
    Ref(Cell(itemId))->BuyButton().Press();
    game.Wait(0.4);
  }
  static float Position() { return ZarnStoreUI::Instance()->ScrollRectHandlers()->LastPosition(); }
};

// One copy costs 150, so all three cost 450. One is bought first and the remaining two together,
// which leaves 500 - 150 - 300 = 50 coins.
TEST_F(StorePage, ADailyDealIsBoughtUpToItsLimit) {
  StartInStore();
  EXPECT_THAT(Sections(), ElementsAre("dailyStore_1", "offerStore", "chestStore", "coinStore", "gemStore"));
  EXPECT_TRUE(game.Shows("Monday Deals"));

  Open("dailydeals_cVale");
  EXPECT_EQ(WordsOn(game.Find("m_buyMultipleButton")), "Buy 3 Jorrin Vale|450");
  game.Tap("m_buyButtonSingle");
  // A second order while the first is still under way. The count of StartPurchase below shows that
  // it must not reach the server.
  Cell("dailydeals_cVale")->ShopAsync();
  game.Play("until \"Yours!\"\n gone Buy/Panel");
  EXPECT_EQ(requests.Count("StartPurchase"), 1);
  EXPECT_THAT(WordsOn(Cell("dailydeals_cVale")->GetObject()), HasSubstr("1 / 3"));

  Open("dailydeals_cVale");
  game.Play("tap m_buyMultipleButton\n gone Buy/Panel\n until \"Sold out\"");
  EXPECT_EQ(game.Coins(), 50);
  EXPECT_EQ(game.Copies("c910002"), 4);
  Open("dailydeals_cVale");
  EXPECT_FALSE(game.Sees("Buy/Panel"));
}

// One purchase of this deal holds two copies. With the limit set to 3 the button offers 3 x 2 = 6
// copies for 3 x 100 = 300 coins, and 200 of the 500 remain.
TEST_F(StorePage, BuyingAllOrdersPurchasesAndNotCopies) {
  game.EditData("backend/catalog.json", [](base::Value& catalog) {
    base::Value twoCopies = catalog["stores"]["dailyStore_1"].Items()[1]["customData"];
    twoCopies.Set("purchaseLimitCount", 3);
  });
  StartInStore();
  const int before = game.Copies("c910009");
  Open("dailydeals_cFinch");
  EXPECT_EQ(WordsOn(game.Find("m_buyMultipleButton")), "Buy 6 Deverell Finch|300");
  game.Play("tap m_buyMultipleButton\n until \"Yours!\"");
  EXPECT_EQ(game.Coins(), 200);
  EXPECT_EQ(game.Copies("c910009"), before + 6);
}

TEST_F(StorePage, ThePlusOfACurrencyOpensItAtTheBottom) {
  game.Start();
  game.Play("tap TopBar/Gems\n wait 1\n until \"Crate of Gems\" 0");
  // A position of 0 is the bottom of the list, where the gems are.
  EXPECT_NEAR(Position(), 0, 0.01);
}

TEST_F(StorePage, AFailedPurchaseLeavesNothingWaitingAndShowsWhatTheServerHolds) {
  StartInStore();
  // The second item opens like a chest when it is bought, so its failure must not start a chest
  // opening either.
  for (const char* item : {"dailydeals_cFinch", "starterPack"}) {
    requests.Refuse("RedeemPurchase", 500);
    Open(item);
    game.Play("tap m_buyButtonSingle\n until \"The purchase failed\" 60\n tap \"OK\"\n wait 1");
    EXPECT_FALSE(game.IsOpeningChest());
    EXPECT_THAT(WordsOn(Cell("dailydeals_cFinch")->GetObject()), HasSubstr("0 / 1"));
  }
  game.TakeErrors();
  requests.Pass("RedeemPurchase");
  // The balance on show is kept, then the profile is fetched anew. If both agree, the client had
  // already undone the failed purchases before it asked the server.
  const std::pair shown(game.Coins(), game.Gems());
  base::Detach(game.User().RefreshProfileAsync());
  game.Wait(1);
  EXPECT_EQ(std::pair(game.Coins(), game.Gems()), shown);
  game.Play("tap DailyCoinsCell\n tap m_buyButtonSingle\n until \"Yours!\"");
}

TEST_F(StorePage, WhatIsPaidWhenTheLinkIsLostComesBackWithTheLink) {
  StartInStore();
  for (const char* step : {"PayForPurchase", "ConfirmPurchase", "RedeemPurchase"}) {
    // The cancelling request is lost along with the step, so the payment cannot be given back at
    // once. It has to return after both pass again, and each round needs the full 500 before the
    // next begins.
    for (const char* lost : {step, "CancelPurchase"}) requests.Fail(lost);
    Open("dailydeals_cFinch");
    game.Play("tap m_buyButtonSingle\n until \"The purchase failed\" 60\n tap \"OK\"\n wait 1");
    for (const char* lost : {step, "CancelPurchase"}) requests.Pass(lost);
    game.Wait(5);
    EXPECT_EQ(WordsOn(game.Find("TopBar/Coins")), "500") << step;
  }
  game.TakeErrors();
}

TEST_F(StorePage, TheStarterPackOpensLikeAChestAndTakesItsSectionAlong) {
  StartInStore();
  Open("starterPack");
  game.Tap("m_buyButtonSingle");
  game.Wait(1);
  EXPECT_TRUE(game.IsOpeningChest());
  EXPECT_EQ(game.Coins(), 1500);
  // The offer section is gone from the list, while the other four keep their order.
  EXPECT_THAT(Sections(), ElementsAre("dailyStore_1", "chestStore", "coinStore", "gemStore"));
}

TEST_F(StorePage, TomorrowsDealsTakeThePlaceOfTodaysAndAnOfferRunsOut) {
  StartInStore();
  // One deal is sold out and the popup of another is left open on purpose: the change of day must
  // clear the first and close the second.
  game.Play("tap DailyCoinsCell\n tap m_buyButtonSingle\n gone Buy/Panel\n tap DailyCardCell#2\n until Buy/Panel");
  game.Skip(13 * 3600);
  game.Play("until \"Tuesday Deals\" 20\n gone Buy/Panel\n gone \"Sold out\" 5");
  EXPECT_THAT(Sections(), ElementsAre("dailyStore_2", "offerStore", "chestStore", "coinStore", "gemStore"));
  // With the 13 hours before, 49 hours have passed since the start.
  game.Skip(36 * 3600);
  game.Play("gone OfferCell");
}

// The link must lead to the locked deal and show its level without opening the popup, and a tap on
// the cell must do no more than the link.
TEST_F(StorePage, ADealStaysLockedUntilItsLevelAlsoForALink) {
  game.EditData("profiles/established_player.json", [](base::Value& profile) {
    profile.Set("experience", 0);
    profile.Set("experienceLevel", 1);
  });
  game.Start();
  ZarnDeepLink::Instance()->Open("store/dailyStore_1/dailydeals_cWinterbourne");
  game.Play("until \"Opens at level 3\"\n wait 2\n gone Buy/Panel 0");
  game.TryTap("DailyCardCell#3");
  game.Wait(0.5);
  EXPECT_FALSE(game.Sees("Buy/Panel"));
}

TEST_F(StorePage, ALinkOpensItsItemOrSaysThatItIsGone) {
  game.Start();
  ZarnDeepLink::Instance()->Open("store/nowhere/coinsVault");
  game.Play("until \"This offer is no longer in the store.\"\n tap \"OK\"");
  for (const char* link : {"store/coinStore/coinsVault", "store//coinsVault"}) {  // the second means the same store
    ZarnDeepLink::Instance()->Open(link);
    game.Play("until Buy/Panel\n key Escape\n gone Buy/Panel");
  }
  game.Play("tap tab_button_main");
}

TEST_F(StorePage, OneDamagedItemHidesNoOther) {
  // The disabling time is a word and not a time, so this item cannot be shown. The others must
  // still get their cells.
  Offer("odd", R"([{"itemType": "rarity", "itemId": "Rare", "quantity": 1}])",
        R"({"asset": "OfferCell.x", "locKey": "offerStore", "starterPackDisableTime": "soon"})");
  StartInStore();
  game.Wait(0.5);
  EXPECT_FALSE(Cell("odd"));
  EXPECT_TRUE(Cell("gemsCrate"));
  // The half second before this lets an error that repeats itself show up, as exactly one is
  // allowed.
  EXPECT_THAT(game.TakeErrors(), testing::Contains(HasSubstr("cannot show the item odd")).Times(1));
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
