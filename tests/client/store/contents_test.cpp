/*
 * Checks how the store tells what an item, bundle or chest holds: its kind, its amount, and what
 * is sure or merely possible. Rows that a test adds to the game data go in before the game starts.
 * The results are then compared as short texts, from Tally for the computed content and from
 * WordsOn for what a panel shows. Errors that damaged data puts in the log have to be taken, or
 * they fail the test.
 */
#include "client/screens/store/bundle_contents.h"
#include "client/screens/store/chest_contents_panel.h"
#include "client/screens/store/division_chest_tooltip.h"
#include "client/screens/store/store_assets.h"
#include "client/screens/store/store_items.h"
#include "client/store/store_game.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/card_definitions.h"
#include "sdk/gamedata/divisions.h"

namespace Kalvon::ZarnVorda {
namespace {

using testing::HasSubstr;

// c910005 and c910015 are common, c910011 is rare.
class StoreContents : public StoreGame {
 protected:
  // content is one or more JSON objects joined by commas, which become the list under "Content".
  // The doubled braces are how fmt writes single ones.
  SDK::CoreStoreItem ItemOf(const std::string& itemClass, std::string_view content, std::string customData = "") {
    return {*game.GetCore().Store(),
            "any",
            {"item", std::move(customData), {}, {}},
            {"item", itemClass, "", fmt::format(R"({{"Content": [{}]}})", content), {}}};
  }
  // Writes each drop as key:min+maybe, currencies first, then rarities, then cards. "CM:50+0" is a
  // sure 50 and "CM:0+50" one that may not come at all.
  static std::string Tally(const BundleContentPtr& content) {
    std::string text;
    auto add = [&](const std::string& key, DropInfo drop) {
      text += fmt::format("{}:{}+{} ", key, drop.min, drop.maybe);
    };
    for (const auto& [currency, drop] : content->currency) add(currency, drop);
    for (const auto& [rarity, drop] : content->cardRarity) add(rarity, drop);
    for (const auto& [card, drop] : content->cards) add(card->CardName(), drop);
    return text;
  }
};

TEST_F(StoreContents, AnItemIsToldByWhatItHolds) {
  game.Start();
  auto entry = [](const char* type, const char* id, int quantity = 1) {
    return fmt::format(R"({{"itemType": "{}", "itemId": "{}", "quantity": {}}})", type, id, quantity);
  };
  const std::string a = entry("card", "a"), coins = entry("currency", "CM", 100), gems = entry("currency", "LG", 250);
  using enum StoreItemType;
  // One card id makes a Card, even as two copies or two lines, but isOneCard holds only for a
  // single copy. Different cards, or a card with money, make a Bundle. Both currencies together
  // count as Coin, although the gems are listed first and are more. For "card" and "chest-timed"
  // the class decides, whatever the content.
  const std::tuple<std::string, std::string, StoreItemType, bool> cases[] = {
      {"card", "", Card, true},
      {"bundle", a, Card, true},
      {"bundle", entry("card", "a", 2), Card, false},
      {"bundle", a + "," + a, Card, false},
      {"bundle", a + "," + entry("card", "b"), Bundle, false},
      {"bundle", a + "," + coins, Bundle, false},
      {"bundle", gems + "," + coins, Coin, false},
      {"bundle", gems, Gem, false},
      {"bundle", entry("rarity", "Rare"), Bundle, false},
      {"bundle", "", Bundle, false},
      {"chest-timed", coins, None, false}};
  for (const auto& [itemClass, content, type, isOneCard] : cases) {
    EXPECT_EQ(StoreUtilities::GetItemType(ItemOf(itemClass, content)), type) << content;
    EXPECT_EQ(StoreUtilities::IsCard(ItemOf(itemClass, content)).has_value(), isOneCard) << content;
  }
  EXPECT_EQ(AssetsUtils::GetQty(ItemOf("bundle", coins + "," + gems)), 250);
  EXPECT_EQ(AssetsUtils::GetSpriteAddress(ItemOf("bundle", a, R"({"asset": "Cell"})")), "");

  // The line has no type and its quantity is a word. It still gets a kind and an amount of 0, and
  // the trouble goes to the log.
  const SDK::CoreStoreItem damaged = ItemOf("bundle", R"({"quantity": "many"})");
  EXPECT_EQ(StoreUtilities::GetItemType(damaged), Bundle);
  EXPECT_EQ(AssetsUtils::GetQty(damaged), 0);
  EXPECT_FALSE(game.TakeErrors().empty());
}

TEST_F(StoreContents, WhatIsSureIsToldFromWhatIsPossible) {
  // The weights of "two" add up to 100. In "thin" the card has 1 of 200000, a chance of 0.0005
  // percent.
  AddRows("gamedata/bundles.json", "DropTables", R"([
    {"id": "two", "itemType": "card", "itemId": "c910005", "weight": 50},
    {"id": "two", "itemType": "card", "itemId": "c910015", "weight": 25},
    {"id": "two", "itemType": "card", "itemId": "c910011", "weight": 25},
    {"id": "thin", "itemType": "card", "itemId": "c910011", "weight": 1},
    {"id": "thin", "itemType": "bundle", "itemId": "coinsSmall", "weight": 199999}])");
  game.Start();
  BundleUtils& bundles = BundleUtils::Instance();
  auto of = [&](const char* type, const char* id, int quantity) {
    SDK::BundleContentDefinition line;
    std::tie(line.itemType, line.itemId, line.quantity) = std::tuple(type, id, quantity);
    return Tally(bundles.GetBundleContent("test", {line}));
  };
  // The one draw is certain to be Common, but not which card, so the rarity is sure and both cards
  // are only possible.
  EXPECT_EQ(of("table", "commonTable", 1), "Common:1+0 c910005:0+1 c910015:0+1 ");
  // Two draws may both fall on the same card, so nothing is sure and each entry can reach 2.
  EXPECT_EQ(of("table", "two", 2), "Common:0+2 Rare:0+2 c910005:0+2 c910015:0+2 c910011:0+2 ");
  // The card is too unlikely to be mentioned, yet the coins are still told as possible and not as
  // sure.
  EXPECT_EQ(of("table", "thin", 1), "CM:0+50 ");
  // Everything is doubled for two packs, and a named card counts under its rarity as well: 8 of
  // c910011 are also the 8 Rare.
  EXPECT_EQ(of("bundle", "starterPack", 2), "CM:2000+0 LG:100+0 Rare:8+0 c910011:8+0 ");

