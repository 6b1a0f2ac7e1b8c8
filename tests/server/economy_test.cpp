/*
 * Checks that cards, chests and purchases give, cost and refuse what they should. A test gives a
 * player a starting profile, sends requests and compares the balance afterwards, where CM are the
 * coins and LG the gems; a new player has 550 and 100 of them. Order takes a purchase as far as
 * being paid, and RedeemPurchase delivers it. Many requests are sent twice, because a repetition
 * must neither charge nor give again. Waiting times and daily limits are reached by moving the
 * world's clock.
 */
#include <gmock/gmock.h>

#include "served.h"

namespace server {
namespace {

std::int64_t AmountIn(const Value& items, std::string_view type) {
  // Adds up the amounts of one type only; a list without that type gives 0.
  std::int64_t sum = 0;
  for (const Value& item : items.Items()) sum += Text(item["type"]) == type ? Number(item["amount"]) : 0;
  return sum;
}

TEST(Cards, AnUpgradeTakesCopiesAndCoinsOrNothing) {
  Served world;
  // The figures sit close to the borders: the upgrade takes 2 of the 7 copies and 20 of the 69
  // coins, and its experience lifts the player from level 1 to 2.
  Client ann = world.NewPlayer(R"({"experience": 95, "currencies": {"CM": 69}, "cards": [
      {"card": "c910009", "level": 1, "amount": 7}, {"card": "c910010", "level": 1, "amount": 1},
      {"card": "c910015", "level": 10, "amount": 999}]})");
  EXPECT_EQ(Written(ann.Payload("UpgradeCard", R"({"name": "c910009"})")["upgradeResult"]),
            R"({"card":"c910009","fromLevel":1,"toLevel":2})");
  EXPECT_EQ(Written(ann.Badges("PLAYER_LEVEL_UP").at(0)), R"({"current":2,"previous":1})");

  // One reason for each refusal: the first card's next step costs 50 coins and 49 are left, the
  // second lacks copies, the third can rise no further, and the last is not owned.
  for (auto [card, code] : {std::pair{"c910009", 402}, {"c910010", 406}, {"c910015", 403}, {"c910002", 404}}) {
    EXPECT_EQ(ann.Code("UpgradeCard", Value::Map({{"name", card}})), code) << card;
  }
  EXPECT_EQ(Written(ann.Profile()["cards"].Items().at(0)), R"({"card":"c910009","level":2,"amount":5})");
  EXPECT_EQ(ann.Coins(), 49);
}

// The answer may be lost with the program that hosts the server.
TEST(Cards, ARepeatedRequestIsDoneOnceAndGetsItsFirstAnswer) {
  Served world;
  Client ann =
      world.NewPlayer(R"({"currencies": {"CM": 900}, "cards": [{"card": "c910009", "level": 2, "amount": 99}]})");
  auto upgrade = [&](const char* id) {
    return ann.Payload("UpgradeCard", fmt::format(R"({{"name": "c910009", "requestId": "{}"}})", id));
  };
  const Value first = upgrade("one");
  // A different request with the same id is still carried out, so an id counts only together with
  // the request's name.
  ann.Ask("UpdateAvatar", R"({"imageUrl": "avatar2", "requestId": "one"})");
  world.Restart();
  const Value again = upgrade("one");
  EXPECT_EQ(Written(again["upgradeResult"]), Written(first["upgradeResult"]));
  // 900 less 50, taken once although the upgrade was sent twice with a restart between. Only a new
  // id buys the next step, for 150, which leaves 700.
  EXPECT_EQ(Number(again["profile"]["currencies"]["CM"]), 850);
  EXPECT_EQ(Text(again["profile"]["avatar"]), "avatar2") << "the profile is today's";
  upgrade("two");
  EXPECT_EQ(ann.Coins(), 700);
}

