/*
 * Tests the bot that plays online in the player's place, from its configuration to its loop of
 * search, match and next search. The first test reads a group of configs and needs no game. The
 * others call StartBot, which writes a group with one entry to a file and starts the controller
 * with it. From then on the bot asks for its matches by itself, and the tests only step the game,
 * finish a match or stop the bot.
 */
#include "sdk/match/online_bot.h"

#include "platform/base/file.h"
#include "rival.h"
#include "support/json_text.h"
#include "support/log_lines.h"

namespace Kalvon::SDK {
namespace {

TEST(OnlineBotConfig, OnlyAFirstDefaultEntryFillsInTheOthers) {
  LogLines log;
  // Entry a takes its alias from the first default, where the 7 has become text, and its unusable
  // maxCount ends up as 5. Entry b keeps its empty alias list, because empty is not the same as
  // missing. The second default is reported and ignored, so b has a reportTime of 30 and not 1.
  auto group = OnlineBotGroupConfig::LoadFromDeserializedObject(Json(R"([
      {"id": "_Default_", "reportTime": 30, "alias": ["Hob", 7]},
      {"id": "a", "maxCount": "many"},
      {"id": "_Default_", "reportTime": 1},
      {"id": "b", "alias": []}])"));
  EXPECT_THAT(log.Take(), ElementsAre("Error: Default bot config must be the first one in the group!"));
  EXPECT_FALSE(group->GetConfig("_Default_"));
  EXPECT_THAT(group->GetConfig("a")->alias, ElementsAre("Hob", "7"));
  EXPECT_EQ(group->GetConfig("a")->maxCount, 5);
  EXPECT_THAT(group->GetConfig("b")->alias, IsEmpty());
  EXPECT_EQ(group->GetConfig("b")->reportTime, 30);
  // An entry without an id is not skipped: the whole group is refused.
  EXPECT_ANY_THROW(OnlineBotGroupConfig::LoadFromDeserializedObject(Json(R"([{"reportTime": 1}])")));
}

// The settings are the inside of a JSON object without its braces. They must not be empty, since
// the format puts a comma before them.
bool StartBot(PlainGame& game, std::string_view settings, std::int32_t index = 0) {
  std::filesystem::path file = game.Folder() / "bots.json";
  base::WriteFile(file, fmt::format(R"([{{"id": "b", {}}}])", settings));
  return game->OnlineBotController().Start(file, "b", index, "https://monitor.invalid/");
}

TEST(OnlineBot, PlaysInThePlayersPlaceAndAsksForTheNextMatch) {
  PlainGame game;
  Rival rival(game);
  // A failed start must leave nothing active, or the next one would be refused like the third,
  // which meets a running bot.
  EXPECT_FALSE(StartBot(game, R"("botDataId": "nobody")"));
  ASSERT_TRUE(StartBot(game, R"("botDataId": "regular1", "alias": ["Hob Calder"], "eventTypes": ["ladderOnline"])"));
  EXPECT_FALSE(StartBot(game, R"("botDataId": "regular1")"));
  EXPECT_THAT(game.TakeErrors(), ElementsAre("BotId not found: nobody", "Online bot is already active! regular1"));

  // The test never calls RequestNewMatch; that the search begins is the bot's doing.
  game.WaitFor(EState::Matchmaking);
  rival.Play();
  // The bot sits in the match under the player's own user id, but with its own alias and deck, and
  // the data for the other player says that it is a bot.
  const MatchTeamMember& member = *game.Match().GetTeamMember(game.User().UserID());
  EXPECT_TRUE(member.Controller().IsBot());
  EXPECT_EQ(member.UserName(), "Hob Calder");
  const RoomPlayerGroupData players = game.Match().GetMatchPlayersSyncedData();
  const RoomUserBaseData& told = players.GetUserData(game.User().UserID())->baseData;
  EXPECT_TRUE(told.isBot);
  EXPECT_THAT(told.deck, Contains(testing::Pair("c910038", 3))) << "which only the bot owns";

  game.Match().Finish(7, 3);
  // Nobody leaves the results or asks again here, so the bot has to do both to reach the next
  // search.
  game.WaitFor(EState::Matchmaking);
  game->OnlineBotController().Stop();
  game.WaitForMenu();
  // Long enough for another round to begin if Stop had ended only the current search and not the
  // loop.
  game.Run(20'000);
  EXPECT_FALSE(game->MatchController());
}

TEST(OnlineBot, NeverGivesUp) {
  // Each setting keeps the bot from getting a match, and each leaves its own line in the log.
  const std::pair<const char*, const char*> cases[] = {
      {R"("eventTypes": ["localTraining"])", "Error in Online bot loop!"},
      {R"("eventTypes": [])", "Available events don't match bot configured event names"},
      {R"("eventTypes": ["_AnyOnlineEvent_"], "maxMatchmakingDuration": 3)", "Cancel match\n"},
  };
  for (auto [settings, line] : cases) {
    PlainGame game;
    ASSERT_TRUE(StartBot(game, settings));
    for (int round = 0; round < 2; ++round) {
      game.Run(15'000);
      // The log is taken in each round, so the line has to be written anew in the second 15
      // seconds, which shows that the loop goes on after a failure.
      EXPECT_THAT(game.TakeLog(), HasSubstr(line)) << settings;
    }
    game.TakeErrors();
  }
}

}  // namespace
}  // namespace Kalvon::SDK
