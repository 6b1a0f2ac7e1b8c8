#include "sim/host/match_assets.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "bot_game.h"
#include "sim/rules/game_params.h"
#include "sim/rules/match_data.h"
#include "sim/units/card_asset.h"

namespace Kalvon::ZarnVorda {
namespace {

// Two devices agree on the numbers only when the order leaves no choice.
TEST(MatchAssets, AreNumberedByTheirNamesWhichDiffer) {
  const auto assets = CreateMatchAssets(BotGame::Data().sourceData, BotGame::Setup());
  ASSERT_EQ(assets[0], nullptr);
  for (std::size_t i = 2; i < assets.size(); ++i) ASSERT_LT(assets[i - 1]->guid, assets[i]->guid);
}

TEST(MatchAssets, HoldWhatTheMatchTypeSays) {
  const BotGame game;
  base::Value row = BotGame::Data().sourceData["matchTypes"].Items()[0].Clone();
  for (auto [key, value] : {std::pair{"fixedCardLevel", 3}, {"maxMana", 12}, {"duration", 99}}) row.Set(key, value);
  row.Set("id", "tutorialOffense");
  base::Value titleData = BotGame::Data().sourceData.Clone();
  titleData.Find("generalParameters")->Set("UnitGhostTime", 750);
  AssetDatabase::Init(CreateMatchAssets(titleData, SDK::MatchSetup(row)));

  const auto& params = *AssetDatabase::Find<GameParams>("GameParams");
  EXPECT_EQ(params.maxMana, 12);
  EXPECT_EQ(params.duration, 99);
  EXPECT_EQ(params.unitGhostTime.raw, 49152);
  const auto& match = *AssetDatabase::Find<ZarnMatchData>("zarn_match_data");
  EXPECT_EQ(match.fixedCardLevel, 3);
  EXPECT_TRUE(match.isTutorialOffensiveMatch);
  EXPECT_EQ(AssetDatabase::Find<simulation::Map>("Map")->gridSize, 26);
}

TEST(MatchAssets, HaveEveryCardAtEveryLevelAndItsLooks) {
  const BotGame game;
  const SDK::CardDefinitions cards(BotGame::Data().cardData);
  for (const SDK::CardTemplate* card : cards.All()) {
    const auto* asset = AssetDatabase::Find<ZarnCardAsset>(card->ToString());
    ASSERT_TRUE(asset) << card->ToString();
    for (const ZarnEntity& entity : asset->entities) {
      ASSERT_TRUE(AssetDatabase::Find<EntityPrototype>(entity.assetId)) << entity.assetId;
    }
  }
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
