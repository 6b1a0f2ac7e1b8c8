// What the measuring services get, read from the files that stand in for them.

#include <gmock/gmock.h>

#include "game/analytics/analytics_senders.h"
#include "game/analytics/card_analytics.h"
#include "platform/base/file.h"
#include "platform/base/json.h"
#include "platform/base/text.h"
#include "sdk/analytics/analytics.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/match/match_states.h"
#include "sdk/user/chest_unlock_result.h"
#include "sdk/user/user.h"
#include "sim/host/card_template.h"
#include "support/started_game.h"

namespace Kalvon::ZarnVorda {
namespace {

using base::Value;
using testing::AllOf;
using testing::ContainsRegex;
using testing::HasSubstr;
using testing::Not;

// Each test starts a game with the senders attached, causes events, and then searches the log
// files of the profile for the lines they left.
class Measured : public testing::Test {
 protected:
  void Start(bool offline = false) {
    game.emplace(GameOptions{
        .offline = offline, .established = true, .prepare = [this](SDK::Core& core) { senders.emplace(core, "1.0"); }});
  }

  // The lines of a log file that name something.
  std::string Lines(std::string_view file, std::string_view word) {
    // A missing file reads as empty text, so a check that expects no line also passes when nothing
    // was ever written.
    const std::string all = base::ReadFile(game->GetCore().ProfileFolder() / "logs" / file).value_or("");
    std::string lines;
    for (std::string_view line : base::Split(all, '\n')) {
      if (line.find(word) != line.npos) (lines += line) += '\n';
    }
    return lines;
  }
  // The quotes are part of the search: "stadium" with them does not match a line that only has
  // "origin_stadium_id". A line also counts if the quoted word stands there as a key or a value.
  std::string Event(std::string_view name) { return Lines("analytics.jsonl", fmt::format("\"{}\"", name)); }

  ZarnCardTemplate Card(std::string_view name, int level) {
    const SDK::GameData& data = *game->GetCore().GameData();
    return {data.cardData.Data().GetValue(name), level, data};
  }

