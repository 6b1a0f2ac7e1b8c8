// What the player has done on the deck page, as a restart and the next match find it.

#include "client/app/core/app_core.h"
#include "client/cards/deck_page.h"
#include "client/match/hud/card_hand.h"
#include "client/match/hud/status_bar.h"
#include "client/match/stage/quantum_helper.h"
#include "client/screens/cards/card_info_popup.h"
#include "client/screens/cards/card_stat_rows.h"
#include "game/match/kalvon_game_match.h"
#include "platform/engine/draw/camera.h"
#include "platform/simulation/float_conversion.h"
#include "sim/host/card_template.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {
namespace {

// Carries the deck page on into a match. StatsInPopup reads the numbers that the player sees,
// while Dealt and Field read the simulation's current frame, so AwaitFirstSnap has to succeed
// before those two are used.
class NextMatch : public DeckPage {
 protected:
  using Stats = std::map<UnitAttributeEnum, int>;

  // AwaitFirstSnap changes these attributes, which are static and outlive the test. Without the
  // reset the next test in the same process would start with them.
  ~NextMatch() override { UnityDebugConfig::attributes = UnityDebugConfig::Shipped(); }

  // Leaves the popup closed but the card selected, so a caller can tap m_infoButton again without
  // another TapCard. std::stoi throws if a row does not begin with a number.
  Stats StatsInPopup(const std::string& id) {
    TapCard(id);
    game.Play("tap m_infoButton\nwait 1");
    Stats stats;
    for (const auto* row : ZarnCardInfoPopUp::Instance()->GetObject().GetAllBelow<ZarnCardStatUIItem>(false)) {
      stats[row->GetUnitAttribute()] = std::stoi(row->StatData().statValue);
    }
    game.Play("tap CloseButton\nwait 0.5");
    return stats;
  }

  void Restart() {
    game.Restart();
    game.Play("tap tab_button_deck\nwait 0.6");
  }

  void AwaitFirstSnap() {
    // Set before the match begins, so that the local player starts on offense. OffenseHand and the
    // team check in Field depend on it.
    UnityDebugConfig::attributes.fields.possessionStart = PossessionStart::Offense;
    game.Do("playmatch localTraining");
    ASSERT_TRUE(game.WaitUntil(
        [] {
          // The game data may still be null while the match loads, so it is tested first on every
          // poll.
          ZarnGameData* data = QuantumHelper::GameData();
          return data && data->OnSnap() && data->CanPlayCards() && data->currentState.gamePhase == GamePhase::PreSnap;
        },
        90));
  }

  static User& Me() { return *QuantumHelper::GetLocalQuantumUser(); }
  static CardsHand& OffenseHand() { return *QuantumHelper::CurrentFrame()->Get(Me().subDecks[1]); }
  static std::string NameOf(AssetRef<CardData> card) { return card->cardTemplate->CardName(); }

  // Cards in hand come first and the waiting ones after them. An index below cardsCount therefore
  // means that the card can be played now.
  static CardIds Dealt() {
    const CardsHand& hand = OffenseHand();
    CardIds ids;
    for (int i = 0; i < hand.cardsCount; ++i) ids.push_back(NameOf(hand.cards[i]));
    for (int i = 0; i < hand.nextCardsCount; ++i) ids.push_back(NameOf(hand.nextCards[i]));
    return ids;
  }

  // The hand is turned over until it holds the card, which is then dragged to the field.
  const ZarnUnit* Field(const std::string& id) {
    // Worked out anew at each call, because every played card shifts the others. The card must be
    // among those dealt, since the loop below ends only when it has come into the hand.
    const auto place = [&] {
      const CardIds dealt = Dealt();
      return std::ranges::find(dealt, id) - dealt.begin();
    };
    while (place() >= OffenseHand().cardsCount) OffenseHand().PlayCardAtIndex(0);
    // Filled after the hand has been turned over, so that the cost of the card does not stand in
    // the way of the drag.
    Me().manaBar.value = 10;
    game.Wait(0.6);
    Object& card = ZarnMatchStatusUI::Instance()->CardSelectorUI()->CardAt(place())->GetObject();
    game.Drag(game.PixelsOf(card), Vec2(engine::MainCamera()->WorldToScreen({1, 0, -5})));

    // Stays null if the unit does not appear before the wait ends, and the caller has to check for
    // that. The frame is fetched again on each poll because the simulation moves on meanwhile.
    const ZarnUnit* fielded = nullptr;
    game.WaitUntil([&] {
      for (const ZarnUnit& unit : QuantumHelper::CurrentFrame()->All<ZarnUnit>()) {
        if (unit.HasId(id, true) && QuantumHelper::GameData()->IsOffenseTeam(&unit)) fielded = &unit;
      }
      return fielded != nullptr;
    });
    return fielded;
  }
};

TEST_F(NextMatch, DealsTheSwappedCardAndPlaysWithTheUpgradedNumbersAlsoAfterARestart) {
  TapCard(kSwiftwater);
  game.Tap("m_useButton");
  TapCard(kCragmoor);
  // Taken after the swap and before the upgrade, so the two sets of numbers differ by the upgrade
  // alone.
  const Stats before = StatsInPopup(kFinch);
  game.Play(
      "tap m_infoButton\ntap m_upgradeButton\ntap m_upgradeAnimationSkipButton\ntap m_closeUpgradeButton\nwait 3");
  const Stats shown = StatsInPopup(kFinch);
  // Makes sure that the upgrade took effect. Otherwise the comparisons after the restart and in
  // the match would hold for the old numbers too.
  ASSERT_GT(shown.at(UnitAttributeEnum::Stamina), before.at(UnitAttributeEnum::Stamina));
  const CardIds deck = IdsOf(Page().DeckCards());
  ASSERT_EQ(std::ranges::count(deck, kSwiftwater), 1);

  ASSERT_NO_FATAL_FAILURE(Restart());
  EXPECT_EQ(IdsOf(Page().DeckCards()), deck);
  EXPECT_EQ(StatsInPopup(kFinch), shown);
  EXPECT_EQ(game.Coins(), 450);
  EXPECT_TRUE(game.Shows("30 / 250"));  // the experience

  // A failed ASSERT inside a helper leaves only that helper. The wrapper ends the test as well,
  // before Dealt reads a match that has not begun.
  ASSERT_NO_FATAL_FAILURE(AwaitFirstSnap());
  // The order of dealing is free, but the cards must be the same ones in the same numbers. It also
  // guarantees that Field will find its card.
  ASSERT_TRUE(std::ranges::is_permutation(Dealt(), deck)) << testing::PrintToString(Dealt());
  const ZarnUnit* finch = Field(kFinch);
  ASSERT_NE(finch, nullptr);
  for (const auto& [attribute, value] : shown) {
    // The popup shows speed at ten times the simulation's value, so a simulated 4.82 becomes 48.2
    // and agrees with a shown 48. The tolerance of 0.5 allows for the whole numbers in the popup.
    const int scale = attribute == UnitAttributeEnum::Speed ? 10 : 1;
    EXPECT_NEAR(ToFloat(finch->GetMutableAttributeValue(attribute)) * scale, value, 0.5) << base::NameOf(attribute);
  }
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
