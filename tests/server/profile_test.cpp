/*
 * Drives whole players through the real backend and checks what the server stores and shows about
 * them. Each test builds its own Served world, gets its clients from it and sends named requests
 * with Ask, Code or Payload and direct backend operations with Do. The clock stands at 2024-01-10
 * 12:00 until a test advances it, so stamps can be compared as exact text.
 */
#include <gmock/gmock.h>

#include "served.h"
#include "support/log_lines.h"

namespace server {
namespace {

TEST(Profile, TheFirstStartWelcomesAndLaterOnesDoNot) {
  // Declared before the world, so it exists before the backend opens and until after it has
  // closed.
  LogLines log;
  Served world;
  // SignIn and not NewPlayer, which sends InitPlayer itself and would make the start below the
  // second one.
  Client ann = world.SignIn("device");
  Value first = ann.Payload("InitPlayer", R"({"alias": "Player 11111", "sdkBuild": 2804})");
  EXPECT_NO_THROW(SDK::GameData(Parsed(first["titleData"])));
  EXPECT_EQ(Written(first["profile"]["aliasInfo"]),
            R"({"alias":"Player 11111","changesCount":0,"lastChange":0,"canChange":true})");
  EXPECT_EQ(Text(first["profile"]["generatedAt"]), "2024-01-10T12:00:00.000Z");
  for (const auto& [key, section] : first["profile"].Entries()) EXPECT_FALSE(section.IsNone()) << key;

  // Ann goes on with her old link and session after the restart, so her name, badges and login
  // count have to come from the state folder.
  world.Restart();
  Value second = ann.Payload("InitPlayer", R"({"alias": "Player 22222"})")["profile"];
  EXPECT_EQ(Text(second["aliasInfo"]["alias"]), "Player 11111");
  EXPECT_EQ(Number(second["sessionCount"]["loginCount"]), 2);
  EXPECT_EQ(Text(second["generatedAt"]), "2024-01-10T12:00:00.001Z") << "the clock stands still, the stamp must not";
  EXPECT_EQ(ann.Badges("CREATE_PLAYER").size(), 1u);
  EXPECT_EQ(ann.Badges("HOME_BANNER").size(), 1u);
  EXPECT_EQ(ann.Badges("INBOX_NEW_MESSAGE").size(), 2u);
  EXPECT_THAT(log.Take(), testing::Each(testing::StartsWith("Info")));
}

TEST(Profile, TheFirstOwnNameAndOneChangeAreFreeAndTheNextCostsGems) {
  Served world;
  Client ann = world.NewPlayer();
  // The steps share one player, so their order matters. Änn is the first own name and Anna the
  // free change; repeating Anna costs nothing, and only then is Annie refused with 403 until it is
  // paid for. The name goes into the JSON text as it is, so the backslash and n of the third step
  // arrive as a line break. The row of digits is 33 characters long.
  struct {
    const char *request, *name;
    int code;
  } steps[] = {{"SetAlias", "ab", 406},
               {"SetAlias", "<b>Ann</b>", 406},
               {"SetAlias", "A\\nnn", 406},
               {"SetAlias", "123456789012345678901234567890123", 406},
               {"SetAlias", "A DUMMY", 422},
               {"SetAlias", "  Änn  ", 200},
               {"SetAlias", "Anna", 200},
               {"SetAlias", "Anna", 200},
               {"SetAlias", "Annie", 403},
               {"PayChangeAndSetAlias", "Annie", 200},
               {"PayChangeAndSetAlias", "Annie", 200}};
  for (const auto& [request, name, code] : steps) {
    EXPECT_EQ(ann.Code(request, fmt::format(R"({{"DisplayName": "{}"}})", name)), code) << name;
  }
  // Repeating Annie above still gave 200, but a really new name now fails with 402, and the answer
  // still carries the profile with the old alias.
  Value refused = ann.Ask("PayChangeAndSetAlias", R"({"DisplayName": "Nan"})");
  EXPECT_EQ(Number(refused["code"]), 402);
  EXPECT_EQ(Text(refused["payload"]["profile"]["aliasInfo"]["alias"]), "Annie");
  EXPECT_EQ(ann.Gems(), 0);
}

TEST(Profile, OthersSeeNeitherMoneyNorPrivateData) {
  Served world;
  Client ann = world.NewPlayer(), bob = world.NewPlayer();
  ann.Ask("SetPlayerCustomData", R"({"favTeam": "team02", "diary": "private", "sdkBuild": 2804})");
  EXPECT_EQ(Written(ann.Profile()["customData"]), R"({"favTeam":"team02","diary":"private"})");

  // Of the custom data Bob gets favTeam but not diary. The currencies key is missing altogether,
  // while chestSlots stays as an empty object.
  Value seen = bob.Payload("GetPlayer", Value::Map({{"PlayFabId", ann.Id()}}))["profile"];
  EXPECT_EQ(Written(seen["customData"]), R"({"favTeam":"team02"})");
  EXPECT_EQ(seen.Find("currencies"), nullptr);
  EXPECT_EQ(Written(seen["chestSlots"]), "{}");
  EXPECT_EQ(seen["cards"].Items().size(), 16u);
  EXPECT_EQ(bob.Code("GetPlayer", R"({"PlayFabId": "nobody"})"), 404);

  // Ann's link closes at 12:00 and the clock moves on an hour. Bob is still connected, so his last
  // connection reads 13:00, and the unknown id is left out of the list instead of failing the
  // request.
  world.backend->LinkClosed(ann.link);
  world.clock.Advance(base::HourMs);
  Value ask =
      Json(fmt::format(R"({{"playerIds": ["{}", "nobody", "{}"], "keys": ["lastConnection"]}})", ann.Id(), bob.Id()));
  EXPECT_EQ(Written(bob.Payload("GetProfile", ask)["profiles"]),
            R"([{"lastConnection":"2024-01-10T12:00:00.000Z"},{"lastConnection":"2024-01-10T13:00:00.000Z"}])");
}

TEST(Profile, ADeletedPlayerBeginsAgainInHisAccount) {
  Served world;
  Client ann = world.NewPlayer(), bob = world.NewPlayer();
  ann.Play("ladderOnline", 7, 0);
  ann.Ask("AddFriend", Value::Map({{"FriendPlayFabId", bob.Id()}}));
  ann.Ask("CreateClan", R"({"name": "Short Lived", "public": true, "trophyJoinRequirement": 0})");
  // The order is paid and confirmed but never redeemed, so it is still open when the account is
  // deleted.
  ann.Order("coinStore", "coinsPouch", "LG");

  EXPECT_EQ(Number(ann.Payload("DeleteCurrentPlayer")["profile"]["skillRating"]), 0);
  EXPECT_TRUE(ann.Payload("GetMatches")["docs"].Items().empty());
  EXPECT_TRUE(ann.Payload("GetInboxMessages")["inboxMessages"].Items().empty());
  EXPECT_TRUE(bob.Do(op::GetFriends).Result().empty());
  // Ann was the only member, so the clan goes with her.
  EXPECT_EQ(Written(bob.Payload("GetClan", R"({"name": "Short Lived"})")["clan"]), "[]");
  ann.Ask("InitPlayer", R"({"alias": "Player 33333"})");
  EXPECT_EQ(ann.Badges("CREATE_PLAYER").size(), 1u);
  EXPECT_EQ(ann.Gems(), 100) << "an order of the old life is not refunded into the new one";
}

TEST(Profile, HousePlayersFillLeaderboardsAndClans) {
  Served world;
  Client ann = world.NewPlayer(R"({"skillRating": 300})");
  auto top = ann.Do(op::GetLeaderboard, "SkillRating", 0, 100).Result();
  ASSERT_EQ(top.size(), 100u);
  EXPECT_TRUE(std::ranges::is_sorted(top, std::greater(), &services::LeaderboardEntry::value));
  EXPECT_EQ(top[0].statistics.size(), 3u);
  EXPECT_THAT(top[0].avatarUrl, testing::StartsWith("avatar"));

  // An empty account id means the caller. Five entries are asked for, so Ann stands in the middle,
  // at index 2.
  auto around = ann.Do(op::GetLeaderboardAround, "SkillRating", "", 5).Result();
  EXPECT_EQ(around.at(2).accountId, ann.Id());
  // A position counts from 0 and serves as the start offset of GetLeaderboard, so asking for one
  // entry from there finds Ann again.
  EXPECT_EQ(ann.Do(op::GetLeaderboard, "SkillRating", around[2].position, 1).Result().at(0).accountId, ann.Id());
  EXPECT_EQ(ann.Do(op::GetLeaderboardAround, "SkillRating", top[0].accountId, 5).Result().at(0).position, 0);
  // At the end of the table the window moves up instead of shrinking: the last player is at index
  // 4 of five.
  EXPECT_EQ(ann.Do(op::GetLeaderboardAround, "Touchdowns", "", 5).Result().at(4).accountId, ann.Id()) << "the last";
  EXPECT_EQ(ErrorOf(ann.Do(op::GetLeaderboard, "Nothing", 0, 5)), ErrorCode::NotFound);
  // One more than the 100 entries that were accepted above.
  EXPECT_EQ(ErrorOf(ann.Do(op::GetLeaderboard, "SkillRating", 0, 101)), ErrorCode::InvalidArguments);

  Value best = ann.Payload("GetPlayer", Value::Map({{"PlayFabId", top[0].accountId}}))["profile"];
  // A set, so that a card listed twice in the deck would leave fewer than 16.
  std::set<std::string> deck;
  for (const Value& card : best["decks"].Items().at(0)["cards"].Items()) {
    EXPECT_GT(Number(FindBy(best["cards"], "card", Text(card))["level"]), 5);
    deck.insert(Text(card));
  }
  EXPECT_EQ(deck.size(), 16u);

  for (char letter = 'A'; letter <= 'Z'; ++letter) {
    Value clan = ann.Payload("GetClan", Value::Map({{"name", std::string(1, letter)}}))["clan"].Items().at(0);
    EXPECT_EQ(Text(clan["name"]).front(), letter);
    EXPECT_GE(clan["members"].Items().size(), 3u) << letter;
  }
}

}  // namespace
}  // namespace server
