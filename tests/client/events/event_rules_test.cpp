/*
 * Checks the small rules behind the events: how a reward is read from its text, how a countdown is
 * worded, how a condition gathers reports and compares them, and how the view of an event is
 * loaded. The reward and condition tests build their rows by hand and need no client. The other
 * two start one, for its clock and its content.
 */
#include <gmock/gmock.h>
#include "client/screens/events/event_tiles.h"
#include "client/screens/events/events_utils.h"
#include "client/screens/events/match_event_bar.h"

#include "client/engine.h"
#include "client/started_client.h"
#include "sdk/gamedata/bundles.h"
#include "sdk/user/user.h"
#include "support/json_text.h"

namespace Kalvon::ZarnVorda {
namespace {

TEST(EventRewards, ComeFromTheirTextOrElseFromTheBundle) {
  using enum EventRewardType;
  SDK::BundleDefinition bundle(Json(R"({"id": "b", "DisplayName": "", "Description": "",
                                        "itemType": "currency", "itemId": "CM", "quantity": 70})"));
  bundle.bundleContent.emplace_back(Json(R"({"itemType": "currency", "itemId": "LG", "quantity": 3})"));
  // The bundle itself gives 70 CM and its content 3 LG. These amounts fill in where the text has
  // none, as in Currency.Gems, or an empty one. In 9.1.5 only the first dot parts the amounts:
  // coins 9, gems 1.5.
  const std::pair<const char*, std::vector<EventReward>> cases[] = {
      {"chest.gold", {{"gold", "", Chest}}},
      {"Currency.Coins.200", {{"Coins", "200", Currency}}},
      {"Currency.Gems", {{"Gems", "3", Currency}}},
      {"Multiple.CoinsAndGems..", {{"Coins", "70", Currency}, {"Gems", "3", Currency}}},
      {"Currency.CoinsAndGems.9.1.5", {{"Coins", "9", Currency}, {"Gems", "1.5", Currency}}},
      {"Hat", {{"", "", NotFound}}},
  };
  for (const auto& [asset, rewards] : cases) EXPECT_EQ(ZarnEventsUtils::GetRewards(asset, &bundle), rewards) << asset;
}

TEST(EventCountdown, ShowsTheTwoLargestUnits) {
  StartedClient game;
  const std::pair<int, const char*> cases[] = {{3 * 86'400 + 5 * 3'600, "3d 5h "},
                                               {3 * 86'400 + 60, "3d 0h "},
                                               {5 * 3'600 + 7, "5h 0m "},
                                               {249, "4m 9s"},
                                               {9, "9s"},
                                               {-90'000, ""}};
  for (const auto& [seconds, text] : cases) {
    // Both calls must see the same time, or 9 could come out as 8s. A second unit of zero stays,
    // as in 3d 0h, and a moment in the past gives an empty text.
    EXPECT_EQ(ZarnEventsUtils::GetDateString(ZarnEventsUtils::Now() + seconds * 1000LL), text);
  }
}

TEST(EventCriteria, AddOrReplaceAndCompare) {
  struct Case {
    const char *field, *op;
    float progress;
    bool isCompleted;
  };
  // Progress begins at 1, then 40 and 25 are reported. Plain and .sum fields add up to 66, and a
  // reached goal shows as 30; .max and .min take the latest value, 25. The sack row hears nothing
  // and stays at 1. The operator >= is not known, so even 66 does not complete it.
  const Case cases[] = {{"yards", "greater than or equal", 30, true}, {"yards.sum", "equals", 66, false},
                        {"yards.max", "greater than", 25, false},     {"yards.min", "less than", 25, true},
                        {"sack", "less than or equal", 1, true},      {"yards", ">=", 66, false}};
  for (const Case& it : cases) {
    const base::Value row = base::Value::Map({{"field", it.field}, {"operator", it.op}, {"value", 30}});
    EventStepProgressCriteria criteria(SDK::StatCondition(row), 1);
    for (int value : {40, 25}) criteria.Report("yards", value);
    EXPECT_EQ(criteria.Progress(), it.progress) << it.field;
    EXPECT_EQ(criteria.IsCompleted(), it.isCompleted) << it.field << ' ' << it.op;
  }
}

TEST(EventAssets, NameTheViewOfAnEvent) {
  StartedClient game({.layout = R"(<EventAssetsSet m_prefab="EventsListItem/run"/>)"});
  const auto set = engine::Content::Get<EventAssetsSet>("test");
  ASSERT_TRUE(game.WaitUntil([&] { return set.Result() != nullptr; }));
  const auto view = set.Result()->LoadPrefab(engine::CreateObject(), [](auto) {});
  EXPECT_TRUE(game.WaitUntil([&] { return view->GetResult() != nullptr; }));
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
