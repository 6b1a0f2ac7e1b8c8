// The classes around cards that the game's layouts do not use, and the roads that they leave out.

#include <gmock/gmock.h>

#include "client/cards/deck_page.h"
#include "client/furnish.h"
#include "client/match/looks/special_ability_targets.h"
#include "client/screens/cards/card_badge.h"
#include "client/screens/cards/card_info_popup_base.h"
#include "client/screens/cards/card_list_item.h"
#include "client/screens/cards/card_stats.h"
#include "client/screens/cards/card_utils.h"
#include "client/screens/cards/compare_sides.h"
#include "client/screens/cards/plain_card_items.h"
#include "client/tutorial/highlight_element.h"
#include "sim/host/card_template.h"

namespace Kalvon::ZarnVorda {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class PlainCards : public DeckPage {};

// Takes one popup through three cards: one at the highest level, one with too few copies and one
// that can be upgraded.
TEST_F(PlainCards, ThePopupShowsTheCostAndTellsHowTheUpgradeWent) {
  Object& popup = FurnishInPlaceOf<CardInfoPopUp>("CardInfoPopUp", {{"m_cardTags", ""}});
  Object& info = Furnish("CardInfo", {{"m_item", "CardUIItem"}});
  game.Step();
  // Goes the way of a player: the same small card view is given another card, and its info button
  // opens the popup for it.
  auto open = [&](const char* card) {
    Furnished<CardUIItem>(info, "m_item").ChangeCard(CardsUtils::GetOwnedOrLowest(card));
    Furnished<Button>(info, "m_infoButton").Press();
  };
  Button& upgrade = Furnished<Button>(popup, "m_upgradeButton");

  open(kAshdown);
  EXPECT_EQ(FurnishedText(popup, "m_cardLevelValue"), "Max Level");
  EXPECT_FALSE(upgrade.interactable);
  open(kCragmoor);
  // One copy of the four that are needed, so the button stays off although the level could still
  // rise.
  EXPECT_EQ(FurnishedText(popup, "m_mainLabel") + " of " + FurnishedText(popup, "m_maxLabel"), "1 of 4");
  EXPECT_FALSE(upgrade.interactable);

  open(kFinch);
  // The second press comes before any time has passed, while the first upgrade is still under way.
  // One step from level 2 to 3 and the 450 coins below show that it was not carried out twice.
  upgrade.Press();
  upgrade.Press();
  game.Wait(1);
  EXPECT_EQ(FurnishedText(popup, "m_result"), "Result: Success");
  EXPECT_THAT(FurnishedText(popup, "m_resultDetails"), HasSubstr("Finch from lvl 2 to lvl 3"));
  EXPECT_EQ(game.Coins(), 450);

  // Called directly, which goes past the state of the button and lets the request itself fail. The
  // errors that this leaves are expected and are taken below.
  CardInfoPopUp::Instance()->Upgrade();  // too few copies are left
  game.Wait(1);
  EXPECT_EQ(FurnishedText(popup, "m_result"), "Result: Failure");
  game.TakeErrors();
}

TEST_F(PlainCards, TheDeckScreenSwapsTheHeldCardIn) {
  Object& root = FurnishInPlaceOf<ManageDeckUI>(
      "ManageDeckUI",
      {{"m_cellTemplate", "CardUIItem"}, {"m_notFoundCellTemplate", ""}, {"m_cardsToBeFoundContainer", ""}});
  ManageDeckUI& screen = *root.Get<ManageDeckUI>();
  // The screen only raises the event. This handler writes the card into the user's current deck,
  // and without it the swap below would have no effect.
  screen.SetDeckSlotEvent.Add(
      screen, [&](int slot, const std::string& card) { game.User().CurrentDeck().PlayerSetCard(slot, card); });
  game.Step();
  EXPECT_EQ(FurnishedText(root, "m_deckLabel"), "Deck [1] cards:");
  ASSERT_EQ(screen.DeckCards().size(), 16u);

  // The slot number also serves as the index into DeckCards, both here and after the swap.
  const int slot = SlotOf(kFinch);
  SelectableItemBase &finch = *screen.DeckCards()[slot], &spare = *screen.OwnedCards().front();
  EXPECT_EQ(FurnishedText(finch.GetObject(), "m_level"), "Level 2");
  EXPECT_TRUE(finch.GetObject().Child("upgradableIndicator")->ActiveSelf());
  // Kept as a string of its own, because the cell may hold another card once the swap is done.
  const std::string newcomer = spare.CurrentCard()->CardName();
  // The second tap on the spare card lets it go again, so the tap on the deck card finds nothing
  // held and must not swap.
  for (SelectableItemBase* tapped : {&spare, &spare, &finch}) tapped->OnItemSelected();  // taken up and let go
  EXPECT_EQ(SlotOf(kFinch), slot);

  // The same taps without the one that lets go: now a card is held, and the deck card gives up its
  // slot to it.
  for (SelectableItemBase* tapped : {&spare, &finch}) tapped->OnItemSelected();
  game.Wait(1);
  EXPECT_EQ(IdsOf(screen.DeckCards())[slot], newcomer);
  EXPECT_THAT(IdsOf(screen.OwnedCards()), testing::Contains(kFinch));
}

TEST_F(PlainCards, ListEntriesShowWhatTheyAreGivenAndForgetItForAnUnknownCard) {
  Object& entry = Furnish("CardMatchUIItem");
  entry.Get<CardMatchUIItem>()->Setup(kFinch, 3);
  EXPECT_EQ(FurnishedText(entry, "m_level"), "Lvl 3");
  EXPECT_TRUE(Furnished<Image>(entry, "m_elementIcon").sprite);
  // Goes through the inner card item of the same entry. The name from the first card must be
  // cleared, not left standing, and exactly one warning names the card that was not found.
  Furnished<CardBaseUIItem>(entry, "m_cardUIItem").Setup(kThrace);
  EXPECT_EQ(FurnishedText(entry, "m_elementName"), "");
  EXPECT_THAT(game.TakeWarnings(), ElementsAre(HasSubstr("[c910013] not found")));

  Object& strip = Furnish("CardAttributesUI");
  strip.Get<CardAttributesUI>()->SetCardData(CardsUtils::GetOwnedOrLowest(kAshdown));
  EXPECT_EQ(FurnishedText(strip, "m_levelText"), "10");
  // A null card empties the strip. Without that, the 10 of the card before would stay on view.
  strip.Get<CardAttributesUI>()->SetCardData(nullptr);
  EXPECT_EQ(FurnishedText(strip, "m_levelText"), "");
}

TEST_F(PlainCards, AWonCardIsCountedAndMarkedUntilItIsTapped) {
  Object& counter = Furnish("NewCardsCount");
  game.Step();
  // With no new cards the label is empty, not a zero.
  EXPECT_EQ(FurnishedText(counter, "m_label"), "");

  // Buys a single card in the store, waits until the purchase panel has gone and returns to the
  // deck page, where the Defense tab is opened before the cell is looked up.
  game.Play(R"(tap tab_button_store
               wait 1
               tap DailyCardCell#3
               tap m_buyButtonSingle
               gone Buy/Panel
               tap tab_button_deck
               wait 0.6
               tap Defense)");
  // Polled with a limit of 30, since the counter follows only when the bought card has reached the
  // profile.
  ASSERT_TRUE(game.WaitUntil([&] { return FurnishedText(counter, "m_label") == "1 New!"; }, 30));
  game.Wait(0.1);
  // The projection compares cells by the name of their card. Of the two stars, one leads from the
  // iterator to the list entry and the other from the entry to the cell.
  SelectableItemBase& cell = **std::ranges::find(Page().OwnedCards(), "c910027",
                                                 [](const auto& each) { return each->CurrentCard()->CardName(); });
  EXPECT_TRUE(cell.GetObject().FindBelow("New")->ActiveSelf());
  // One tap has to clear both signs: the mark on the cell and the count on the label.
  cell.OnItemSelected();
  game.Wait(1);
  EXPECT_FALSE(cell.GetObject().FindBelow("New")->ActiveSelf());
  EXPECT_EQ(FurnishedText(counter, "m_label"), "");
}

TEST_F(PlainCards, TheTutorialReachesCellsByTheirCardsAndLocksTheTabs) {
  UIElement& screen = *Page().GetObject().Get<ManageDeckUIElement>();
  auto& finch = *game.Find("SelectableItem_c910009").Get<TutorialMenuHighlightElement>();
  // The second round undoes the first. Scrolling is off as long as the cell is lit, which keeps it
  // in its place, and has to come back afterwards.
  for (const bool lit : {true, false}) {
    screen.Highlight(std::string(kFinch), lit);
    EXPECT_EQ(finch.IsHighlightOn(), lit);
    EXPECT_EQ(Page().Scroll().Enabled(), !lit);
  }
  // A target that cannot be resolved is reported and otherwise passed over. ElementsAre asks for
  // exactly these two errors in this order.
  screen.Highlight(std::string("deck.x"), true);
  EXPECT_THAT(game.TakeErrors(), ElementsAre(HasSubstr("deck;0"), HasSubstr("highlight: deck.x")));

  // Hides the cell of this one card. The neighbouring card is checked too, because disabling the
  // whole list would also satisfy the first expectation.
  screen.Enable(std::string(kFinch), false);
  EXPECT_FALSE(game.Sees("SelectableItem_c910009"));
  EXPECT_TRUE(game.Sees("SelectableItem_c910010"));
}

TEST(CardAbility, InDetailIsItsEffectAndARowForEachTarget) {
  // A small layout that wires the view to its parts by name. Row is the pattern for the target
  // rows, and its inactive parent keeps the pattern itself out of sight.
  StartedClient game({.layout = R"(<object anchor="fill">
    <ZarnCardCompareSpecialAbility m_useShortDescription="false" m_specialAbilityTargets="screens/progress/targets"
        m_zarnCardTargetUIItem="Row" m_specialAbilityTextContainer="m_shortDesc" m_infoButton="" m_tootlip="Explanation"/>
    <object name="m_specialAbilityContainer" template="ui/Stack">
      <object name="m_zarnCardStatUIItem" template="screens/cards/StatRow"/>
    </object>
    <object name="m_shortDesc"> <Text/> </object>
    <object active="false">
      <object name="Row"> <Text/> <Image/> <ZarnCardTargetUIItem m_targetName="." m_targetSprite="."/> </object>
    </object>
  </object>)"});
  auto& view = game.Open<ZarnCardCompareSpecialAbility>("test");
  // Shows a card with the given ability and collects the texts in the order of the object tree. If
  // several cards share the ability, the last one found stays in the view.
  auto wordsFor = [&](std::string_view ability) {
    for (const SDK::CardTemplate* card : SDK::GetCardTemplateByMinLevel(game.GetCore().CardDef()->All())) {
      if (CardsUtils::GetAttributes(card)->SpecialAbility() == ability) {
        view.SetSelectedCard(*ZarnCardTemplate::Of(card));
      }
    }
    game.Step();
    std::vector<std::string> words;
    for (const Text* label : view.GetObject().GetAllBelow<Text>()) words.push_back(label->text);
    return words;
  };
  EXPECT_THAT(wordsFor("rallyCall"),
              ElementsAre("Catching", "20", "Special ability", HasSubstr("catch"), "Own team", "Receivers"));
  // The view is used again, so this also proves that old rows go away: after two targets for the
  // first ability, a single one must remain.
  EXPECT_THAT(wordsFor("afterburner"), ElementsAre("Speed", "30", "Special ability", HasSubstr("faster"), "Self"));
  EXPECT_THAT(wordsFor(""), ElementsAre("No special ability"));
}

TEST(CardStatOrder, PutsTheArchetypesSkillsFirstInTheOrderOfTheSheet) {
  using enum UnitAttributeEnum;
  // Not started yet, because the edited sheet has to be in place before the client loads its data.
  StartedClient game({.start = false});
  game.EditData("gamedata/card_screens.json", [](base::Value& data) {
    base::Value rows = base::Value::List();
    // Archetype A lists Power, PassSkill and Stamina, with a row of B in between. The card has no
    // PassSkill, so Power and Stamina come first and Speed, AgilitySkill and DeceptionSkill
    // follow.
    for (auto [archetype, skill] : {std::pair{"A", Power}, {"B", Speed}, {"A", PassSkill}, {"A", Stamina}}) {
      rows.Add(base::Value::Map({{"archetype", archetype}, {"skill_id", static_cast<int>(skill)}}));
    }
    data.Set("cardAttributesInfoByArchetype", rows);
  });
  game.Start();
  CardStatInfoUtil::Definitions stats = CardStatInfoUtil::OfCard(CardsUtils::GetCardTemplate(kFinch), "test");
  ASSERT_TRUE(CardStatInfoUtil::TrySortAttributesListByArchetype(stats, "A"));
  std::vector<UnitAttributeEnum> skills;
  for (const CardStatInfoDefinition& stat : stats) skills.push_back(stat.skill);
  EXPECT_THAT(skills, ElementsAre(Power, Stamina, Speed, AgilitySkill, DeceptionSkill));
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