TEST(Cards, ADeckKeepsItsHalvesAndHoldsNoCardTwice) {
  Served world;
  Client ann = world.NewPlayer();
  // Slots run from 1 to 16, and the halves meet between 8 and 9: a card of the wrong half gets
  // 406, while a deck, slot or card that is not there gets 404.
  struct {
    int deck, slot;
    const char* card;
    int code;
  } cases[] = {{4, 1, "c910021", 404}, {2, 0, "c910021", 404}, {2, 17, "c910001", 404}, {2, 9, "c910002", 404},
               {2, 8, "c910001", 406}, {2, 9, "c910021", 406}, {2, 1, "c910022", 200}};
  for (const auto& [deck, slot, card, code] : cases) {
    EXPECT_EQ(ann.Code("SetDeckSlotCard", Value::Map({{"deckId", deck}, {"slotId", slot}, {"cardId", card}})), code)
        << slot;
  }
  // The card put into slot 1 was already in the deck, so the two slots change places instead of
  // holding it twice. The edited deck below shows the same with an empty slot.
  EXPECT_THAT(Written(ann.Profile()["decks"].Items()[1]["cards"]),
              testing::StartsWith(R"(["c910022","c910021","c910025")"));
  world.Edit(ann, R"({"decks": [{"id": 1, "cards": ["", "c910021"]}]})");
  EXPECT_EQ(
      Written(ann.Payload("SetDeckSlotCard", R"({"deckId": 1, "slotId": 1, "cardId": "c910021"})")["profile"]["decks"]
                  .Items()[0]["cards"]),
      R"(["c910021",""])");

  // A fresh player, because the edit above left the other one with a single deck.
  ann = world.NewPlayer();
  EXPECT_EQ(ann.Code("SetCurrentDeck", R"({"currentDeck": 0})"), 404);
  EXPECT_EQ(Number(ann.Payload("SetCurrentDeck", R"({"currentDeck": 3})")["profile"]["currentDeck"]), 3);
}

TEST(Chests, OneUnlocksAtATimeAndOpensWithWhatItsStadiumPromises) {
  Served world;
  Client ann = world.NewPlayer();
  // Four wins fill the four chest slots, so the fifth brings coins only.
  for (int win = 0; win < 4; ++win) EXPECT_EQ(AmountIn(ann.Play("localTraining", 7, 0)["rewards"], "chest"), 1);
  EXPECT_EQ(Written(ann.Play("localTraining", 7, 0)["rewards"]), R"([{"type":"currency","id":"CM","amount":20}])");

  EXPECT_EQ(ann.Code("UnlockChest", R"({"chestSlotId": 5})"), 400);
  // An unlockPay of null counts as no offer to pay, so this starts the waiting time; asking again
  // while it runs gives 202.
  EXPECT_EQ(ann.Code("UnlockChest", R"({"chestSlotId": 2, "unlockPay": null})"), 201);
  EXPECT_EQ(ann.Code("UnlockChest", R"({"chestSlotId": 2})"), 202);
  // A second chest is refused while one is unlocking, and the answer carries the running chest
  // with its end.
  Value other = ann.Ask("UnlockChest", R"({"chestSlotId": 1})");
  EXPECT_EQ(Number(other["code"]), 403);
  EXPECT_EQ(Number(other["payload"]["chest"]["CustomData"]["unlockEnd"]), base::UtcNow() + 3 * base::HourMs);

  world.clock.Advance(3 * base::HourMs);
  EXPECT_EQ(ann.Code("UnlockChest", R"({"chestSlotId": 1})"), 201) << "one that is ready holds up no other";
  Value opened = ann.Payload("UnlockChest", R"({"chestSlotId": 2})");
  EXPECT_EQ(AmountIn(opened["unlockResult"], "currency"), 30);
  EXPECT_EQ(AmountIn(opened["unlockResult"], "card"), 5);
  EXPECT_EQ(Written(opened["status"]["chestSlots"]["timedChest"]["chests"]["2"]), "{}");
  // The starting 550, five wins at 20 each and 30 from the chest make 680.
  EXPECT_EQ(ann.Coins(), 550 + 5 * 20 + 30);
}

