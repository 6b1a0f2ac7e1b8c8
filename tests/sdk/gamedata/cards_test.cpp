/*
 * Checks how the card, unit, rarity and tag tables are joined into playable cards. The fixture
 * builds the tables from one JSON document and links cards to rarities in SetUp; the tests then
 * look up templates, unit levels, upgrade costs and deck averages. Messages gathered by m_log are
 * part of what is checked, so tests empty it before the calls they want to judge.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "sdk/gamedata/bots.h"
#include "support/json_text.h"
#include "support/log_lines.h"

namespace Kalvon::SDK {
namespace {

using testing::ElementsAre;

// Cards "a" with levels 1 to 3 and "b" with 3 to 5, both tagged "fast".
class CardsTest : public testing::Test {
 protected:
  // Tag "lost" is missing from "tags", and the first unit row uses flat offset keys while the
  // second nests them; both leave messages in m_log.
  Value m_data = Json(R"({
    "rarities": [
      {"_id": "low", "name": "low", "minLevel": 1, "maxLevel": 3, "awardExperience": 0, "awardCurrencyAmount": 0, "awardCurrencyCode": "CM",
       "upgrade": {"2": {"cardCount": 2, "currencies": {"CM": 20}}, "3": {"cardCount": 4, "currencies": {"CM": 50}}}},
      {"_id": "high", "name": "high", "minLevel": 3, "maxLevel": 5, "awardExperience": 0, "awardCurrencyAmount": 0, "awardCurrencyCode": "CM",
       "upgrade": {}}],
    "tags": [{"id": "fast"}], "cardTags": [{"card": "a", "tag": "fast"}, {"card": "b", "tag": "fast"}, {"card": "a", "tag": "lost"}],
    "cards": [{"name": "a", "VisualAssetID": "", "DisplayName": "", "rarity": "low", "manaCost": 1, "stadium": 2},
              {"name": "b", "VisualAssetID": "", "DisplayName": "", "rarity": "high", "manaCost": 1, "stadium": 0}],
    "cardUnits": [{"card": "a", "unit": "u", "deploymentPositionOffset.x": 1, "deploymentPositionOffset.y": -2},
                  {"card": "b", "unit": "u", "deploymentPositionOffset": {"x": 0, "y": 3}}],
    "units": [{"name": "u", "VisualAssetID": ""}], "unitsLevels": [{"unit": "u", "level": 1}, {"unit": "u", "level": 2}]})");
  // Members are built in declaration order, so this has to stand before the tables to catch what
  // their constructors log.
  LogLines m_log;
  Tags m_tags{m_data};
  RaritiesGameData m_rarities{m_data["rarities"]};
  GameplayGameData m_cards{m_data, m_tags};
  std::vector<std::string> m_fast = {"fast"};

  void SetUp() override { m_cards.InitializeReferences(m_rarities); }

  // Dereferences each pointer, so lists that may hold null must not be passed in.
  static std::vector<std::string> Texts(const CardTemplates& cards) {
    std::vector<std::string> texts;
    for (const CardTemplate* card : cards) texts.push_back(card->ToString());
    return texts;
  }
};

TEST_F(CardsTest, EveryCardStandsAtEveryLevelOfItsRarity) {
  CardDefinitions cards(m_cards);
  EXPECT_THAT(Texts(cards.All()), ElementsAre("a_1", "a_2", "a_3", "b_3", "b_4", "b_5"));
  // Without a level, the card's lowest one is given, here the rarity's minLevel 3.
  EXPECT_EQ(cards.GetCardTemplate("b")->Level(), 3);
  EXPECT_EQ(cards.GetCardTemplate("A"), nullptr);
  // Each card gives at most one template, the nearest level within the bound. With a maximum of 2,
  // "b" drops out because it starts at 3.
  EXPECT_THAT(Texts(cards.GetCardTemplateByTagMinLevel(m_fast, 2)), ElementsAre("a_2", "b_3"));
  EXPECT_THAT(Texts(cards.GetCardTemplateByTagMaxLevel(m_fast, 2)), ElementsAre("a_2"));
  EXPECT_THAT(Texts(GetCardTemplateByLevel(cards.All(), 3)), ElementsAre("a_3", "b_3"));

  // Drops the messages of the fixture, so that just the failed lookup is left.
  m_log.Take();
  EXPECT_EQ(cards.GetCardTemplate("a", 4), nullptr);
  EXPECT_THAT(m_log.Take(), ElementsAre("Error: Failed to find card: a 4"));
}

TEST_F(CardsTest, UnitsKnowTheirPlaceAndLevel) {
  EXPECT_THAT(
      m_log.Take(),
      testing::IsSupersetOf({"Error: Tag id [lost] does not exist in the collection",
                             "Warning: card unit \"deploymentPositionOffset\" not found. checking for old format"}));
  // The unit belongs to m_cards, which outlives this reference.
  const CardUnitsData& unit = *m_cards.Data().GetValue("a").units[0];
  EXPECT_EQ(unit.deploymentPositionOffsetY, -2);
  EXPECT_EQ(DeployableUnitTemplate(unit, 2).LevelData()->level, 2);
  EXPECT_EQ(DeployableUnitTemplate(unit, 3).LevelData(), nullptr);
}

TEST_F(CardsTest, UpgradesAreFoundByPosition) {
  const UpgradeCosts& costs = m_rarities.GetRarity("low")->upgrade;
  EXPECT_EQ(costs.GetUpgradeCost(3)->resourceCost.GetCurrencyValue("CM"), 50);
  // Asks for the next level's cards: level 3 needs 4, so 5 are enough and 3 are not. From level 3
  // it looks for level 4, which has no cost.
  EXPECT_TRUE(costs.IsReadyToUpgrade(2, 5));
  EXPECT_FALSE(costs.IsReadyToUpgrade(2, 3));
  m_log.Take();
  EXPECT_FALSE(costs.IsReadyToUpgrade(3, 99));
  EXPECT_EQ(costs.GetUpgradeCost(1), nullptr);
  // The lowest int would overflow if anything were subtracted to get a position; it must still end
  // in null and a message.
  EXPECT_EQ(m_rarities.GetRarity("high")->upgrade.GetUpgradeCost(INT32_MIN), nullptr);
  EXPECT_THAT(m_log.Take(),
              ElementsAre("Error: Level [4] not defined for card", "Error: Level [1] not defined for card",
                          "Error: Level [-2147483648] not defined for card"));
}

TEST_F(CardsTest, ADecksAverageDropsTheFraction) {
  BotDeckData deck(Json(
      R"({"name": "d", "cards": [{"card": "a", "level": 3}, {"card": "b", "level": 4}, {"card": "x", "level": 4}]})"));
  // (3 + 4 + 4) / 3 is 3.67, cut to 3. Card "x" counts although no table knows it, and below it
  // keeps its place as null.
  EXPECT_EQ(deck.GetAverageCardsLevel(), 3);
  CardTemplates cards = deck.GetCardTemplates(CardDefinitions(m_cards));
  EXPECT_EQ(cards.size(), 3u);
  EXPECT_EQ(cards[2], nullptr);
  // An empty deck has to give 0 instead of dividing by zero.
  deck.cards.clear();
  EXPECT_EQ(deck.GetAverageCardsLevel(), 0);
}

}  // namespace
}  // namespace Kalvon::SDK
