/*
 * Checks the assets that CreateMatchAssets builds from the title data, the shipped cards and a
 * match setup: their order, the values they take over and their completeness. A test that needs
 * other figures clones the shipped data, changes the clone and builds from that.
 */
#include "sim/host/match_assets.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "bot_game.h"
#include "sim/rules/game_params.h"
#include "sim/rules/match_data.h"
#include "sim/units/card_asset.h"
#include "support/json_text.h"
#include "support/log_lines.h"
#include "support/match_assets.h"

namespace Kalvon::ZarnVorda {
namespace {

// Two devices agree on the numbers only when the order leaves no choice.
TEST(MatchAssets, AreNumberedByTheirNamesWhichDiffer) {
  const auto assets = CreateMatchAssets(BotGame::Data().sourceData, ShippedCards(), BotGame::Setup());
  ASSERT_EQ(assets[0], nullptr);
  // Index 0 is kept empty, so the first pair to compare is 1 and 2. The strict comparison rules
  // out equal names as well as a wrong order.
  for (std::size_t i = 2; i < assets.size(); ++i) ASSERT_LT(assets[i - 1]->guid, assets[i]->guid);
}

TEST(MatchAssets, HoldWhatTheMatchTypeSays) {
  const BotGame game;
  base::Value row = BotGame::Data().sourceData["matchTypes"].Items()[0].Clone();
  for (auto [key, value] : {std::pair{"fixedCardLevel", 3}, {"maxMana", 12}, {"duration", 99}}) row.Set(key, value);
  // The id itself carries meaning: it is what makes isTutorialOffensiveMatch true below.
  row.Set("id", "tutorialOffense");
  base::Value titleData = BotGame::Data().sourceData.Clone();
  titleData.Find("generalParameters")->Set("UnitGhostTime", 750);
  // Takes the place of the assets that BotGame loaded with the unchanged data.
  AssetDatabase::Init(CreateMatchAssets(titleData, ShippedCards(), SDK::MatchSetup(row)));

  const auto& params = *AssetDatabase::Find<GameParams>("GameParams");
  EXPECT_EQ(params.maxMana, 12);
  EXPECT_EQ(params.duration, 99);
  // 750 milliseconds are 0.75 seconds, and with 16 fractional bits that is 0.75 * 65536 = 49152.
  EXPECT_EQ(params.unitGhostTime.raw, 49152);
  const auto& match = *AssetDatabase::Find<ZarnMatchData>("zarn_match_data");
  EXPECT_EQ(match.fixedCardLevel, 3);
  EXPECT_TRUE(match.isTutorialOffensiveMatch);
  EXPECT_EQ(AssetDatabase::Find<simulation::Map>("Map")->gridSize, 26);
}

TEST(MatchAssets, HaveEveryCardAtEveryLevelAndItsLooks) {
  const BotGame game;
  for (const SDK::CardTemplate* card : ShippedCards().All()) {
    const ZarnCardAsset* asset = ZarnCardTemplate::Of(card)->Asset();
    ASSERT_TRUE(asset) << card->ToString();
    // Goes from template to asset and back, so a card whose asset leads to another template is
    // caught too.
    ASSERT_EQ(ZarnCardTemplate::Of(asset), card);
    for (const ZarnEntity& entity : asset->entities) {
      ASSERT_TRUE(AssetDatabase::Find<EntityPrototype>(entity.assetId)) << entity.assetId;
    }
  }
}

TEST(CardTemplates, TakeLooselyWrittenRowsAsTheGameDataDo) {
  base::Value titleData = ShippedData().sourceData.Clone();
  auto rowOf = [&](std::string_view table, std::string_view key) {
    return MatchAssets::RowOf(titleData[table], key, "c910001");
  };
  rowOf("cards", "name").Set("manaCost", "3");
  rowOf("cardUnits", "card").Set("deploymentPositionOffset", Json(R"({"x": "10", "y": -20.2})"));
  rowOf("units", "name").Erase("role");
  const SDK::GameData data(titleData);

  LogLines log;
  const ZarnCardTemplate card(data.cardData.Data().GetValue("c910001"), 4, data);
  // Only the missing role is logged; the numbers written as strings pass without a word.
  EXPECT_THAT(log.Take(), testing::ElementsAre(testing::HasSubstr("[role]")));
  const std::shared_ptr<ZarnCardAsset> asset = CreateCardAsset(card);
  EXPECT_EQ(asset->manaCost, 3);
  // Offsets come out at a tenth of what the row says, and the fraction is dropped first: "10"
  // becomes 1, and -20.2 becomes -2 and not -2.02.
  EXPECT_EQ(asset->GetEntity(0)->deploymentPositionOffset, (FPVector2{1, -2}));
  EXPECT_EQ(card.GetUnitAttributes()->Level(), 4);
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
