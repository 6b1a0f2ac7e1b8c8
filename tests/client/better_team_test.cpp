// Plays better_team.txt, and holds what the player has seen against the match, the server and another start.

#include <gmock/gmock.h>

#include "client/cards/deck_page.h"
#include "client/match/hud/card_hand.h"
#include "client/match/hud/status_bar.h"
#include "client/match/stage/quantum_helper.h"
#include "client/screens/cards/card_info_popup.h"
#include "client/screens/cards/card_stat_rows.h"
#include "game/match/kalvon_game_match.h"
#include "platform/base/file.h"
#include "platform/engine/draw/camera.h"
#include "platform/simulation/float_conversion.h"
#include "sim/host/card_template.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {
namespace {

// Plays a scripted story chapter by chapter and, in between, compares what the screens showed with
// the match, the balances and a restarted game. The constructor sets the debug attributes and
// edits the profile before it starts the game. PlayUntil then moves m_played forward through the
// text, so chapters have to be asked for in the order they are written. StatsInPopup reads the
// open card popup, while the helpers for the match read the current simulation frame and need a
// running match.
class BetterTeam : public testing::Test {
 protected:
  using Stats = std::map<UnitAttributeEnum, int>;

  BetterTeam() {
    UnityDebugConfig::attributes.fields.possessionStart = PossessionStart::Offense;
    game.EditData("profiles/established_player.json", [](base::Value& profile) {
      base::Value(profile["chestSlots"]["statChest"]["chests"]["1"]["CustomData"]).Set("points", 3);
    });
    game.Start();
  }
  // The attributes are static and outlive the test, so they are put back for tests that run later
  // in the same process.
  ~BetterTeam() override { UnityDebugConfig::attributes = UnityDebugConfig::Shipped(); }

  void PlayUntil(const std::string& chapter) {
    // The search starts at m_played, so a chapter already passed is not found and throws. An empty
    // name plays the rest of the story.
    const std::size_t end = chapter.empty() ? m_story.size() : m_story.find("# == " + chapter, m_played);
    if (end == m_story.npos) throw std::logic_error("There is no chapter " + chapter);
    game.Play(m_story.substr(m_played, end - m_played));
    m_played = end;
  }

  std::pair<int, int> Money() const { return {game.Coins(), game.Gems()}; }

  static Stats StatsInPopup() {
    Stats stats;
    for (const auto* row : ZarnCardInfoPopUp::Instance()->GetObject().GetAllBelow<ZarnCardStatUIItem>(false)) {
      stats[row->GetUnitAttribute()] = std::stoi(row->StatData().statValue);
    }
    return stats;
  }

  // ---- In the match

  void AwaitSnap() {
    // The data is checked for null because the polling may begin before the match has any. A
    // failed ASSERT leaves only this helper, not the test that called it.
    ASSERT_TRUE(game.WaitUntil(
        [] {
          ZarnGameData* data = QuantumHelper::GameData();
          return data && data->OnSnap() && data->CanPlayCards() && data->currentState.gamePhase == GamePhase::PreSnap;
        },
        90));
  }
  static User& Me() { return *QuantumHelper::GetLocalQuantumUser(); }
  static CardsHand& OffenseHand() { return *QuantumHelper::CurrentFrame()->Get(Me().subDecks[1]); }
  static std::string NameOf(AssetRef<CardData> card) { return card->cardTemplate->CardName(); }

  // Cards in the hand come first, then those waiting, so an index below cardsCount is a place in
  // the hand. Field relies on this: with four in the hand, index 4 would be the first waiting
  // card.
  static CardIds Dealt() {
    const CardsHand& hand = OffenseHand();
    CardIds ids;
    for (int i = 0; i < hand.cardsCount; ++i) ids.push_back(NameOf(hand.cards[i]));
    for (int i = 0; i < hand.nextCardsCount; ++i) ids.push_back(NameOf(hand.nextCards[i]));
    return ids;
  }