  EXPECT_EQ(Tally(bundles.GetBundleContent("silver1")), "CM:80+0 Rare:4+0 Common:10+0 c910011:1+0 ");
  EXPECT_EQ(bundles.GetChestOrBundleContent("chestSilver4")->bundleId, "silver1");
  EXPECT_FALSE(bundles.TryConvertBundleIdToChestId("chestSilver5"));
  // The digit at the end is not a multiplier: the amount is the same 50 as for coinsSmall above.
  EXPECT_EQ(Tally(bundles.GetBundleContent("coinsSmall3")), "CM:50+0 ");
}

TEST_F(StoreContents, DamagedBundlesShowWhatCanBeRead) {
  // The bundle names itself, then a card that does not exist, then 5 coins. The first two are
  // logged and skipped, and the coins are counted once.
  AddRows("gamedata/bundles.json", "bundleContents", R"([
    {"id": "loop", "DisplayName": "", "Description": "", "itemType": "bundle", "itemId": "loop", "quantity": 1},
    {"id": "loop", "itemType": "card", "itemId": "nobody", "quantity": 1},
    {"id": "loop", "itemType": "currency", "itemId": "CM", "quantity": 5}])");
  game.Start();
  EXPECT_EQ(Tally(BundleUtils::Instance().GetBundleContent("loop")), "CM:5+0 ");
  EXPECT_FALSE(BundleUtils::Instance().GetBundleContent("nothing1"));
  EXPECT_THAT(game.TakeErrors(), testing::IsSupersetOf({HasSubstr("contains itself"), HasSubstr("unknown card nobody"),
                                                        HasSubstr("nothing1 not found")}));
}

TEST_F(StoreContents, ThePanelFollowsTheStyleAndForgetsTheFormerChest) {
  AddRows("gamedata/chests.json", "bundleStyles",
          R"([{"Bundle": "chestBronze", "Popup": "{\"showRarityCounter\": true}"},
    {"Bundle": "chestFree", "Popup": "no style"}])");
  game.Start();
  auto& panel = game.Open<ZarnChestPopupContent>("popups/store/ChestContents");
  // The same panel is filled three times in a row, so that anything left from the chest before
  // would show in the next text.
  auto show = [&](const char* chest) {
    panel.ProcessBundleContent(*BundleUtils::Instance().GetChestBundleContent(chest, 1), chest, true);
    return WordsOn(panel.GetObject());
  };
  EXPECT_THAT(show("champion"), testing::AllOf(HasSubstr("x330-830|Coins"), HasSubstr("Guaranteed|12|Rare cards|24|"),
                                               HasSubstr("Chance of|1|Legendary card")));
  // Compared whole: with showRarityCounter the cards are one sum, and neither a "Guaranteed" nor a
  // "Chance of" row of the champion chest may remain.
  EXPECT_EQ(show("bronze"), "40|Coins|7|Cards");
  // A style that cannot be read is logged, and the chest is shown in the usual way.
  EXPECT_THAT(show("free"), HasSubstr("Guaranteed|4|Common cards"));
  EXPECT_THAT(game.TakeErrors(), testing::ElementsAre(HasSubstr("chestFreePopup")));
}

TEST_F(StoreContents, TheDivisionsTooltipComesAndGoesWithItsAnchor) {
  game.Start();
  Object& anchor = game.OpenObject("ui/Tile");
  const Ref tooltip = game.Open<ZarnChestPopupDivision>("popups/store/DivisionChest");
  tooltip->FillReward(
      SDK::DivisionReward(Json(R"({"id": 1, "fromRank": 2, "toRank": 3, "reward": "divisionHigh", "asset": ""})")),
      anchor, false);
  tooltip->Show();
  game.Wait(1);
  // Ranks 2 to 3 are told as the 3rd place alone, so fromRank itself is not among the rewarded
  // places.
  EXPECT_TRUE(game.Shows("Reward for 3rd place"));
  // The tooltip has to come back as well as go, and each change gets 0.1 seconds of frames to take
  // effect.
  for (bool shown : {false, true}) {
    anchor.SetActive(shown);
    game.Wait(0.1);
    EXPECT_EQ(game.Shows("Reward for"), shown);
  }
  // The tooltip must not outlive its anchor; the Ref tells, as it turns false with the object.
  engine::Destroy(anchor);
  game.Wait(0.1);
  EXPECT_FALSE(tooltip);
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
