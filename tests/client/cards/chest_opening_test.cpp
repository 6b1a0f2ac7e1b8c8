/*
 * Drives the chest screen through its reveals, tap by tap, on top of the deck page. ShowReward
 * starts a sequence, AwaitStep waits for the prompt, and Next taps and waits for the following
 * one, returning the seconds it took. The tests cover the order and totals of rewards, hurrying by
 * early taps, empty or interrupted sequences, and the notice of retired cards that leads into the
 * same screen.
 */
#include "client/cards/deck_page.h"
#include "client/screens/cards/card_utils.h"
#include "client/screens/cards/retired_cards_notice.h"
#include "client/screens/chests/chest_rewards_screen.h"

namespace Kalvon::ZarnVorda {
namespace {

class ChestOpening : public DeckPage {
 protected:
  static ZarnChestRewardsUI& Screen() { return *ZarnChestRewardsUI::Instance(); }

  // Answers with the seconds until the next tap is asked for.
  double AwaitStep() {
    const double start = engine::Time().realTime;
    // The prompt has to go before it is awaited, or the one of the previous step would end the
    // wait at once.
    game.Play("gone m_screenInfo\nuntil m_screenInfo");
    return engine::Time().realTime - start;
  }
  void Touch() { game.TapAt({100, 100}); }
  double Next() {
    Touch();
    return AwaitStep();
  }
  std::string Settled(const char* label) {
    game.Wait(2);
    return game.Find(label).Get<Text>()->text;
  }
  void Receive(const SDK::ItemCollection& rewards) {
    // The action is detached, so it holds its own copy of the rewards, and the wait below gives it
    // time to finish.
    base::Detach(game.User().ExecuteUserAction(
        [=](auto& data) { SDK::PersistentDataTools::AddItemsToInventory(data, rewards); }));
    game.Wait(0.1);
  }