  // The hand is turned over until it holds the card, which is then dragged to the field.
  const ZarnUnit* Field(const std::string& id) {
    // The card has to be in the offense deck. For one that is not dealt, place() gives the size of
    // the list, which is not below cardsCount.
    const auto place = [&] {
      const CardIds dealt = Dealt();
      return std::ranges::find(dealt, id) - dealt.begin();
    };
    while (place() >= OffenseHand().cardsCount) OffenseHand().PlayCardAtIndex(0);
    // Mana is set directly, so the play need not wait for the bar to fill.
    Me().manaBar.value = 10;
    game.Wait(0.6);
    Object& card = ZarnMatchStatusUI::Instance()->CardSelectorUI()->CardAt(place())->GetObject();
    game.Drag(game.PixelsOf(card), Vec2(engine::MainCamera()->WorldToScreen({1, 0, -5})));

    const ZarnUnit* fielded = nullptr;
    // Only a unit on offense counts, even if the other side fields the same card. The result stays
    // null if the wait runs out.
    game.WaitUntil([&] {
      for (const ZarnUnit& unit : QuantumHelper::CurrentFrame()->All<ZarnUnit>()) {
        if (unit.HasId(id, true) && QuantumHelper::GameData()->IsOffenseTeam(&unit)) fielded = &unit;
      }
      return fielded != nullptr;
    });
    return fielded;
  }

  StartedClient game{{.start = false}};

 private:
  const std::string m_story = base::ReadFile(DATA_FOLDER "/../tests/client/better_team.txt").value();
  std::size_t m_played = 0;
};

TEST_F(BetterTeam, IsShownByTheNextMatchAndOutlastsAnotherStart) {
  PlayUntil("An upgrade");
  const Stats before = StatsInPopup();
  PlayUntil("The next match");
  const Stats shown = StatsInPopup();
  EXPECT_GT(shown.at(UnitAttributeEnum::Stamina), before.at(UnitAttributeEnum::Stamina));
  EXPECT_EQ(Money(), std::pair(450, 100));
  const CardIds deck = IdsOf(ManageDeckUI::Instance()->DeckCards());

  PlayUntil("The chests");
  AwaitSnap();
  EXPECT_THAT(Dealt(), testing::UnorderedElementsAreArray(deck));
  const ZarnUnit* finch = Field(kFinch);
  ASSERT_NE(finch, nullptr);
  for (const auto& [attribute, value] : shown) {
    // The popup shows speed in tenths: 1.8 in the match is 18 on the card. The tolerance of 0.5
    // allows for the popup's whole numbers.
    const int scale = attribute == UnitAttributeEnum::Speed ? 10 : 1;
    EXPECT_NEAR(ToFloat(finch->GetMutableAttributeValue(attribute)) * scale, value, 0.5) << base::NameOf(attribute);
  }

  PlayUntil("The deals");
  const auto [coins, gems] = Money();
  PlayUntil("A chest from the store");
  EXPECT_EQ(Money(), std::pair(coins - 3 * 150, gems));
  PlayUntil("Short of coins");
  // Taken after the chapter with the store's chest, so that chest's price does not enter the sum
  // below.
  const auto [coinsLeft, gemsLeft] = Money();
  PlayUntil("Another start");
  EXPECT_EQ(Money(), std::pair(coinsLeft + 1000 + 50, gemsLeft - 10));  // a pouch and a clip

  const std::string belongings = game.Belongings();
  PlayUntil("");
  EXPECT_EQ(game.Belongings(), belongings);
  EXPECT_THAT(game.TakeErrors(), testing::ElementsAre(testing::HasSubstr("InsufficientFunds")));
  // Each also holds for an empty list, so a run without warnings passes.
  EXPECT_THAT(game.TakeWarnings(), testing::Each(testing::StartsWith("RESTART ")));
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
