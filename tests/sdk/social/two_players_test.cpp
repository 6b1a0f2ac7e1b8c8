/*
 * Tells one story with two accounts, where SwitchTo changes whose game is running. The first
 * player founds a clan, writes and asks for a card; the second joins, reads the chat and gives two
 * copies; the first finds them, a friend and a shared leaderboard, and then kicks the guest. Each
 * part relies on what the other player left on the server.
 */
#include "clan_scene.h"
#include "sdk/social/leaderboard_client.h"

namespace Kalvon::SDK {

using TwoPlayers = ClanScene;

// Each plays with the whole app, by turns, on one server.
TEST_F(TwoPlayers, MeetInAClanHelpEachOtherAndPart) {
  const std::string card = "c910009";
  // Counts for whoever is playing at the moment, as it asks game.User() anew on each call.
  auto spareCopies = [&] { return game.User().CardCollection().GetCardStatus(card)->repetitions; };

  const std::string founder = Me();
  game.Do("setalias Robin en");
  game.Do("createclan \"Night Owls\" \"Up late\" true 100");
  EnterChat();
  game.Await(Chat().SendSimpleTextMessage("Anybody there?"));
  const std::string requestId = game.Await(OwnClan().RequestCard(card)).donationRequest.value().donationId;
  // Serves as the starting count of both players, who own equally many: the guest ends at copies -
  // 2, the founder at copies + 2.
  const int copies = spareCopies();
  game.Run(100);

  game.SwitchTo("second");
  const std::string guest = Me();
  ClanList found = game.Await(OwnClan().GetClansByNameAsync("night owl")).value();
  ASSERT_EQ(found.size(), 1u);
  game.Do("joinclan " + found[0]->Id());
  EXPECT_THAT(game.Do("showmembersclan"), HasSubstr("PlayFabId: " + founder + " Name: Robin Rol: ADMIN."));

  EnterChat();
  std::vector<std::string> history = Said(game.Await(Chat().GetLastMessages(10)).messages);
  // The newest message comes first: the card was requested after the text was sent, so it stands
  // at index 0.
  ASSERT_THAT(history, ElementsAre(testing::_, "Anybody there?"));
  EXPECT_EQ(ChatCustomMessageTypes::Donation::Read(history[0]).value().donationId, requestId);
  game.Await(Chat().SendSimpleTextMessage("Here you are"));
  EXPECT_EQ(game.Await(OwnClan().DonateCard(requestId, 2)).donationRequest.value().donatedAmount, 2);
  EXPECT_EQ(spareCopies(), copies - 2);
  game.Do("friendrequest " + founder);

  game.SwitchTo("first");
  EXPECT_EQ(spareCopies(), copies + 2);
  EXPECT_THAT(game.Await(game.User().GetFriendList()),
              ElementsAre(testing::Field(&services::Friend::accountId, guest)));
  EnterChat();
  EXPECT_EQ(game.Await(Chat().GetLastMessages(1)).messages.at(0).senderId, guest);

  game.Do("requestlbp skillRating 20");
  // The command does not hand back a task to await, so the game runs until the page is there.
  game.RunUntil([&] { return game->LeaderboardClient()->GetLeaderboard(); });
  std::vector<std::string> owls;
  for (const LeaderboardData& entry : *game->LeaderboardClient()->GetLeaderboard()) {
    if (entry.clan->Name() == "Night Owls") owls.push_back(entry.playFabId);
  }
  EXPECT_THAT(owls, testing::UnorderedElementsAre(founder, guest));

  game.Do("clan.kick.player " + guest);
  EXPECT_EQ(OwnClan().ClanMembersCount(), 1);

  game.SwitchTo("second");
  EXPECT_FALSE(game.User().HasClan());
  EXPECT_THAT(ObeyNotifications(), testing::Contains("KICKED_FROM_CLAN"));
}

}  // namespace Kalvon::SDK