  const SDK::ItemCollection coins{std::vector<SDK::Item>{{"currency", "CM", 10}}};
};

TEST_F(ChestOpening, RewardsAreOrderedByKindRarityAndAmount) {
  const SDK::Item epic{"card", kThrace, 1}, many{"card", kFinch, 5}, few{"card", kCragmoor, 2}, unknown{"card", "x", 3};
  const SDK::Item chest{"chest", "gold", 1}, gems{"currency", "LG", 1}, gold{"currency", "CM", 9};
  // Currencies come first, then cards by rarity and amount, then the chest. Thrace's single copy
  // follows Finch's five because rarity counts before amount. The unknown id is placed by its
  // amount, 3 between 2 and 5.
  EXPECT_EQ(CardsUtils::GetSortedRewards({chest, epic, many, gems, unknown, few, gold}),
            (std::vector{gold, gems, few, unknown, many, epic, chest}));
}

// The cards are defenders, of the half that the deck page does not show.
TEST_F(ChestOpening, CountsToTheSameTotalsWhetherOrNotTheProfileHasTheRewardsYet) {
  for (const bool applied : {false, true}) {
    const SDK::ItemCollection rewards(std::vector<SDK::Item>{{"card", "c910039", 1},
                                                             {"card", "c910021", 1},
                                                             {"currency", "CM", 10},
                                                             {"card", "c910021", 2},
                                                             {"currency", "CM", 20}});
    // Called while the profile still holds the old amounts, before Receive can change them.
    Screen().ShowIdle("gold");
    if (applied) {
      Receive(rewards);
      Give("c910039", -1);  // as the server counts it: the first copy is the card itself
    }
    Screen().ShowReward(rewards, "gold");
    AwaitStep();
    // Entries of the same item are merged: 500 + 10 + 20 coins make 530, and below, 1 + 2 copies
    // join the one already there to make 4.
    EXPECT_EQ(Settled("m_currencyAmountLabel/_label"), "530");
    Next();
    EXPECT_EQ(Settled("m_cardsBar/Copies"), "4 /4");
    EXPECT_FALSE(game.Sees("m_newCardIcon"));
    // The badge goes by the profile, which has the new copies only if they were applied.
    EXPECT_EQ(game.Sees("m_upgradeBadge"), applied);
    Next();
    EXPECT_EQ(Settled("m_remainingLabel"), "0");
    EXPECT_TRUE(game.Sees("m_newCardIcon"));
    EXPECT_EQ(Settled("m_cardsBar/Copies"), "0 /1");
    Next();
    EXPECT_EQ(game.Find("m_finalRewards").ChildCount(), 3);
    Touch();
    game.Wait(1);
    EXPECT_FALSE(Screen().IsBeingShown());
  }
}

TEST_F(ChestOpening, TheThirdEarlyTapHurriesThisChestOnly) {
  const SDK::ItemCollection rewards(std::vector<SDK::Item>{{"currency", "CM", 1}, {"currency", "LG", 1}});
  // The round with three taps comes first, so the one with two shows that the hurry does not carry
  // over to the next chest.
  for (const int earlyTaps : {3, 2}) {
    Screen().ShowReward(rewards, "silver");
    for (int tap = 0; tap < earlyTaps; ++tap) Touch();
    AwaitStep();
    EXPECT_EQ(Next() < 0.6, earlyTaps == 3);
    Screen().Close();
  }
}

TEST_F(ChestOpening, NeverLeavesThePlayerStuck) {
  Screen().ShowIdle("gold");
  Screen().ShowReward({}, "gold");
  EXPECT_FALSE(Screen().IsBeingShown());
  EXPECT_EQ(game.TakeErrors().size(), 1u);

  // No model arrives, a second reward breaks into the first, and neither is a card or a currency.
  game.HoldLoads(true);
  Screen().ShowReward(coins, "champion");
  Screen().ShowReward(SDK::ItemCollection(std::vector<SDK::Item>{{"chest", "gold", 1}}), "score");
  int closed = 0;
  // The first close starts another sequence from within the handler, so two have to be tapped
  // through, and only the second close is counted.
  Screen().OnClose = [&] {
    Screen().ShowReward(coins, "");
    Screen().OnClose = [&] { ++closed; };
  };
  for (int sequence = 0; sequence < 2; ++sequence) {
    AwaitStep();
    Next();
    game.PressKey(engine::Key::Escape);
  }
  game.Wait(1);
  EXPECT_EQ(closed, 1);
  EXPECT_FALSE(Screen().IsBeingShown());
}

TEST_F(ChestOpening, FollowsTheLastOfTheRetiredCards) {
  const auto notice = [](const char* cards) {
    // Doubled braces stand for single ones in fmt. The type " Currency", with its space and
    // capital, must still be read as a currency.
    return SDK::DeprecatedCardNotification(base::DeserializeDictionary(fmt::format(
        R"({{"_id": "1", "payload": {{"deprecatedCardsFound": [{}], "rewardsGiven": [{{"itemType": " Currency", "itemId": "LG", "quantity": 7}}],
            "deckModifications": [{{"deckId": 2, "originalCard": "c910004", "replacementCard": "c910001"}}]}}}})",
        cards)));
  };
  SunsetCardsItemsUI::Instance()->Show(
      notice(R"({"name": "c910003", "level": 1, "copies": 1}, {"name": "c910004", "level": 1, "copies": 0})"));
  // The change in deck 2 belongs to c910004, which is shown only after a tap; c910003 comes first
  // and has none.
  EXPECT_FALSE(game.Shows("Deck 2"));
  Touch();
  EXPECT_TRUE(game.Shows("Deck 2"));
  Next();
  EXPECT_TRUE(game.Shows("Your gems"));
  Screen().Close();

  SunsetCardsItemsUI::Instance()->Show(notice(""));
  // With no cards to show, a single tap leads straight to the rewards.
  Touch();
  EXPECT_TRUE(Screen().IsBeingShown());
  EXPECT_FALSE(SunsetCardsItemsUI::Instance()->IsBeingShown());
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
