/*
 * Drives the deck page by taps, key presses and server refreshes, and checks which cards lie in
 * the deck, which are owned and which are still to be found. A swap takes three taps in a fixed
 * order: an owned card, m_useButton to enter switch mode, then the deck card that gives up its
 * place. Most checks compare lists of card ids taken before and after, so the position of a card
 * counts as well as its presence. The last test turns to the sort orders, first through the
 * comparison itself and then through the button.
 */
#include "client/cards/deck_page.h"
#include "client/screens/cards/card_sort.h"
#include "client/screens/cards/card_utils.h"
#include "client/screens/progress/level_up_window.h"

namespace Kalvon::ZarnVorda {
namespace {

TEST_F(DeckPage, ASwappedCardKeepsItsSlotOnTheServer) {
  // Read before the swap, since the card has left the deck afterwards and could no longer be
  // looked up there.
  const int slot = SlotOf(kCragmoor);
  EXPECT_TRUE(game.Shows("Found 13/20"));
  TapCard(kSwiftwater);
  game.Tap("m_useButton");
  TapCard(kCragmoor);
  EXPECT_FALSE(Page().IsInSwitchMode());
  EXPECT_EQ(std::ranges::count(IdsOf(Page().OwnedCards()), kCragmoor), 1);
  // 23 / 8 is 2.875, which is shown rounded to one decimal.
  EXPECT_TRUE(game.Shows("2.9"));  // 23 energy in eight cards

  // Asks for the profile again, so that the slot below is checked against the server's answer and
  // not just against what the page drew after the taps.
  base::Detach(game.User().RefreshProfileAsync());
  game.Wait(1);
  EXPECT_EQ(SlotOf(kSwiftwater), slot);
}

TEST_F(DeckPage, NoOtherCardThanTheChosenOneGetsIntoTheDeck) {
  const CardIds before = IdsOf(Page().DeckCards());
  // Each of these has to end switch mode without a swap. The last one changes the collection
  // itself: the new card sorts in front, so a floating card remembered by its index alone would
  // now be a different one.
  const std::function<void()> interruptions[] = {
      [&] { game.PressKey(engine::Key::Escape); }, [&] { game.TryTap("m_switchCardContainer/Hint"); },
      [&] { Give("c910003", 1); },  // a quarterback, who is sorted before the floating card
  };
  for (const auto& interrupt : interruptions) {
    TapCard(kSwiftwater);
    game.Tap("m_useButton");
    // Without this a round that never entered switch mode would pass, because nothing could change
    // then.
    ASSERT_TRUE(Page().IsInSwitchMode());
    interrupt();
    EXPECT_FALSE(Page().IsInSwitchMode());
    TapCard(kCragmoor);
    EXPECT_EQ(IdsOf(Page().DeckCards()), before);
  }
}

TEST_F(DeckPage, ARefusedCardChangesNoCell) {
  const CardIds before = IdsOf(Page().DeckCards());
  // Removes the listeners that would carry out the swap. The page asks as usual but nobody acts,
  // and no cell may show the new card on its own account.
  Page().SetDeckSlotEvent.Clear();
  TapCard(kSwiftwater);
  game.Tap("m_useButton");
  TapCard(kCragmoor);
  EXPECT_EQ(IdsOf(Page().DeckCards()), before);
}

TEST_F(DeckPage, AWonCardLeavesThoseToBeFoundAndUnchangedDataBuildsNothing) {
  int builds = 0;
  const base::Subscription counting = Page().OnUpdateCollectionCardsComplete.Add([&] { ++builds; });
  // The data is the same as before, so the page must not rebuild its cells. The count then goes to
  // exactly 1 with the won card.
  Page().UpdateContent();
  EXPECT_EQ(builds, 0);
  EXPECT_EQ(std::ranges::count(IdsOf(Page().CardsToBeFound()), kThrace), 1);

  Give(kThrace, 1);
  EXPECT_EQ(builds, 1);
  EXPECT_EQ(std::ranges::count(IdsOf(Page().CardsToBeFound()), kThrace), 0);
  EXPECT_EQ(std::ranges::count(IdsOf(Page().OwnedCards()), kThrace), 1);
  EXPECT_TRUE(game.Shows("Found 14/20"));
}

TEST_F(DeckPage, TabsChooseDeckAndHalfButALockedDeckWaitsForItsLevel) {
  game.Tap("Deck2");
  game.Tap("Defense");
  EXPECT_EQ(IdsOf(Page().DeckCards()).front(), "c910023");
  game.Play("tap Deck3/Locked\nuntil \"Opens at level 5\"");
  // Deck indices start at 0: Deck2 is index 1, and the tap on the locked Deck3 has not moved the
  // choice to 2.
  EXPECT_EQ(game.User().CurrentDeck().DeckIndex(), 1);

  base::Detach(game.User().ExecuteUserAction([](auto& data) { SDK::PersistentDataTools::AddExperience(data, 300); }));
  game.Wait(0.1);
  // Raised by hand in place of the level-up window, which otherwise tells that its animation is
  // over. The lock is expected to go after that.
  ZarnLevelUpNotificationWindow::OnAnimationComplete.Raise();
  game.Play("gone Deck3/Lock\ntap Deck3");
  EXPECT_EQ(game.User().CurrentDeck().DeckIndex(), 2);
}

TEST_F(DeckPage, EachSortPutsTheRightCardFirst) {
  const auto card = [&](const char* id) -> auto& { return *CardsUtils::GetOwnedOrLowest(id); };
  // Each row holds a sort, the card that must come first and the one that must come after it. A
  // negative result of CompareCards means that the first argument is in front.
  const std::tuple<ECardSort, const char*, const char*> kOrders[] = {
      {ECardSort::Name, kBrightwell, kFinch},       {ECardSort::Rarity, kThrace, kSwiftwater},
      {ECardSort::RarityDesc, kFinch, kSwiftwater}, {ECardSort::EnergyCost, kFinch, kCragmoor},
      {ECardSort::Level, kAshdown, kFinch},         {ECardSort::Stadium, kFinch, kThrace},
      {ECardSort::Position, kFinch, kAshdown},
  };
  for (const auto& [sort, first, second] : kOrders) {
    EXPECT_LT(CardSortUI::CompareCards(sort, card(first), card(second)), 0) << base::NameOf(sort);
  }

  const CardIds byPosition = IdsOf(Page().OwnedCards());
  // Five presses lead from the position order to the energy order, and the sixth brings the first
  // order back. Cards of equal cost may stand in either order for is_sorted.
  for (int press = 1; press <= 5; ++press) game.Tap("SortButton");
  const auto cost = [&](const std::string& id) { return card(id.c_str()).ManaCost(); };
  EXPECT_TRUE(std::ranges::is_sorted(IdsOf(Page().OwnedCards()), {}, cost));
  game.Tap("SortButton");
  EXPECT_EQ(IdsOf(Page().OwnedCards()), byPosition);
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