  std::optional<StartedGame> game;
  // Declared after the game, so that it is destroyed before the core it was built from.
  std::optional<AnalyticsSenders> senders;
};

TEST_F(Measured, AStartAndAPurchaseArriveWithTheirValuesAndWithoutTheSession) {
  Start();
  EXPECT_THAT(Event("all_decks"),
              AllOf(HasSubstr("unassigned"), HasSubstr("origin_stadium_id"), HasSubstr("build_number")));

  game->Do("purchase.store.item chestStore silver");
  EXPECT_THAT(Event("itemPurchased"), AllOf(HasSubstr(R"("id":"silver")"), HasSubstr(R"("currency_spent":{"LG":)")));
  EXPECT_THAT(Event("kalvon_data"), Not(HasSubstr(game->User().SessionId())));
}

// A number of another kind than the service expects would arrive as 0.
TEST_F(Measured, UpgradesAndChestsArriveWithTheirNumbers) {
  Start();
  SDK::User& user = game->User();
  // A copy, so that card->level remains the level from before the upgrade: a card at level 4 must
  // be reported with level_after 5 and level_before 4.
  const std::vector<SDK::CardStatus> cards(user.CardCollection().CollectedCards().begin(),
                                           user.CardCollection().CollectedCards().end());
  auto card = std::ranges::find_if(cards, [&](const SDK::CardStatus& each) {
    return ZarnDiveAnalytics::CanUpgradeCard(Card(each.name, each.level));
  });
  // Stops the test here, because the lines below dereference the iterator.
  ASSERT_NE(card, cards.end());
  game->Do("upgradecard " + card->name);
  EXPECT_THAT(Event("cardUpgraded"),
              AllOf(HasSubstr(fmt::format(R"("level_after":{},"level_before":{})", card->level + 1, card->level)),
                    ContainsRegex(R"("currency_spent":\{"CM":[1-9])")));

  // The chest is dealt with in two calls. The profile is refreshed between them so that the chest
  // read next is up to date, and the second call hands over what remains of its unlocking. That
  // remainder is why the acceleration event must show a time_left above zero.
  game->Await(user.UnlockTimedChestBySlot(0));
  game->Await(user.RefreshProfileAsync());
  std::shared_ptr<SDK::IUnlockable> chest = user.ChestCollection().GetTimedChests().at(0);
  game->Await(user.UnlockTimedChest(chest->InstanceId(), chest->RemainingUnlockDataToDictionary()));
  // The patterns want a first digit from 1 to 9, so a number that arrived as 0 fails the test.
  EXPECT_THAT(Event("chestOpened"), AllOf(ContainsRegex(R"("origin_stadium_id":[1-9])"),
                                          ContainsRegex(R"("level":[1-9][0-9]?,"shards":[1-9])"),
                                          ContainsRegex(R"("obtained_currency":\{"CM":[1-9])")));
  EXPECT_THAT(Event("eventPrizeAccelerationPurchased"), ContainsRegex(R"("time_left":[1-9])"));
}

TEST_F(Measured, AMatchArrivesWithItsNumbersAndItsOpponent) {
  Start();
  game->Do("playmatch localTraining");
  ASSERT_TRUE(game->RunUntil([&] { return game->InState<SDK::MatchGameState>(); }));
  game->Run(10'000);
  // Trophies go from 100 to 127, so the event must carry the difference, 27, beside the 100 from
  // before.
  ASSERT_TRUE(SDK::Analytics::SendMatchFinish(*game->GetCore().MatchController(), 100, 127, 21, 14));
  EXPECT_THAT(Event("matchFinished"), HasSubstr(R"("result":"win","trophies_obtained":27,"trophies_before":100)"));

  // What only an online match tells, in the form in which the session reports it.
  using enum SDK::Analytics::EventTag;
  // The session reports the flag as the text "1"; the event must hold the bare number 1, which the
  // expected text without quotes checks.
  SDK::Analytics::SendGameplayEvent(Matchmaking_complete, Value::Map({{"is_bot_opponent", "1"}}));
  EXPECT_THAT(Event("matchMakingCompleted"), HasSubstr(R"("is_bot_opponent":1)"));
  // The report names the stadium by its id, and the event must carry its index instead.
  const SDK::StadiumDataObject& stadium = game->GetCore().GameData()->stadium.Stadiums().back();
  SDK::Analytics::SendGameplayEvent(Match_finish, Value::Map({{"opponent_stadium", stadium.id}}));
  EXPECT_THAT(Event("matchFinished"), HasSubstr(fmt::format(R"("opponent_stadium":{})", stadium.index)));
}

TEST_F(Measured, ARecordGivesItsTokenItsServiceEventAndItself) {
  Start();
  using enum SDK::Analytics::EventTag;
  // One call has to leave three traces: the tutorialCompleted event with "7" turned into a number,
  // the record itself with its header, and a line in the attribution log.
  EXPECT_TRUE(SDK::Analytics::SendTutorialEvent(Ftue_complete, "7", "first", "FTUE", 1));
  EXPECT_THAT(Event("tutorialCompleted"), HasSubstr(R"("step_id":7)"));
  EXPECT_THAT(Event("ftue_step_name"), HasSubstr("kalvon_header"));
  EXPECT_NE(Lines("attribution.jsonl", "local2"), "");

  EXPECT_TRUE(ZarnDiveAnalytics::RecordEventCardCompared(Card("c910021", 10), Card("c910030", 1)));
  EXPECT_THAT(Event("cardCompared"), HasSubstr(R"("canUpgrade":false)"));

  // The same kind of call returned true above. Without the senders nobody takes the record, and
  // the result has to say so.
  senders.reset();
  EXPECT_FALSE(ZarnDiveAnalytics::RecordEventCardCompared(Card("c910021", 1), Card("c910030", 1)));
}

TEST_F(Measured, NothingIsSentOffline) {
  Start(true);
  // Goes through the same sending function as online; the empty search result shows that no line
  // naming the stadium event was written.
  SDK::Analytics::SendStadiumUnlock(2);
  EXPECT_EQ(Event("stadium"), "");
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