TEST(Chests, TheServerTakesItsOwnPriceForTheTimeThatIsLeft) {
  Served world;
  // Marks the case in which the chest was never started, so that its full three hours are still to
  // be paid for.
  constexpr std::int64_t Locked = -1;
  // One gem for each hour begun: three hours cost 3, an hour and a half costs 2, five minutes cost
  // 1, and a chest that is ready costs nothing.
  for (auto [left, price] : {std::pair<std::int64_t, int>{Locked, 3}, {5'400'000, 2}, {300'000, 1}, {0, 0}}) {
    Client ann = world.NewPlayer();
    ann.Play("localTraining", 7, 0);
    if (left != Locked) {
      ann.Ask("UnlockChest", R"({"chestSlotId": 1})");
      world.clock.Advance(3 * base::HourMs - left);
    }
    // Amount and currency in the request are deliberately absurd: the price must come from the
    // server and be taken in gems.
    EXPECT_EQ(ann.Code("UnlockChest", R"({"chestSlotId": 1, "unlockPay": {"amount": -5, "currency": "CM"}})"), 200);
    EXPECT_EQ(ann.Gems(), 100 - price) << left;
  }
  Client poor = world.NewPlayer(R"({"currencies": {"LG": 2}})");
  poor.Play("localTraining", 7, 0);
  // Even an empty unlockPay is an offer to pay, and 2 gems do not cover the 3 that are due.
  EXPECT_EQ(poor.Code("UnlockChest", R"({"chestSlotId": 1, "unlockPay": {}})"), 402);
}

TEST(Chests, TheFreeChestAndTheScoreChestBeginAgain) {
  Served world;
  Client ann = world.NewPlayer();
  EXPECT_EQ(ann.Code("UnlockFreeChest"), 200);
  EXPECT_EQ(ann.Code("UnlockFreeChest"), 202);

  ann.Play("localTraining", 0, 7);
  // One match does not fill the score chest, the second does; a ready chest then refuses an
  // instanceId that is not its own.
  EXPECT_EQ(ann.Code("UnlockStatChest"), 202);
  ann.Play("localTraining", 0, 7);
  EXPECT_EQ(ann.Code("UnlockStatChest", R"({"instanceId": "another"})"), 400);
  // Raised before the chest is opened, so that its successor can be seen to take up the higher
  // stadium.
  world.Edit(ann, R"({"skillRating": 1500})");
  EXPECT_EQ(ann.Code("UnlockStatChest"), 200);
  ann.Play("localTraining", 0, 7);
  auto state = [&](const char* group) { return ann.Profile()["chestSlots"][group]["chests"]["1"]["CustomData"]; };
  // A match played while the chest rests earns it no points.
  EXPECT_EQ(Number(state("statChest")["points"]), 0) << "it rests";

  world.clock.Advance(4 * base::HourMs);
  EXPECT_EQ(ann.Code("UnlockFreeChest"), 200);
  EXPECT_GT(Number(state("statChest")["stadium"]), 1) << "the next one holds what the player has reached";
  EXPECT_EQ(Number(state("statChest")["stadium"]), Number(state("freeChest")["stadium"]));
}

TEST(Chests, WhatBeganWhileTheClockWasAheadTakesItsTimeFromNowOn) {
  Served world;
  Client ann = world.NewPlayer();
  auto claim = [&](const char* what) { return ann.Code("ClaimItem", what); };
  const char *login = R"({"claimEvent": "timedLoginStep"})",
             *clip = R"({"claimEvent": "watchToEarnClaim", "watchToEarnId": "rewardedVideo"})";
  ann.Play("localTraining", 7, 0);
  // Everything below starts thirty days ahead, so its stored times lie far in the future once the
  // clock is put right.
  world.clock.SetUtc(Wednesday + 30 * base::DayMs);
  EXPECT_EQ(ann.Code("UnlockFreeChest"), 200);
  EXPECT_EQ(ann.Code("UnlockChest", R"({"chestSlotId": 1})"), 201);
  EXPECT_EQ(claim(login), 200);
  for (int code : {200, 200, 200, 409}) EXPECT_EQ(claim(clip), code);

  world.clock.SetUtc(Wednesday);
  Value slots = ann.Profile()["chestSlots"];
  // Both waits are counted anew from the corrected time, four and three hours, instead of lasting
  // thirty days longer.
  EXPECT_EQ(Number(slots["freeChest"]["chests"]["1"]["CustomData"]["unlockEnd"]), Wednesday + 4 * base::HourMs);
  EXPECT_EQ(Number(slots["timedChest"]["chests"]["1"]["CustomData"]["unlockEnd"]), Wednesday + 3 * base::HourMs);
  // What was claimed ahead of time still counts as claimed today; a day later both claims are open
  // again.
  EXPECT_EQ(std::pair(claim(login), claim(clip)), std::pair(406L, 409L)) << "nobody gains by it";
  world.clock.Advance(base::DayMs);
  EXPECT_EQ(std::pair(claim(login), claim(clip)), std::pair(200L, 200L));
}

TEST(Commerce, EveryStepNeedsTheOneBeforeAndRepeatsHarmlessly) {
  Served world;
  Client ann = world.NewPlayer(), bob = world.NewPlayer();
  EXPECT_EQ(ErrorOf(ann.Do(op::StartPurchase, "gemStore", "coinsPouch", 1)), ErrorCode::NotFound);
  // As an unsigned number -1 is 4294967295, so this tries a huge quantity, not a negative one.
  EXPECT_EQ(ErrorOf(ann.Do(op::StartPurchase, "coinStore", "coinsPouch", -1u)), ErrorCode::InvalidArguments);
  // Eleven pouches at 10 gems each come to 110, and the player has 100.
  EXPECT_EQ(ErrorOf(ann.Do(op::StartPurchase, "coinStore", "coinsPouch", 11)), ErrorCode::InsufficientFunds);

  std::string order = ann.Do(op::StartPurchase, "coinStore", "coinsPouch", 2).Result().orderId;
  // Names another item than the one ordered. What is delivered must follow the order, which holds
  // two pouches of 1000 coins.
  Value redeem =
      Json(fmt::format(R"({{"Items": [{{"ItemId": "coinsVault"}}], "PurchaseResult": {{"OrderId": "{}"}}}})", order));
  EXPECT_EQ(ErrorOf(ann.Do(op::ConfirmPurchase, order)), ErrorCode::WrongState);
  EXPECT_EQ(ErrorOf(bob.Do(op::PayForPurchase, order, "LG", "Wallet")), ErrorCode::NotFound);
  for (const char* currency : {"", "CM"}) {
    EXPECT_EQ(ErrorOf(ann.Do(op::PayForPurchase, order, currency, "Wallet")), ErrorCode::InvalidArguments);
  }
  for (int twice = 0; twice < 2; ++twice) EXPECT_TRUE(ann.Do(op::PayForPurchase, order, "LG", "Wallet").Ok());
  // Paid but not confirmed is not enough for delivery.
  EXPECT_EQ(ann.Code("RedeemPurchase", redeem), 404);
  for (int twice = 0; twice < 2; ++twice) EXPECT_TRUE(ann.Do(op::ConfirmPurchase, order).Ok());
  EXPECT_EQ(bob.Code("RedeemPurchase", redeem), 404);
  for (int twice = 0; twice < 2; ++twice) {
    EXPECT_EQ(Written(ann.Payload("RedeemPurchase", redeem)["redeemedItems"]),
              R"([{"itemType":"currency","itemId":"CM","quantity":2000}])");
  }
  // 550 and 2000 coins make 2550, and 100 less 20 gems leave 80, so neither payment nor delivery
  // happened twice.
  EXPECT_EQ(std::pair(ann.Coins(), ann.Gems()), std::pair(2550L, 80L));
}

TEST(Commerce, WhatIsPaidAndNotDeliveredComesBack) {
  Served world;
  Client ann = world.NewPlayer();
  auto buy = [&](std::uint32_t quantity) {
    return ann.Code("RedeemPurchase", ann.Order("dailyStore_1", "dailydeals_cVale", "CM", quantity));
  };
  EXPECT_EQ(buy(2), 200);
  // Of the two copies bought, the first makes the card the player's own at level 1 and the second
  // is counted as its amount.
  EXPECT_EQ(Written(FindBy(ann.Profile()["cards"], "card", "c910002")), R"({"card":"c910002","level":1,"amount":1})");
  EXPECT_EQ(ann.Badges("ADD_CARD").size(), 1u);
  world.Edit(ann, R"({"currencies": {"CM": 1000}})");
  // Already paid when the limit refuses it, so the coins have to come back, and only once although
  // it is redeemed twice.
  Value tooMany = ann.Order("dailyStore_1", "dailydeals_cVale", "CM", 2);
  for (int twice = 0; twice < 2; ++twice) {
    EXPECT_EQ(Written(ann.Ask("RedeemPurchase", tooMany)),
              R"({"code":405,"message":"Limit reached for purchase","payload":{}})");
  }
  EXPECT_EQ(ann.Coins(), 1000);

  Value interrupted = ann.Order("chestStore", "silver", "LG");
  EXPECT_EQ(ann.Gems(), 85);
  // The next start of the game returns the 15 gems of the undelivered order. The second start must
  // add nothing, and the order can no longer be redeemed.
  for (int twice = 0; twice < 2; ++twice) ann.Ask("InitPlayer", R"({"alias": ""})");
  EXPECT_EQ(ann.Code("RedeemPurchase", interrupted), 404);
  EXPECT_EQ(ann.Gems(), 100);

  Value opened = ann.Payload("RedeemPurchase", ann.Order("chestStore", "silver", "LG"))["redeemedItems"];
  EXPECT_TRUE(FindBy(opened, "itemType", "chest").IsNone()) << "a bought chest opens at once";
  EXPECT_EQ(ann.Coins(), 1060);
}

TEST(Commerce, ACancelledOrderIsRefundedOnceUnlessItWasDelivered) {
  Served world;
  Client ann = world.NewPlayer(), bob = world.NewPlayer();
  Value open = ann.Order("coinStore", "coinsPouch", "LG"), delivered = ann.Order("coinStore", "coinsPouch", "LG");
  EXPECT_EQ(ann.Code("RedeemPurchase", delivered), 200);
  EXPECT_EQ(bob.Code("CancelPurchase", open["PurchaseResult"]), 404);
  // Each cancellation answers 200, but only the first one pays back: two orders leave 80 gems, and
  // one refund of 10 makes 90.
  for (const Value& order : {open, open, delivered}) {
    EXPECT_EQ(ann.Code("CancelPurchase", order["PurchaseResult"]), 200);
  }
  EXPECT_EQ(ann.Code("RedeemPurchase", open), 404);
  EXPECT_EQ(ann.Gems(), 90);
}

TEST(Commerce, TheDailyGiftComesAgainAtMidnightButNotWhenTheClockIsSetBack) {
  Served world;
  Client ann = world.NewPlayer(R"({"currencies": {"LG": 1000}})");
  auto gift = [&] { return ann.Code("RedeemPurchase", ann.Order("dailyStore_1", "dailyCoins", "")); };
  auto pack = [&] { return ann.Code("RedeemPurchase", ann.Order("offerStore", "starterPack", "LG")); };
  EXPECT_EQ(std::pair(gift(), pack()), std::pair(200L, 200L));
  EXPECT_EQ(gift(), 405);
  // From noon to midnight. The gift is limited by the day, the starter pack for good.
  world.clock.Advance(12 * base::HourMs);
  EXPECT_EQ(std::pair(gift(), pack()), std::pair(200L, 405L));
  // The gift has been had on both of these days, so turning the clock back to either must not open
  // it again.
  for (std::int64_t time : {Wednesday, Wednesday + base::DayMs}) {
    world.clock.SetUtc(time);
    EXPECT_EQ(gift(), 405);
  }
}

// If one price of a gem in coins makes every purchase a loss or an even trade, no round of them can gain.
TEST(Commerce, TheShippedStoresPrintNoMoney) {
  Served world;
  Client ann = world.NewPlayer(R"({"skillRating": 5000})");
  constexpr std::int64_t CoinsPerGem = 150;
  // Expresses a balance in coins alone: the 100'000 coins and 1000 gems set below are worth
  // 250'000. A pouch turns 10 gems, worth 1500, into 1000 coins and leaves 249'500.
  auto worth = [](const Value& currencies) {
    return Number(currencies["CM"]) + CoinsPerGem * Number(currencies["LG"]);
  };
  Value catalog = Json(base::ReadFile(DATA_FOLDER "/backend/catalog.json").value());
  for (const auto& [store, listed] : catalog["stores"].Entries()) {
    auto items = ann.Do(op::GetStoreItems, store).Result();
    EXPECT_EQ(items.size(), listed.Items().size());
    for (const services::StoreItem& item : items) {
      // An item without a price cannot be weighed against one, so a limit of one purchase has to
      // keep it from being taken again and again.
      if (item.prices.empty()) {
        EXPECT_EQ(Number(Json(item.customData)["purchaseLimitCount"]), 1) << "a gift must have a limit";
        continue;
      }
      // Sets the balance and forgets earlier purchases, so each item starts from the same worth
      // and no limit from the item before gets in the way.
      world.Edit(ann, R"({"currencies": {"CM": 100000, "LG": 1000}, "purchases": null})");
      Value after =
          ann.Payload("RedeemPurchase", ann.Order(store, item.id, item.prices[0].first))["profile"]["currencies"];
      // The worth must fall below the starting one, so an even trade fails too; the lower bound
      // keeps an answer without any balance from passing as a loss.
      EXPECT_THAT(worth(after), testing::AllOf(testing::Gt(0), testing::Lt(100'000 + CoinsPerGem * 1000))) << item.id;
    }
  }
}

}  // namespace
}  // namespace server
