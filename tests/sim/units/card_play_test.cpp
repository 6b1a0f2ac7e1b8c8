/*
 * Follows a card from a player's hand to units on the field. A command is checked and queued as an
 * action, which after a short wait either plays the card, taking its energy and moving the hand
 * on, or is canceled. The scene used here runs whole ticks and collects what the players are told,
 * so the tests can compare the sequence of messages. Others call the card, the energy refill or
 * the hand directly, without the queue.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "support/log_lines.h"
#include "support/match_input.h"
#include "support/match_scene.h"

namespace Kalvon::ZarnVorda {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// The first eight cards make up sub-deck 0 and the last eight sub-deck 1. The level is part of the
// name, so "c910021" at level 3 is "c910021_3".
MatchScene::Deck StarterDeck(int level) {
  MatchScene::Deck deck;
  for (const char* card : {"c910021", "c910022", "c910025", "c910026", "c910031", "c910032", "c910036", "c910037",
                           "c910001", "c910005", "c910006", "c910009", "c910010", "c910015", "c910016", "c910017"}) {
    deck.push_back(fmt::format("{}_{}", card, level));
  }
  return deck;
}

// Before a snap at the middle of the field; each player holds the cards of his side.
class CardMatch : public MatchScene {
 public:
  explicit CardMatch(int level = 1) : MatchScene(StarterDeck(level)) {
    SetPhase(GamePhase::PreSnap);
    Game().phaseTimer.time = 100;
    Game().UpdateDeploymentAreas(f);
    Game().SetCanPlayCards(f, true);
    // Player 0 gets the second sub-deck, whose cards may be played from his side.
    User(0).SetActiveSubDeck(f, 1);
    // With the bars standing still, energy changes only through cards, so the tests can expect
    // exact values.
    f.PauseAllManaBars();
    for (int i = 0; i < 2; ++i) User(i).manaBar.value = 10;
  }

  // The method hides the type of the same name inside this class, hence the qualified return type.
  ZarnVorda::User& User(int player) { return f.GetUser(player); }
  CardsHand& Hand(int player) { return *f.Get(User(player).cardsHand); }

  template <class C>
  void Send(int player, const C& command) {
    // The command travels in the input of a single tick, so two calls are two ticks.
    Simulate(CommandOf(player, command));
  }
  void Drop(int player, std::uint8_t handIndex, FPVector2 position = {}) {
    Send(player, PlayCardCommand{handIndex, position});
  }
  void Seconds(int seconds) {
    // A second is 16 ticks.
    for (int i = 0; i < seconds * 16; ++i) Simulate({});
  }

  std::vector<ZarnUnit*> Units() {
    std::vector<ZarnUnit*> units;
    // Each unit is put in front, which turns the order of the pool round: the unit played first is
    // at index 0, as the tests expect.
    for (ZarnUnit& unit : f.All<ZarnUnit>()) units.insert(units.begin(), &unit);
    return units;
  }

  std::vector<std::string> plays;  // what the players were told of their cards

 private:
  void Simulate(const InputSet& inputs) {
    f.Simulate(inputs);
    // Collected after each tick, so the list covers many ticks in the order the messages came.
    for (const EventPlayCard* event : Events<EventPlayCard>()) plays.emplace_back(base::NameOf(event->type));
  }
};

TEST(CardPlay, TurnsACardIntoAUnitThatLands) {
  CardMatch match(3);
  const CardData* card = match.Hand(0).GetCardAtIndex(1);
  // The card at the head of the queue, which should take the free place in the hand.
  const CardData* next = match.Hand(0).nextCards[0].Get();
  match.Send(0, SelectCardCommand{1});
  EXPECT_EQ(match.Hand(0).GetSelectedCard(), card);

  match.Drop(0, 1, {1, -3});
  // One tick after the drop the card is only queued; there is no unit yet, but the selection is
  // gone already.
  EXPECT_THAT(match.Units(), IsEmpty());
  EXPECT_FALSE(match.Hand(0).IsValidSelectedCard());

  match.Seconds(1);
  EXPECT_THAT(match.plays, ElementsAre("Queue", "Play"));
  EXPECT_EQ(match.User(0).manaBar.value, FP(10 - card->manaCost));
  EXPECT_EQ(match.Hand(0).GetCardAtIndex(1), next);
  // The played card goes to the end of the four that wait, so it comes round again.
  EXPECT_EQ(match.Hand(0).nextCards[3].Get(), card);

  ASSERT_EQ(match.Units().size(), 1u);
  const ZarnUnit& unit = *match.Units()[0];
  EXPECT_TRUE(unit.deployed);
  EXPECT_EQ(unit.team, match.f.GetTeam(0).Ref());
  EXPECT_EQ(unit.GetAttributes()->Level(), 3);
  // 120 at level 1 and 29 for each level above it: 178 at level 3.
  EXPECT_EQ(unit.GetMutableAttributeValue(UnitAttributeEnum::StrengthSkill), FP(120 + 2 * 29));
  EXPECT_EQ(match.Game().GetTeamGameData(unit.team).membersSpentMana[0], FP(card->manaCost));
}

TEST(CardPlay, PutsAllUnitsOfACardOnTheFieldAtOnce) {
  CardMatch match;
  const auto& twins = *AssetDatabase::Find<ZarnCardAsset>("c910023_2");
  match.SetPhase(GamePhase::PlayResolution);
  // Played directly, so neither hand, queue nor energy has a say.
  twins.Play(match.f, match.f.GetTeam(1).Ref(), match.User(1), {1, 2});
  twins.Play(match.f, match.f.GetTeam(1).Ref(), match.User(1), {});

  ASSERT_EQ(match.Units().size(), 4u);
  const ZarnUnit& left = *match.Units()[0];
  const ZarnUnit& right = *match.Units()[1];
  // The two stand 0.6 to either side of the chosen place: at x = 1 that is 0.4 and 1.6.
  EXPECT_EQ(left.GetXZPosition(), (FPVector2{FP(1) - FP(6) / 10, 2}));
  EXPECT_EQ(right.GetXZPosition(), (FPVector2{FP(1) + FP(6) / 10, 2}));
  EXPECT_EQ(right.cardEntityIndex, 1);
  // Units of one card share their number in the order of play; the next card gets the number after
  // it.
  EXPECT_EQ(left.orderPlayed, right.orderPlayed);
  EXPECT_EQ(match.Units()[2]->orderPlayed, left.orderPlayed + 1);
  EXPECT_FALSE(left.deployed);  // during a play a unit is in the air for a moment, below a clock
  EXPECT_EQ(match.Events<EventShowDeploymentClock>().size(), 4u);
}

TEST(CardPlay, NotesThePriceOfTwinsOnceForTheRefund) {
  CardMatch match;
  const auto& twins = *AssetDatabase::Find<ZarnCardAsset>("c910007_1");
  twins.Play(match.f, match.f.GetTeam(0).Ref(), match.User(0), {0, -2});
  ASSERT_EQ(match.Units().size(), 2u);
  // Two units came from one card. If each noted the price, a refund would pay it twice.
  EXPECT_EQ(match.Game().GetTeamGameData(match.f.GetTeam(0).Ref()).membersSpentMana[0], twins.manaCost);
}

TEST(CardPlay, DealsNoCardThatDoesNotExist) {
  MatchScene::Deck deck = StarterDeck(1);
  deck[0] = "nobody_1";
  MatchScene scene(deck);
  const CardsHand& hand = *scene.f.Get(scene.f.GetUser(0).subDecks[0]);
  for (int i = 0; i < 4; ++i) EXPECT_TRUE(hand.GetCardAtIndex(i)) << i;
  // One of the eight cards is unknown and left out: four of the remaining seven are in the hand
  // and three wait.
  EXPECT_EQ(hand.nextCardsCount, 3);
}

TEST(CardPlay, FillsTheFieldAndNoMore) {
  CardMatch match;
  const ZarnCardAsset& card = MatchAssets::CardOf(ZarnPosition::OLine);
  // One card more than there is room for; the last must pass without a unit.
  for (int i = 0; i < ZarnUnit::MaxCount + 1; ++i) {
    card.Play(match.f, match.f.GetTeam(i % 2).Ref(), match.User(i % 2), {});
  }
  EXPECT_EQ(match.Units().size(), static_cast<std::size_t>(ZarnUnit::MaxCount));
}

// Whatever a player sends, he reaches nothing but his own cards and his own side.
TEST(CardPlay, RefusesWhatAPlayerMayNotDo) {
  // The expected messages and units are those after the act and one more second, so that waiting
  // cards have been decided as well.
  struct Case {
    const char* what;
    std::function<void(CardMatch&)> act;
    std::vector<std::string> plays;
    std::size_t units;
  };
  const Case cases[] = {
      {"a place that is no hand", [](CardMatch& match) { match.Drop(0, 4); }, {}, 0},
      {"a place far behind the hand", [](CardMatch& match) { match.Drop(0, 254); }, {}, 0},
      {"no energy",
       [](CardMatch& match) {
         match.User(0).manaBar.value = 1;
         match.Drop(0, 0);
       },
       {"Invalid"},
       0},
      {"energy for one of two cards",
       [](CardMatch& match) {
         // Four is enough for one card. The second is refused while the first still waits, so
         // energy promised to a waiting card no longer counts as free.
         match.User(0).manaBar.value = 4;
         match.Drop(0, 0);
         match.Drop(0, 1);
       },
       {"Queue", "Invalid", "Play"},
       1},
      {"the same card twice",
       [](CardMatch& match) {
         // The card stays in the hand until it is played, so both drops are accepted. When the
         // second has its turn the card is gone, and it is canceled.
         match.Drop(0, 0);
         match.Drop(0, 0);
       },
       {"Queue", "Queue", "Play", "Canceled"},
       1},
      {"a card of the other side",
       [](CardMatch& match) {
         // The sub-deck can be switched, but the side is checked when the card is to be played: it
         // is queued and then canceled.
         match.User(0).SetActiveSubDeck(match.f, 0);
         match.Drop(0, 0);
       },
       {"Queue", "Canceled"},
       0},
      {"a full team",
       [](CardMatch& match) {
         // The limit on units also counts only at the moment of playing, hence "Queue" before
         // "Canceled".
         match.f.GetDebugConfig()->fields.maxUnitsPerTeam = 0;
         match.Drop(0, 0);
       },
       {"Queue", "Canceled"},
       0},
      {"more cards than can wait",
       [](CardMatch& match) {
         // With this much energy, only the lack of a free action can be the reason for the
         // refusal.
         match.User(0).manaBar.value = 100;
         // The long delay keeps these actions waiting through the whole test, so none frees its
         // place or sends a message.
         for (int i = 0; i < PlayCardAction::MaxCount; ++i) match.f.Create<PlayCardAction>()->delay = 100;
         for (PlayCardAction& action : match.f.All<PlayCardAction>()) action.card = match.Hand(1).GetCardAtIndex(0);
         match.Drop(0, 0);
       },
       {"Invalid"},
       0},
  };
  for (const Case& refused : cases) {
    SCOPED_TRACE(refused.what);
    CardMatch match;
    refused.act(match);
    match.Seconds(1);
    EXPECT_EQ(match.plays, refused.plays);
    EXPECT_EQ(match.Units().size(), refused.units);
  }

  CardMatch match;
  match.Drop(1, 0, {-100, -100});  // deep in the other half
  // Looked at one tick after the drop, while the action still waits and shows the position it was
  // given.
  const PlayCardAction& dropped = *match.f.All<PlayCardAction>().begin();
  EXPECT_EQ(dropped.user, match.User(1).Ref());
  // The place is the middle of a cell: -6 + 0.5 = -5.5 across and 0.5 along the field.
  EXPECT_EQ(dropped.position, (FPVector2{FP(-6) + FP_0_50, FP_0_50}));  // the nearest cell of his own
}

TEST(CardPlay, WaitsForMissingEnergy) {
  CardMatch match;
  const FP cost = match.Hand(0).GetCardAtIndex(0)->manaCost;
  // Half a point short is accepted and waits, unlike the bar of 1 above, which is refused at once.
  match.User(0).manaBar.value = cost - FP_0_50;
  match.Drop(0, 0);
  match.Seconds(3);
  EXPECT_THAT(match.plays, ElementsAre("Queue"));

  match.f.ResumeAllManaBars();
  match.Seconds(3);
  EXPECT_THAT(match.plays, ElementsAre("Queue", "Play"));
  // The price is taken only when it is there, so the bar never ends below zero.
  EXPECT_GE(match.User(0).manaBar.value, FP(0));
}

TEST(Energy, RefillsUpToTheMaximum) {
  CardMatch match;
  ManaBar& bar = match.User(0).manaBar;
  const ManaBehavior& refill = *bar.behavior;
  match.f.Globals().manaRegeneration = 5;  // half a point per second
  bar.value = 8;
  // One point at half a point per second takes two seconds.
  EXPECT_EQ(refill.TimeToReach(match.f, bar, 9), FP(2));

  refill.UpdateMana(bar, match.f);
  EXPECT_EQ(bar.value, FP(8));  // paused
  bar.Resume();
  for (int i = 0; i < 16; ++i) refill.UpdateMana(bar, match.f);
  // Half a point per second is 1/32 per tick, 2048 in raw steps of 1/65536. Sixteen ticks give
  // 32768, which is 0.5.
  EXPECT_EQ(bar.value, FP(8) + FP::FromRaw(16 * 2048));
  // The smallest step below the maximum: a full tick's refill would go past 10 and must be cut off
  // there.
  bar.value = FP(10) - FP::FromRaw(1);
  refill.UpdateMana(bar, match.f);
  EXPECT_EQ(bar.value, FP(10));

  bar.value = 0;
  // Unlimited energy fills the bar in one update, whatever the rate.
  match.f.Globals().unlimitedEnergy = true;
  refill.UpdateMana(bar, match.f);
  EXPECT_EQ(bar.value, FP(10));
}

TEST(CardsHand, TakesTurnsWithTheQueue) {
  MatchScene scene;
  std::vector<AssetRef<CardData>> deck;
  // Only the numbers 1 to 16 matter here; no assets stand behind them.
  for (int i = 1; i <= 16; ++i) deck.push_back({i});
  auto ids = [](std::span<const AssetRef<CardData>> cards) {
    std::vector<int> numbers;
    for (AssetRef<CardData> card : cards) numbers.push_back(card.id);
    return numbers;
  };

  CardsHand& hand = *scene.f.Create<CardsHand>();
  // Takes eight cards from index 8, four of them into the hand, without shuffling.
  hand.Init(scene.f, deck, 8, 8, 4, false);
  EXPECT_THAT(ids(hand.cards), ElementsAre(9, 10, 11, 12));
  // The place goes through 13, 14, 15 and 16 and is back at 9 with the fifth play; the queue is
  // then in its first order too.
  for (int i = 0; i < 5; ++i) hand.PlayCardAtIndex(0);
  EXPECT_THAT(ids(hand.cards), ElementsAre(9, 10, 11, 12));
  EXPECT_THAT(ids({hand.nextCards.begin(), hand.nextCardsCount}), ElementsAre(13, 14, 15, 16));

  // Decks come from the other player's device.
  hand.Init(scene.f, deck, 0, 3, 4, false);
  // With three cards for a hand of four nothing waits, so the played card has to stay where it is.
  hand.PlayCardAtIndex(0);
  EXPECT_THAT(ids({hand.cards.begin(), hand.cardsCount}), ElementsAre(1, 2, 3));
  EXPECT_EQ(hand.nextCardsCount, 0);
  hand.Init(scene.f, deck, 0, 16, 9, false);
  // Sixteen cards and a hand of nine are more than there is room for; twelve are kept.
  EXPECT_EQ(hand.cardsCount + hand.nextCardsCount, 12);

  hand.Init(scene.f, deck, 0, 8, 4, true);
  std::vector<int> shuffled = ids(hand.cards);
  for (int id : ids({hand.nextCards.begin(), hand.nextCardsCount})) shuffled.push_back(id);
  // The order must differ from the deck's, and the next line makes sure that no card was lost or
  // doubled.
  EXPECT_THAT(shuffled, testing::Not(ElementsAre(1, 2, 3, 4, 5, 6, 7, 8)));
  EXPECT_THAT(shuffled, testing::UnorderedElementsAre(1, 2, 3, 4, 5, 6, 7, 8));
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
